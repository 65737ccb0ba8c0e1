import { ConditionUtils } from '../../../framework/services/condition-utils'
import { inYuan } from '../../common/price-text'

/** Which gold pack stands beside the relief. The packs come in the shop's order, the cheapest first. */

export interface Pack {
  /** In premium coin. */
  price: number
  /** All the gold that it gives now, and how much of that is on top. */
  main: number
  bonus: number
  isFirstCharge: boolean
}

export interface ReliefGrade {
  mode?: number
  /** Brackets of the largest payment, for the modes 1 and 2. */
  labelsNode1?: string[]
  labelsNode2?: string[]
}

export interface ReliefDownGrade {
  switch?: boolean
  registerLabels?: string
  gradeLabels1?: string
  gradeLabels2?: string
  gradeLabels3?: string
}

export interface Need {
  /** What the room asks for. */
  minScore: number
  /** The most that the player has ever paid at once, in yuan. */
  maxPay: number
}

/** The least whole value of a bracket: 7 for "value>6 and value<=30". */
export function getValueByCondition(bracket: string): number {
  if (!bracket.includes('>')) return 0
  return Number(/\d+(\.\d+)?/.exec(bracket)?.[0] ?? 0) + (bracket.includes('>=') ? 0 : 1)
}

function bracketOf(brackets: string[], value: number): number {
  try {
    return brackets.findIndex((bracket) => ConditionUtils.checkNumberCondition(bracket, value))
  } catch {
    return -1
  }
}

type Model = <P extends Pack>(packs: P[], grade: ReliefGrade, need: Need) => P | undefined

/** No cheaper than what he is used to pay, and with a first-charge bonus that alone opens the room. */
const rechargeModel1: Model = (packs, { labelsNode1 = [] }, { minScore, maxPay }) => {
  const least = getValueByCondition(labelsNode1[bracketOf(labelsNode1, maxPay)] ?? '')
  const fitting = packs.filter(({ price }) => inYuan(price) >= least)
  return fitting.find(({ isFirstCharge, bonus }) => isFirstCharge && bonus > Math.max(0, minScore)) ?? fitting.at(-1)
}

/** Of those that open the room, one further for each bracket. */
const rechargeModel2: Model = (packs, { labelsNode2 = [] }, { minScore, maxPay }) => {
  const enough = packs.filter(({ main }) => main >= minScore)
  return enough[Math.max(0, bracketOf(labelsNode2, maxPay))] ?? enough.at(-1)
}

const rechargeModel3: Model = (packs, _grade, { minScore }) => packs.find(({ main }) => main >= minScore)

const MODELS: Record<number, Model> = { 1: rechargeModel1, 2: rechargeModel2, 3: rechargeModel3 }

export const choosePack: Model = (packs, grade, need) => MODELS[grade.mode ?? 0]?.(packs, grade, need) ?? packs[0]

/** The longer he hasn't paid, the more steps. */
export function downgradeSteps(config: ReliefDownGrade, zb: number, holds: (labels?: string) => boolean): number {
  if (!config.switch || zb > 0 || !holds(config.registerLabels)) return 0
  return [config.gradeLabels1, config.gradeLabels2, config.gradeLabels3].findLastIndex((labels) => holds(labels)) + 1
}

/** So many packs cheaper, as far as they still open the room. */
export function rechargeDownModel<P extends Pack>(packs: P[], pack: P, steps: number, minScore: number): P {
  const cheaper = packs.filter(({ price, main }) => price < pack.price && main >= minScore).reverse()
  return cheaper.slice(0, steps).at(-1) ?? pack
}
