import { type ByteArchive, u8 } from '../../src/net/core/byte-archive'
import { eachEntry } from '../../src/net/core/wire'
import { cardList } from './layouts'

/** Cards that a player has arranged as a group in his hand. */
export interface SavedGroup {
  readonly type: number
  readonly cards: readonly number[]
}

export function readGroups(body: ByteArchive): SavedGroup[] {
  const groups: SavedGroup[] = []
  eachEntry(body, body.u8(), () => {
    const type = body.u8()
    eachEntry(body, body.u8(), () => groups.push({ type, cards: [...body.read(body.u16())] }))
  })
  return groups
}

/**
 * The message that tells a client which groups of cards its player has saved. Groups that aren't complete in his hand
 * are left out; the message is empty when none is left.
 */
export function groupsIn(hand: readonly number[], groups: readonly SavedGroup[]): unknown[] {
  const free = [...hand]
  const whole = groups.filter(({ cards }) => {
    const rest = [...free]
    for (const card of cards) {
      const place = rest.indexOf(card)
      if (place < 0) return false
      rest.splice(place, 1)
    }
    free.splice(0, free.length, ...rest)
    return cards.length > 0
  })
  return whole.length === 0
    ? []
    : [u8(whole.length), ...whole.flatMap(({ type, cards }) => [u8(type), u8(1), cardList(cards)])]
}
