export type EntryDecision = 'enterWithConsume' | 'showBuy' | 'enter'

export interface Entrant {
  /** The id of the wild card item; 0 if none is configured. */
  cardId: number
  cards: number
  coins: number
  /** The price of one wild card item, in coins; 0 if the mall doesn't sell any. */
  unitPrice: number
  room: { countsCoins: boolean; minScore: number } | null
}

const USUAL_PRICE = 20000

/** A player without a wild card item is offered one only if he can pay for it and still enter the room. */
export function entryDecision({ cardId, cards, coins, unitPrice, room }: Entrant): EntryDecision {
  if (!cardId || cards > 0) return 'enterWithConsume'
  return room?.countsCoins && coins - (unitPrice || USUAL_PRICE) >= room.minScore ? 'showBuy' : 'enter'
}
