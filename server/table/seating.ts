/** The chairs in turn order. Partners sit two places apart. */
export type Order = readonly number[]

export const OPPOSITE: Order = [0, 1, 2, 3]

/** A card that was dealt open, with who got its two copies and where they lie in their hands. */
export interface BrightCard {
  readonly card: number
  readonly holders: readonly { readonly chair: number; readonly place: number }[]
}

export const partnerOf = (order: Order, chair: number): number => order[(order.indexOf(chair) + 2) % 4]!

/** Who comes how many turns after a chair. */
export const turnsAfter = (order: Order, chair: number, other: number): number =>
  (order.indexOf(other) - order.indexOf(chair) + 4) % 4

export function drawBrightCard(hands: readonly (readonly number[])[], random: () => number): BrightCard {
  const all = hands.flat()
  const card = all[Math.floor(random() * all.length)]!
  const holders = hands.flatMap((hand, chair) =>
    hand.flatMap((other, place) => (other === card ? [{ chair, place }] : [])),
  )
  return { card, holders }
}

/** Who got the bright cards play together; neighbours are seated opposite each other for it. */
export function orderBy({ holders }: BrightCard): Order {
  const [one, two] = holders.map(({ chair }) => chair) as [number, number]
  if ((one - two) % 2 === 0) return OPPOSITE
  const order = [...OPPOSITE]
  const opposite = (one + 2) % 4
  order[opposite] = two
  order[two] = opposite
  return order
}
