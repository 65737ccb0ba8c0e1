import { EVT } from '../../framework/core/evt'
import { avatarCacheManager } from '../../framework/managers/avatar-cache-manager'
import { mySelf } from '../../framework/managers/my-self'
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import { toast } from '../../framework/ui/tell'
import { UserInfoSyncHelper } from '../../framework/ui/user-info-sync-helper'
import { UiButton } from '../../platform/ui/button'
import { UiText } from '../../platform/ui/text'
import { TOVI } from '../../sdk/core/service'
import { AppConfigMgr } from '../../shell/common/app-config-mgr'
import { ProtocolTipComp } from '../../shell/loading/protocol-tip-comp'
import { AppManager } from '../../shell/start/app-manager'
import { bindSoundSwitches, GenderChoice, showNameAndId } from '../common/settings'
import { SelfHeadComp } from '../services/dress-up/self-head-comp'

/**
 * Milliseconds until the settings window has its full size. Only then the app knows where to place the mini-game host's
 * button for the player's name and picture: exactly over `wx_sync_btn`.
 */
const OPENING_TIME = 300
const NEXT_FRAME = 33

/**
 * The settings window inside a mini-game host. The player's account belongs to the host, and he can use the name and
 * the picture of this account.
 */
export class MiniSettingComp extends FuiWinComp {
  static readonly PACKS = [
    { bundle: 'activities', path: 'actSetting/actSetting' },
    { bundle: 'hall', path: 'fui/common' },
  ]
  static readonly MAIN_PACK = 'actSetting'
  static readonly MAIN_NAME = 'MiniSettingComp'
  static get COMP_LINKS() {
    return SelfHeadComp.COMP_LINKS
  }

  private readonly ui = this.parts({
    btn_close: UiButton,
    user_name_text: UiText,
    user_id: UiText,
    text_ver: UiText,
    wx_sync_btn: UiButton,
    checkbox_male: UiButton,
    checkbox_female: UiButton,
    check_music: UiButton,
    check_effect: UiButton,
    user_agree_btn: UiButton,
    privacy_clause_btn: UiButton,
    custom_repair_btn: UiButton,
  })
  private readonly gender = new GenderChoice(this.ui)

  protected override bindUi(): void {
    const { ui } = this
    this.gender.bind()
    bindSoundSwitches(ui)
    ui.btn_close.onClick(this.closeWin, this)
    ui.user_agree_btn.onClick(() => ProtocolTipComp.openProtocol('useragreement'))
    ui.privacy_clause_btn.onClick(() => ProtocolTipComp.openProtocol('privacy'))
    ui.wx_sync_btn.onClick(() => this.placeHostButton(NEXT_FRAME))
    ui.custom_repair_btn.onClick(() => {
      this.gender.send()
      AppManager.instance.clearHotUpdateCache(false)
    })
  }

  protected override registEvents(): void {
    this.listen(EVT.UpdatePlazaUser, this.showPlayer)
  }

  protected override onUiLoad(): void {
    const configs = AppConfigMgr.instance
    const versions = [configs.getAppVersion(), configs.getResVersion(), configs.getContentVersion()]
    this.ui.text_ver.text = `版本信息：${versions.join(' # ')}`
    this.showPlayer()
    if (UserInfoSyncHelper.isSupported()) this.offerSync()
  }

  protected override onDispose(): void {
    UserInfoSyncHelper.destroyAuthButton()
    this.gender.send()
  }

  /**
   * Shows the player's name and id, and fetches his picture if it is new. The head in the window shows the picture by
   * itself when it arrives.
   */
  private showPlayer(): void {
    showNameAndId(this.ui)
    if (!avatarCacheManager.cached(mySelf.customFaceId)) avatarCacheManager.cache(mySelf.customFaceId)
  }

  private async offerSync(): Promise<void> {
    const isAuthorized = await UserInfoSyncHelper.isAuthorized()
    if (!this.isAlive) return
    if (isAuthorized) return UserInfoSyncHelper.destroyAuthButton()
    this.setPage('cHeadSync', 1)
    this.placeHostButton(OPENING_TIME)
  }

  private placeHostButton(delay: number): void {
    this.scheduleOnce(delay, () => {
      const button = this.ui.wx_sync_btn
      if (!button.visible) return
      UserInfoSyncHelper.destroyAuthButton()
      TOVI.Service.instance().updateUserInfo(UserInfoSyncHelper.calcAuthButtonStyle(button), {
        success: () => this.onSynced(),
        fail: () => {
          UserInfoSyncHelper.destroyAuthButton()
          this.placeHostButton(NEXT_FRAME)
        },
      })
    })
  }

  private onSynced(): void {
    if (!this.isAlive) return
    UserInfoSyncHelper.destroyAuthButton()
    this.setPage('cHeadSync', 0)
    toast('同步成功')
    this.showPlayer()
  }
}
