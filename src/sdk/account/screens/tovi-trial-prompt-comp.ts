import { sdk } from '../../core/ports'
import { ToviScreen } from '../tovi-screen'
import { canLogInBy, reportClick } from './login-screen'

/** Tells the player that he can only play after a login. The phone login stays open below this screen. */
export class ToviTrialPromptComp extends ToviScreen {
  static override readonly PACK_URL = 'ui://tovi/TrialPromptComp'

  protected override open(): void {
    this.setPage('wechat', canLogInBy('wechat') ? 0 : 1)
    const close = (name: string) => () => {
      reportClick(name)
      this.dispose()
    }
    this.onPress('wechat_btn', () => {
      close('微信登录')()
      sdk.core.doThirdLogin('wechat')
    })
    this.onPress('other_btn', close('其他登录方式'))
    this.onPress('continue_btn', close('继续试玩'))
  }
}
