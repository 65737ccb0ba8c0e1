import { ConditionUtils } from '../../../framework/services/condition-utils'
import { inYuan } from '../../common/price-text'

/**
 * A coin pack that the relief window can offer beside the free coins. The functions below choose one of these packs.
 * They get the packs sorted by price, the cheapest first.
 */
export interface Pack {
  /** In premium coin. */
  price: number
  /** All coins that the pack gives, with the bonus. */
  main: number
  /** The part of `main` that the player gets on top of the usual coins. */
  bonus: number
  isFirstCharge: boolean
}

export interface ReliefGrade {
  mode?: number
  /**
   * Brackets for the player's highest payment, in yuan, such as "value>6 and value<=30". `labelsNode1` is for mode 1,
   * `labelsNode2` for mode 2.
   */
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
  /** How many coins the player needs to enter the room. */
  minScore: number
  /** The player's highest payment, in yuan. */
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

/**
 * Skips packs that are too cheap for the player: if his highest payment is in the bracket "value>6 and value<=30", the
 * pack costs at least 7 yuan. Takes the first pack whose first-charge bonus alone is enough to enter the room, or else
 * the dearest pack.
 */
const rechargeModel1: Model = (packs, { labelsNode1 = [] }, { minScore, maxPay }) => {
  const least = getValueByCondition(labelsNode1[bracketOf(labelsNode1, maxPay)] ?? '')
  const fitting = packs.filter(({ price }) => inYuan(price) >= least)
  return fitting.find(({ isFirstCharge, bonus }) => isFirstCharge && bonus > Math.max(0, minScore)) ?? fitting.at(-1)
}

/**
 * Among the packs with enough coins for the room, takes the first if the player's highest payment is in the first
 * bracket, the second if it is in the second bracket, and so on.
 */
const rechargeModel2: Model = (packs, { labelsNode2 = [] }, { minScore, maxPay }) => {
  const enough = packs.filter(({ main }) => main >= minScore)
  return enough[Math.max(0, bracketOf(labelsNode2, maxPay))] ?? enough.at(-1)
}

const rechargeModel3: Model = (packs, _grade, { minScore }) => packs.find(({ main }) => main >= minScore)

const MODELS: Record<number, Model> = { 1: rechargeModel1, 2: rechargeModel2, 3: rechargeModel3 }

export const choosePack: Model = (packs, grade, need) => MODELS[grade.mode ?? 0]?.(packs, grade, need) ?? packs[0]

/**
 * A player without premium coin may be offered a cheaper pack. Returns by how many packs the offer moves down the price
 * list: 3 if his labels meet the condition `gradeLabels3`, otherwise 2 for `gradeLabels2`, 1 for `gradeLabels1`, and 0
 * if he meets none.
 */
export function downgradeSteps(config: ReliefDownGrade, zb: number, holds: (labels?: string) => boolean): number {
  if (!config.switch || zb > 0 || !holds(config.registerLabels)) return 0
  return [config.gradeLabels1, config.gradeLabels2, config.gradeLabels3].findLastIndex((labels) => holds(labels)) + 1
}

/** The pack that is `steps` packs cheaper than `pack`. Packs with too few coins for the room are left out. */
export function rechargeDownModel<P extends Pack>(packs: P[], pack: P, steps: number, minScore: number): P {
  const cheaper = packs.filter(({ price, main }) => price < pack.price && main >= minScore).reverse()
  return cheaper.slice(0, steps).at(-1) ?? pack
}
