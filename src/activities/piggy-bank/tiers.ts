/** One size of box, as the configuration has it. */
export interface TierRow {
  id: number
  piggyBankId: number
  /** The mall item that breaks it. */
  piggyBankMallId: number
  saveMaxWealth: number
  /** What has to be in it before it can be broken. */
  limitWealth: number
  /** The share from which it is almost full. */
  tipPercent?: number
  /** A free mall item, and the item that it grants and the player has to hold. */
  qualificationMallId?: number
  qualificationItemId?: number
  /** A condition on the player's labels. */
  labels?: string
}

export interface Tier extends TierRow {
  savingValue: number
}

interface Combo {
  /** Whether the window may open at a larger box. */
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

/** A player's boxes, empty, and the ids that the configuration names but doesn't describe. */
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

/** What the entry says. */
export const redTipOf = (tiers: readonly Tier[]): string =>
  tiers.some(isAlreadyFull) ? '已存满！' : tiers.some(isAlmostFull) ? '快满了~' : ''

/** Of the larger boxes that suit the player and are almost full, the one that is furthest beyond that; else the first. */
export function defaultTierIndex(tiers: readonly Tier[], suits: (labels: string) => boolean): number {
  let best = { index: 0, lead: -1 }
  for (const [index, tier] of tiers.entries()) {
    const lead = progressOf(tier) - almostFullPercent(tier)
    const isCandidate = index > 0 && tier.labels && suits(tier.labels) && isReachedTakeOut(tier) && isAlmostFull(tier)
    if (isCandidate && lead >= best.lead) best = { index, lead }
  }
  return best.index
}

/** The labels that its condition asks for. */
export const labelNamesOf = ({ labels = '' }: TierRow): string[] => [...new Set(labels.match(/PT_\w+/g))]
