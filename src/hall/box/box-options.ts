/**
 * The index of the chosen option in each row of a private room's rules. The device stores the indexes under these
 * names.
 */
export interface BoxPages {
  selectMode: number
  selectRound: number
  selectUpLvl: number
  selectTipNum: number
  selectTuoguan: number
}

/** The rules that the player has chosen, in the values of the game's server. */
export interface BoxSelections {
  /** An index of `MODE_NAMES`. The lobby has other numbers for the same modes. */
  mode: number
  isClassic: boolean
  /** When the game ends: in the classic mode when a team has passed this level, otherwise after this many hands. */
  round: number
  /** How many levels a team rises when its two players finish first and second. */
  upLvl: number
  /** When a player has at most this many cards left, the other players see how many he has. */
  tipNum: number
  /** If a player doesn't play, the table plays for him after this many seconds; 0 for never. */
  tuoguan: number
}

export const MODE_NAMES = ['经典模式', '团团转', '火拼', '连打', '不洗牌']

const CLASSIC = 0
const ALL_CARDS = 27

const modeMap = [CLASSIC, 4, 1]
const roundMapClassic = [6, 10, 14]
const roundMapOther = [8, 10, 12]
const upLvlMap = [3, 4]
const tipNumMap = [ALL_CARDS, 10, 7]
const tuoguanMap = [0, 15, 30, 60]

export function selectionsOf(pages: BoxPages): BoxSelections {
  const mode = modeMap[pages.selectMode]!
  const isClassic = mode === CLASSIC
  return {
    mode,
    isClassic,
    round: (isClassic ? roundMapClassic : roundMapOther)[pages.selectRound]!,
    upLvl: upLvlMap[pages.selectUpLvl]!,
    tipNum: tipNumMap[pages.selectTipNum]!,
    tuoguan: tuoguanMap[pages.selectTuoguan]!,
  }
}

/** The rules of a private room, in the text form that the server reads. */
export function optionText({ mode, isClassic, round, upLvl, tipNum, tuoguan }: BoxSelections, extra: string): string {
  const length = isClassic ? `cycleDissmissBox=${round},promotionLevel=${upLvl}` : 'cycleDissmissBox=0'
  return `GameMode=${mode},${length},showCardsCount=${tipNum},tuoGuanTime=${tuoguan},${extra}`
}

/** The rules of a private room, as names and values for the analytics. */
export function configDetail({ mode, isClassic, round, tipNum, tuoguan }: BoxSelections) {
  return Object.entries({
    玩法: MODE_NAMES[mode] ?? String(mode),
    场数: isClassic ? `过${round}` : `${round}局`,
    报牌: tipNum === ALL_CARDS ? '实时展示' : `报牌${tipNum}张`,
    托管: tuoguan === 0 ? '无托管' : `${tuoguan}秒`,
  }).map(([game_rule_name, game_rule_value]) => ({ game_rule_name, game_rule_value }))
}
