/** The configuration of one piggy bank. A player has several of different sizes. */
export interface TierRow {
  id: number
  piggyBankId: number
  /** The mall item that the player buys to get the coins in the piggy bank. */
  piggyBankMallId: number
  saveMaxWealth: number
  /** The piggy bank can be broken when it holds at least this amount. */
  limitWealth: number
  /** From this share of `saveMaxWealth` on, the piggy bank counts as almost full. */
  tipPercent?: number
  /** The free mall item that gives the player the item `qualificationItemId`. */
  qualificationMallId?: number
  /** An item that the player must hold to use this piggy bank. */
  qualificationItemId?: number
  /** The window can open with this piggy bank only if the player's labels meet this condition. */
  labels?: string
}

export interface Tier extends TierRow {
  savingValue: number
}

interface Combo {
  /** Whether the window can open with another piggy bank than the first. */
  upLevel?: boolean
  bankId?: number[]
}

export interface PiggyBankConfig {
  ruleContent?: string
  oddCombo?: Combo
  evenCombo?: Combo
  tips?: string[]
  piggyBankInfo?: TierRow[]
}

export enum TierBadge {
  None,
  CanTake,
  AlreadyFull,
}

/**
 * The player's piggy banks, before the server has reported the amounts in them. `missing` holds the ids of piggy banks
 * that the configuration doesn't describe.
 */
export function tiersOf({ oddCombo, evenCombo, piggyBankInfo = [] }: PiggyBankConfig, uid: number) {
  const { upLevel = false, bankId = [] } = (uid % 2 === 0 ? evenCombo : oddCombo) ?? {}
  const rowOf = (id: number) => piggyBankInfo.find((row) => row.id === id)
  const tiers = bankId.flatMap((id) => rowOf(id) ?? []).map((row): Tier => ({ ...row, savingValue: 0 }))
  return { upLevel, tiers, missing: bankId.filter((id) => !rowOf(id)) }
}

const almostFullPercent = ({ tipPercent = 0.8 }: Tier) => tipPercent

export const progressOf = ({ savingValue, saveMaxWealth }: Tier): number =>
  saveMaxWealth > 0 ? savingValue / saveMaxWealth : 0

export const isReachedTakeOut = (tier: Tier): boolean => tier.savingValue >= tier.limitWealth
export const isAlmostFull = (tier: Tier): boolean => progressOf(tier) >= almostFullPercent(tier)
export const isAlreadyFull = (tier: Tier): boolean => progressOf(tier) >= 1

export const badgeOf = (tier: Tier): TierBadge =>
  isAlreadyFull(tier) ? TierBadge.AlreadyFull : isReachedTakeOut(tier) ? TierBadge.CanTake : TierBadge.None

/** The text that stands on the activity's button in the hall; '' for none. */
export const redTipOf = (tiers: readonly Tier[]): string =>
  tiers.some(isAlreadyFull) ? '已存满！' : tiers.some(isAlmostFull) ? '快满了~' : ''

/**
 * The index of the piggy bank with which the window opens. This is the first one, unless a larger one suits the player
 * and is almost full. Of several such piggy banks, the one that is furthest above its `tipPercent` is chosen.
 */
export function defaultTierIndex(tiers: readonly Tier[], suits: (labels: string) => boolean): number {
  let best = { index: 0, lead: -1 }
  for (const [index, tier] of tiers.entries()) {
    const lead = progressOf(tier) - almostFullPercent(tier)
    const isCandidate = index > 0 && tier.labels && suits(tier.labels) && isReachedTakeOut(tier) && isAlmostFull(tier)
    if (isCandidate && lead >= best.lead) best = { index, lead }
  }
  return best.index
}

export const labelNamesOf = ({ labels = '' }: TierRow): string[] => [...new Set(labels.match(/PT_\w+/g))]
