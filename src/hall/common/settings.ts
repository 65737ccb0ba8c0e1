import { AudioType } from '../../framework/core/define'
import { Gender } from '../../framework/core/enums'
import { audio } from '../../framework/managers/audio'
import { mySelf } from '../../framework/managers/my-self'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { UserDefine } from '../../net/defs/user-def'
import { theMyself } from '../../net/lobby/model/plaza-user'
import type { UiButton } from '../../platform/ui/button'
import type { UiText } from '../../platform/ui/text'

// Helpers for the three settings windows: in the hall, at the table, and in the mini-game build of this app.

export function bindSwitch(button: UiButton, isOn: boolean, set: (on: boolean) => void): void {
  button.selected = isOn
  button.onClick(() => set(button.selected))
}

export async function bindSoundSwitches(ui: Record<'check_music' | 'check_effect', UiButton>): Promise<void> {
  const { music, effect } = await audio.getAudioOpt()
  bindSwitch(ui.check_music, music, (on) => audio.setAudioOpts(AudioType.Music, on))
  bindSwitch(ui.check_effect, effect, (on) => audio.setAudioOpts(AudioType.Effect, on))
}

export function showNameAndId(ui: Record<'user_name_text' | 'user_id', UiText>): void {
  ui.user_name_text.text = mySelf.name
  ui.user_id.setVar('id', mySelf.UID)
}

/**
 * The two boxes for the player's gender. A choice applies at once on this device. The window calls `send` when it
 * closes, and only then the lobby is told the last choice.
 */
export class GenderChoice {
  private unsent: Gender | null = null

  constructor(private readonly ui: Record<'checkbox_male' | 'checkbox_female', UiButton>) {}

  bind(): void {
    this.ui.checkbox_male.onClick(() => this.choose(Gender.Male))
    this.ui.checkbox_female.onClick(() => this.choose(Gender.Female))
    this.show()
  }

  send(): void {
    if (this.unsent !== null) plazaCtrl.modifyProfile({ [UserDefine.USER_ATTR_GENDER]: this.unsent })
    this.unsent = null
  }

  private choose(gender: Gender): void {
    theMyself.setGender(gender)
    this.unsent = gender
    this.show()
  }

  private show(): void {
    const { checkbox_male: male, checkbox_female: female } = this.ui
    male.selected = mySelf.gender === Gender.Male
    female.selected = mySelf.gender === Gender.Female
    for (const box of [male, female]) box.touchable = !box.selected
  }
}
