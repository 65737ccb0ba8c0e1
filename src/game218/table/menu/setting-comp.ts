import { Gender } from '../../../framework/core/enums'
import { mySelf } from '../../../framework/managers/my-self'
import { plazaCtrl } from '../../../framework/session/plaza-ctrl'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { UserDefine } from '../../../net/defs/user-def'
import { theMyself } from '../../../net/lobby/model/plaza-user'
import { UiButton } from '../../../platform/ui/button'
import { UiText } from '../../../platform/ui/text'
import { GameClientEvent } from '../../client/game-client-interface'
import { GameCustomDataManager } from '../../client/game-custom-data-manager'
import { TABLE_PACKS } from '../packs'
import { GameSoundManager } from '../sound/game-sound-manager'

/** What the player hears and feels at the table. */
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

  private hasChangedGender = false

  protected override registEvents(): void {
    this.ui.btn_close.onClick(this.closeWin, this)
    this.ui.checkbox_male.onClick(() => this.chooseGender(Gender.Male))
    this.ui.checkbox_female.onClick(() => this.chooseGender(Gender.Female))
    this.listen(GameClientEvent.GameEnd, this.closeWin)
  }

  protected override onUiLoad(): void {
    const { ui } = this
    const sound = GameSoundManager.instance
    const custom = GameCustomDataManager.instance
    bind(ui.check_music, sound.getMusicSwitch(), (on) => sound.setMusicSwitch(on))
    bind(ui.check_effect, sound.getEffectSwitch(), (on) => sound.setEffectSwitch(on))
    bind(ui.check_shake, custom.getShakeEffectSwitch(), (on) => custom.setShakeEffectSwitch(on))
    this.showGender()
    const version = AppEmbedModule.instance.getVersionInfo()
    if (version)
      ui.txt_ver.text = `App版本: ${version.appVersion} \n 热更新版本: ${version.hotVersion} # ${version.contentVersion}`
  }

  /** The lobby hears only the last choice. */
  protected override onDispose(): void {
    if (this.hasChangedGender) plazaCtrl.modifyProfile({ [UserDefine.USER_ATTR_GENDER]: mySelf.gender })
  }

  private chooseGender(gender: Gender): void {
    theMyself.setGender(gender)
    this.hasChangedGender = true
    this.showGender()
  }

  private showGender(): void {
    const show = (box: UiButton, gender: Gender) => {
      box.selected = mySelf.gender === gender
      box.touchable = !box.selected
    }
    show(this.ui.checkbox_male, Gender.Male)
    show(this.ui.checkbox_female, Gender.Female)
  }
}

function bind(button: UiButton, isOn: boolean, set: (on: boolean) => void): void {
  button.selected = isOn
  button.onClick(() => set(button.selected))
}
