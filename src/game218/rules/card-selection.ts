import type { Stack } from './cards-model-layout'
import type { HandCardVO } from './out-card-type'
import type { ColumnSelection } from './views'

/**
 * Finds the wanted cards in the row and returns their places, lowest first. If the row doesn't contain the same card
 * object, an equal card is taken, because each deal creates new objects. Missing cards are left out.
 */
export function placesOf(row: readonly HandCardVO[], wanted: readonly HandCardVO[]): number[] {
  const free = new Set(row.keys())
  const take = (isWanted: (card: HandCardVO) => boolean) => {
    const place = [...free].find((index) => isWanted(row[index]!))
    if (place !== undefined) free.delete(place)
    return place
  }
  return wanted
    .flatMap((card) => take((other) => other === card) ?? take((other) => other.cardVO.id === card.cardVO.id) ?? [])
    .sort((a, b) => a - b)
}

/** Turns places in the row into places in the stacks that make up the row. */
export function toColumns(stacks: readonly Stack[], places: readonly number[]): ColumnSelection[] {
  let start = 0
  return stacks.flatMap((stack, stackIndex) => {
    const first = start
    start += stack.length
    const indices = places.filter((place) => place >= first && place < start).map((place) => place - first)
    return indices.length > 0 ? [{ stackIndex, indices }] : []
  })
}
