import { AudioType, Gender } from '../../../framework/core/enums'
import { Singleton } from '../../../framework/core/singleton'
import { twoDigits } from '../../../framework/core/texts'
import { audio } from '../../../framework/managers/audio'
import { configMgr } from '../../../framework/managers/config-mgr'
import { randomInt } from '../../../platform/base/random'
import { speech } from '../../../platform/engine/audio'
import { gameScreens } from '../../client/screens'
import type { DoubleType } from '../panels/doubling'

/**
 * An entry of the configuration "sound". Music and effects have one clip in `sound`. Voices have several clips for each
 * gender, of which one is chosen by chance.
 */
interface SoundEntry {
  sound?: string
  male?: string[]
  female?: string[]
}

/**
 * The keys of the voices that announce a player's choice of doubling. The index is the `DoubleType`. The digit in each
 * key is the factor by which the stake is multiplied.
 */
const DOUBLE_VOICES = ['voice_double1', 'voice_double2', 'voice_double4']

/**
 * Plays the game's music, effects and voices. Most methods look up their clip in the configuration "sound", and play
 * nothing if the configuration has no entry for it.
 */
@Singleton()
export class GameSoundManager {
  private static _instance: GameSoundManager | undefined
  static get instance(): GameSoundManager {
    GameSoundManager._instance ??= new GameSoundManager()
    return GameSoundManager._instance
  }

  private entries: Record<string, SoundEntry> = {}
  private isMusicOn = true
  private isEffectOn = true

  init(): void {
    this.preloadSounds()
    this.entries = configMgr.getConfig('sound.game218') ?? {}
  }

  async preloadSounds(): Promise<void> {
    audio.setAudioPackage('gSound', { bundle: 'game218', path: 'fui/gSound' })
    speech.prepare()
    const { music, effect } = await audio.getAudioOpt()
    this.isMusicOn = music
    this.isEffectOn = effect
  }

  getMusicSwitch = (): boolean => this.isMusicOn
  getEffectSwitch = (): boolean => this.isEffectOn

  setMusicSwitch(on: boolean): void {
    this.isMusicOn = on
    audio.setAudioOpts(AudioType.Music, on)
  }

  setEffectSwitch(on: boolean): void {
    this.isEffectOn = on
    audio.setAudioOpts(AudioType.Effect, on)
  }

  playMusic(loop = true): void {
    const clip = this.entries.bgm_game?.sound
    if (clip) audio.playMusic(clip, loop)
  }

  stopMusic(): void {
    audio.stopMusic()
  }

  /** `clip` is the name of the clip itself, not a key of the configuration. */
  playEffect(clip: string, loop = false): void {
    audio.playEffect(clip, loop)
  }

  playEffectByKey(key: string): void {
    const clip = this.entries[key]?.sound
    if (clip) this.playEffect(clip)
  }

  playClock = () => this.playEffectByKey('eff_clock')
  playOutCard = () => this.playEffectByKey('eff_outcard')
  playJieFeng = () => this.playEffectByKey('eff_jiefeng')
  playSuijiLaizi = () => this.playEffectByKey('eff_suijilaizi')
  playScoreAdd = () => this.playEffectByKey('eff_scroe_add')
  playCome = () => this.playEffectByKey('eff_come')
  playRank = () => this.playEffectByKey('eff_rankmark')
  playWin = () => this.playEffectByKey('eff_win')
  playLost = () => this.playEffectByKey('eff_lost')
  playAddCurrency = () => this.playEffectByKey('eff_addCurrency')
  playSelectCard = () => this.playEffectByKey('eff_select')
  playStraight = () => this.playEffectByKey('eff_straight')
  playInteractionItemBySoundKey = (key: string) => this.playEffectByKey(key)

  playVoiceByKey(key: string, gender: number): void {
    const { male, female } = this.entries[key] ?? {}
    if (!male || !female) return
    const clips = gender === Gender.Male ? male : female
    const clip = clips[randomInt(clips.length)]
    if (clip) this.playEffect(clip)
  }

  /** `value` is the rank of the card, from 1 for the ace to 13, or 14 and 15 for the jokers. */
  playSingleCard = (gender: number, value: number) => this.playVoiceByKey(`voice_card${100 + value}`, gender)
  playPairsCard = (gender: number, value: number) => this.playVoiceByKey(`voice_card${200 + value}`, gender)
  playThreeCard = (gender: number, value: number) => this.playVoiceByKey(`voice_card${300 + value}`, gender)
  playPass = (gender: number) => this.playVoiceByKey('voice_pass', gender)
  playLink = (gender: number) => this.playVoiceByKey('voice_shunzi', gender)
  playDoubleLink = (gender: number) => this.playVoiceByKey('voice_liandui', gender)
  playHulu = (gender: number) => this.playVoiceByKey('voice_sandaier', gender)
  playGangBan = (gender: number) => this.playVoiceByKey('voice_gangban', gender)
  playBomb = (gender: number) => this.playVoiceByKey('voice_bomb', gender)
  playSameColorLink = (gender: number) => this.playVoiceByKey('voice_tonghuashun', gender)
  playFourKing = (gender: number) => this.playVoiceByKey('voice_tianwangzha', gender)
  playLittleCard = (gender: number) => this.playVoiceByKey('voice_littlecard', gender)
  playDouble = (choice: DoubleType, gender: number) => this.playVoiceByKey(DOUBLE_VOICES[choice] ?? '', gender)

  /** `phrase` is the number of the phrase, from 1 on. */
  playChatVoice(phrase: number, gender: number): void {
    this.playVoiceByKey(`voice_chat${twoDigits(phrase)}`, gender)
  }
}

gameScreens.GameSoundManager = GameSoundManager
