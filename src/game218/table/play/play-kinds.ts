import { OutCardType } from '../../rules/out-card-type'
import type { GameSoundManager } from '../sound/game-sound-manager'

export interface PlayKind {
  /** `value` is the rank of the play's last card. */
  voice: (sound: GameSoundManager, gender: number, value: number) => void
  /**
   * The skeleton file in the game's bundle, and its animation. The origin of the skeleton is the centre of the played
   * cards.
   */
  effect?: { file: string; animation: string }
}

export const RUNS_FILE = 'spine/cardType/tamblo_paixing'
export const KINGS_FILE = 'spine/cardType/tianwangzha'

const run = (animation: string) => ({ file: RUNS_FILE, animation })

/** The voice and the effect of each type of play. */
export const PLAY_KINDS: Partial<Record<OutCardType, PlayKind>> = {
  [OutCardType.Single]: { voice: (sound, gender, value) => sound.playSingleCard(gender, value) },
  [OutCardType.Pairs]: { voice: (sound, gender, value) => sound.playPairsCard(gender, value) },
  [OutCardType.Three]: { voice: (sound, gender, value) => sound.playThreeCard(gender, value) },
  [OutCardType.Hulu]: { voice: (sound, gender) => sound.playHulu(gender), effect: run('sandaier') },
  [OutCardType.Link]: { voice: (sound, gender) => sound.playLink(gender), effect: run('shunzi') },
  [OutCardType.DoubleLink]: { voice: (sound, gender) => sound.playDoubleLink(gender), effect: run('liandui') },
  [OutCardType.TripleLink]: { voice: (sound, gender) => sound.playGangBan(gender), effect: run('gangban') },
  [OutCardType.SameColorLink]: {
    voice: (sound, gender) => sound.playSameColorLink(gender),
    effect: { file: 'spine/cardType/tonghuashun', animation: 'tonghuashun' },
  },
  [OutCardType.Bomb]: {
    voice: (sound, gender) => sound.playBomb(gender),
    effect: { file: 'spine/cardType/zhadan', animation: 'zhadan' },
  },
  [OutCardType.FourKings]: {
    voice: (sound, gender) => sound.playFourKing(gender),
    effect: { file: KINGS_FILE, animation: 'qifei' },
  },
}
