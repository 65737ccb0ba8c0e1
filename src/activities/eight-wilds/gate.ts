export type EntryDecision = 'enterWithConsume' | 'showBuy' | 'enter'

export interface Entrant {
  /** The wild card's item; 0 where none is configured. */
  cardId: number
  cards: number
  coins: number
  /** Of one card, in coins; 0 when the mall names none. */
  unitPrice: number
  room: { countsCoins: boolean; minScore: number } | null
}

const USUAL_PRICE = 20000

/** A card is offered only to who could pay for it and still get into the room. */
export function entryDecision({ cardId, cards, coins, unitPrice, room }: Entrant): EntryDecision {
  if (!cardId || cards > 0) return 'enterWithConsume'
  return room?.countsCoins && coins - (unitPrice || USUAL_PRICE) >= room.minScore ? 'showBuy' : 'enter'
}
