import { type CardGroup, GROUP_TYPE } from './card-def'

export const FOUR_KING_POWER = 1017

/** A straight flush has this power plus its top rank: more than any bomb of five cards, less than any of six. */
export const FLUSH_POWER = 520

const isFourKings = (group: CardGroup) => group.type === GROUP_TYPE.BOMBER && group.power === FOUR_KING_POWER

/** Whether play `a` beats play `b`. Without a `b` every play wins. */
export function compare(a: CardGroup | null | undefined, b: CardGroup | null | undefined): boolean {
  if (!a) return false
  if (!b || isFourKings(a)) return true
  if (isFourKings(b)) return false
  // Every bomb and straight flush has more power than any other play, so the power alone decides.
  if (a.type === GROUP_TYPE.BOMBER || a.type === GROUP_TYPE.FLUSH_STRAIGHT) return a.power > b.power
  return a.type === b.type && a.straight === b.straight && a.power > b.power
}
