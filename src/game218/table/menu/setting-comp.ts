/*
 * Connects the switches of a window to the managers that hold the sound and shake settings, so a
 * flip is handed straight to its manager. The gender takes another path: it is bound when the
 * window loads and sent when the window is disposed. The window closes by its button or at the end
 * of a hand.
 */
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { bindSwitch, GenderChoice } from '../../../hall/common/settings'
import { UiButton } from '../../../platform/ui/button'
import { UiText } from '../../../platform/ui/text'
import { GameClientEvent } from '../../client/game-client-interface'
import { GameCustomDataManager } from '../../client/game-custom-data-manager'
import { TABLE_PACKS } from '../packs'
import { GameSoundManager } from '../sound/game-sound-manager'

/** The settings at the table: music, sounds, shaking, and the gender of the player's voice. */
export class SettingComp extends FuiWinComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'SettingComp'

  private readonly ui = this.parts({
    btn_close: UiButton,
    check_music: UiButton,
    check_effect: UiButton,
    check_shake: UiButton,
    checkbox_male: UiButton,
    checkbox_female: UiButton,
    txt_ver: UiText,
  })

  /**
   * Must stay below `ui`, because fields are initialised in order and this one reads `this.ui`.
   */
  private readonly gender = new GenderChoice(this.ui)

  protected override registEvents(): void {
    this.ui.btn_close.onClick(this.closeWin, this)
    this.listen(GameClientEvent.GameEnd, this.closeWin)
  }

  protected override onUiLoad(): void {
    const { ui } = this
    const sound = GameSoundManager.instance
    const custom = GameCustomDataManager.instance
    bindSwitch(ui.check_music, sound.getMusicSwitch(), (on) => sound.setMusicSwitch(on))
    bindSwitch(ui.check_effect, sound.getEffectSwitch(), (on) => sound.setEffectSwitch(on))
    bindSwitch(ui.check_shake, custom.getShakeEffectSwitch(), (on) => custom.setShakeEffectSwitch(on))
    this.gender.bind()
    const version = AppEmbedModule.instance.getVersionInfo()
    // Without version information, the text keeps what the layout gave it.
    if (version)
      ui.txt_ver.text = `App版本: ${version.appVersion} \n 热更新版本: ${version.hotVersion} # ${version.contentVersion}`
  }

  protected override onDispose(): void {
    this.gender.send()
  }
}
