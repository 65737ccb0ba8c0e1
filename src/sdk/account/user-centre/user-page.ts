import { sdk } from '../../core/ports'
import { ToviScreen } from '../tovi-screen'
import { UserNavigator } from './user-navigator'

/**
 * The `sortingOrder` of the user centre: above the app's screens, but below the app's spinners and alerts, so that
 * these stay visible.
 */
const PAGE_ORDER = 9500

const COPY_REFUSED = '复制失败，请手动复制'

/** Base of the user centre's pages, with the back and close buttons of their title bar. */
export abstract class UserPage extends ToviScreen {
  protected abstract load(): void

  protected override open(): void {
    this.sortingOrder = PAGE_ORDER
    this.onPress('user_title_comp.back_btn', () => UserNavigator.instance.pop())
    this.onPress('user_title_comp.close_btn', () => UserNavigator.instance.close())
    this.load()
  }

  /** Closes the pages, and then tells the app that the player logs out. */
  protected logOut(): void {
    UserNavigator.instance.close()
    sdk.api.notifyUserCenterLogout()
  }

  protected async copy(text: string, toast: string): Promise<void> {
    sdk.ui.showToast((await sdk.core.copyToClipboard(text)) ? toast : COPY_REFUSED)
  }
}
