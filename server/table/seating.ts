/** The chairs in the order of their turns. Partners are two places apart. */
export type TurnOrder = readonly number[]

export const OPPOSITE: TurnOrder = [0, 1, 2, 3]

/**
 * A card that was dealt face up: for each of its two copies, the player who got the copy, and its place in his hand.
 * One player can have got both copies.
 */
export interface BrightCard {
  readonly card: number
  readonly holders: readonly { readonly chair: number; readonly place: number }[]
}

export const partnerOf = (order: TurnOrder, chair: number): number => order[(order.indexOf(chair) + 2) % 4]!

/** How many turns it takes from `chair` to `other`. */
export const turnsAfter = (order: TurnOrder, chair: number, other: number): number =>
  (order.indexOf(other) - order.indexOf(chair) + 4) % 4

export function drawBrightCard(hands: readonly (readonly number[])[], random: () => number): BrightCard {
  const all = hands.flat()
  const card = all[Math.floor(random() * all.length)]!
  const holders = hands.flatMap((hand, chair) =>
    hand.flatMap((other, place) => (other === card ? [{ chair, place }] : [])),
  )
  return { card, holders }
}

/**
 * The turn order in which the two players with the bright card (`one` and `two`) are partners. If they sit side by
 * side, `two` changes places with the player opposite `one`. If one player has both copies, the order stays as it is.
 */
export function orderBy({ holders }: BrightCard): TurnOrder {
  const [one, two] = holders.map(({ chair }) => chair) as [number, number]
  if ((one - two) % 2 === 0) return OPPOSITE
  const order = [...OPPOSITE]
  const opposite = (one + 2) % 4
  order[opposite] = two
  order[two] = opposite
  return order
}
