/*
 * Runs the page of the settings with the player's name, gender, sound switches and account
 * buttons. The page doesn't own its window: the parent hands in a callback through
 * `setCloseCallback`, and the page calls it when the account is switched or the platform reports a
 * logout. A chosen gender isn't sent at the click on these ways out but when the page is disposed
 * of, or before a button that goes through `leadsAway` acts.
 */
import { EVT } from '../../framework/core/evt'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { FuiComp } from '../../framework/ui/fui-comp'
import { bindSoundSwitches, GenderChoice, showNameAndId } from '../../hall/common/settings'
import { host } from '../../platform/host/host'
import { UiButton } from '../../platform/ui/button'
import { UiText } from '../../platform/ui/text'
import { BRIDGE_EVENT_PLATFORM_LOGOUT_SUCCESS } from '../../sdk/core/bridge-events'
import { TOVI } from '../../sdk/core/service'
import { AppManager } from '../../shell/start/app-manager'
import { hasCustomerService } from '../shortcuts/service-activity'

/** The first page of the settings: name and gender, sounds, the account and the ways out of the app. */
export class SettingGameComp extends FuiComp {
  private readonly ui = this.parts({
    user_name_text: UiText,
    user_id: UiText,
    checkbox_male: UiButton,
    checkbox_female: UiButton,
    check_music: UiButton,
    check_effect: UiButton,
    switch_account_btn: UiButton,
    online_service_btn: UiButton,
    custom_repair_btn: UiButton,
    btn_userCenter: UiButton,
    btn_logout: UiButton,
    close_game_btn: UiButton,
  })
  private readonly gender = new GenderChoice(this.ui)
  /**
   * Does nothing until the parent sets the real callback, so a logout event that comes earlier is
   * harmless.
   */
  private closeWindow = () => {}

  setCloseCallback(close: () => void): void {
    this.closeWindow = close
  }

  protected override bindUi(): void {
    const { ui } = this
    this.gender.bind()
    bindSoundSwitches(ui)
    ui.online_service_btn.onClick(() => AppEmbedModule.instance.openCustomerService())
    ui.switch_account_btn.onClick(() => {
      // The window closes first, so that it is gone before the logout begins.
      this.closeWindow()
      AppManager.instance.logout()
    })
    this.leadsAway(ui.custom_repair_btn, () => AppManager.instance.clearHotUpdateCache(false))
    this.leadsAway(ui.close_game_btn, () => AppManager.instance.askToExit())
    // Both buttons open the same user centre of the platform.
    for (const button of [ui.btn_userCenter, ui.btn_logout])
      this.leadsAway(button, () => TOVI.Service.instance().showUserCenterView())
  }

  protected override registEvents(): void {
    this.listen(EVT.UpdatePlazaUser, () => showNameAndId(this.ui))
    // The platform can report a logout that didn't start on this page, and the window closes then
    // too.
    this.listen(BRIDGE_EVENT_PLATFORM_LOGOUT_SUCCESS, () => this.closeWindow())
  }

  protected override onUiLoad(): void {
    this.setPage('platform', host.facts.platform === 'ios' ? 1 : 0)
    this.setPage('service', hasCustomerService() ? 'shown' : 'none')
    showNameAndId(this.ui)
  }

  protected override onDispose(): void {
    // Covers the ways of closing that don't go through `leadsAway`.
    this.gender.send()
  }

  /**
   * Binds a button that leads away from the settings. A click first sends the chosen gender to the lobby, because the
   * connection may be gone when the window closes.
   */
  private leadsAway(button: UiButton, go: () => void): void {
    button.onClick(() => {
      this.gender.send()
      go()
    })
  }
}
