/*
 * Looks up a sound by its key in the table that `init` reads, and hands it to the shared `audio`
 * manager, which `init` has pointed at the hall's package. A key without a sound plays nothing.
 */
import { audio } from '../../framework/managers/audio'
import { configMgr } from '../../framework/managers/config-mgr'

type Sounds = Record<string, { sound?: string } | undefined>

const useHallPackage = () => audio.setAudioPackage('common', { bundle: 'hall', path: 'fui/common' })

/** Plays the hall's music and effects, by their keys in the configuration "sound". Silent until `init`. */
export class HallSoundMgr {
  static readonly instance = new HallSoundMgr()

  private sounds: Sounds = {}

  init(): void {
    useHallPackage()
    this.sounds = configMgr.getConfig<{ hall?: Sounds }>('sound')?.hall ?? {}
  }

  playBgMusic(): void {
    const sound = this.sounds.bgm_hall?.sound
    if (sound) audio.playMusic(sound, true)
  }

  playEffectByKey(key: string): void {
    const sound = this.sounds[key]?.sound
    if (sound) audio.playEffect(sound)
  }

  playAddCurrency(): void {
    this.playEffectByKey('eff_addCurrency')
  }
  playVipAdd(): void {
    this.playEffectByKey('eff_vip_add')
  }
  playVipLevelUp(): void {
    this.playEffectByKey('eff_vip_lvup')
  }
  playRewardPop(): void {
    this.playEffectByKey('eff_rewardPop')
  }

  playClick(): void {
    audio.setAudioPackage('base', 'fui/base')
    this.playEffectByKey('eff_fui_click')
    // The click comes from the package 'base'. `audio` is shared, so without this line the hall's
    // next sound would be looked for in 'base' too.
    useHallPackage()
  }
}
