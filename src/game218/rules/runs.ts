import { type CardVO, copyCard } from './card-def'

/** How many ranks a run has, by its width: 5 with one card in each rank, 3 with two, 2 with three. */
export const RUN_LENGTH = [0, 5, 3, 2] as const

export type RunWidth = 1 | 2 | 3

/** Natural cards by their place in runs: 1 to 13 are the ranks from ace to king, and 14 holds the aces again. */
export type Places = (CardVO[] | undefined)[]

export function placesOf(naturals: readonly CardVO[]): Places {
  const places: Places = new Array(15)
  for (const card of naturals) {
    if (card.value > 13) continue
    const place = places[card.value]
    if (place) place.push(card)
    else places[card.value] = [card]
  }
  places[14] = places[1]
  return places
}

/** How many wild cards the run ending at `top` needs. */
export function wildsNeeded(places: Places, width: RunWidth, top: number): number {
  let needed = 0
  for (let place = top - RUN_LENGTH[width] + 1; place <= top; place++) {
    needed += Math.max(0, width - (places[place]?.length ?? 0))
  }
  return needed
}

/** The cards of the run ending at `top`, highest rank first and wild cards before the natural ones of their rank. */
export function takeRun(places: Places, wilds: readonly CardVO[], width: RunWidth, top: number): CardVO[] {
  const run: CardVO[] = []
  let nextWild = 0
  for (let place = top; place > top - RUN_LENGTH[width]; place--) {
    const naturals = places[place]?.slice(0, width) ?? []
    for (let missing = width - naturals.length; missing > 0; missing--) run.push(wilds[nextWild++]!)
    run.push(...naturals.reverse())
  }
  return run
}

/** Whether all natural cards have one suit. */
export function isSameColor(cards: readonly CardVO[]): boolean {
  let suit = 0
  for (const card of cards) {
    if (card.isWild) continue
    if (suit !== 0 && card.color !== suit) return false
    suit = card.color
  }
  return true
}

export const copies = (cards: readonly CardVO[]): CardVO[] => cards.map(copyCard)
