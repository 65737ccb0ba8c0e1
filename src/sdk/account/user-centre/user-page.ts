import { sdk } from '../../core/ports'
import { ToviScreen } from '../tovi-screen'
import { UserNavigator } from './user-navigator'

/** Over the app's screens, under its waits and alerts: the session goes on, and may have something to say. */
const PAGE_ORDER = 9500

const COPY_REFUSED = '复制失败，请手动复制'

/** What the pages of the user centre share: the title bar with its two ways out. */
export abstract class UserPage extends ToviScreen {
  protected abstract load(): void

  protected override open(): void {
    this.sortingOrder = PAGE_ORDER
    this.onPress('user_title_comp.back_btn', () => UserNavigator.instance.pop())
    this.onPress('user_title_comp.close_btn', () => UserNavigator.instance.close())
    this.load()
  }

  /** The pages are gone before the app hears of it. */
  protected logOut(): void {
    UserNavigator.instance.close()
    sdk.api.notifyUserCenterLogout()
  }

  protected async copy(text: string, toast: string): Promise<void> {
    sdk.ui.showToast((await sdk.core.copyToClipboard(text)) ? toast : COPY_REFUSED)
  }
}
