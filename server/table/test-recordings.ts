import { PlayMode } from '../../src/game218/client/global-def'
import type { TableRules } from '../room/game-table'
import type { HandRecording } from './recording'
import { boxRules, TestTable } from './test-table'

/**
 * The rules of a table for each variant of the game. To record a tribute, play at least two hands: the first hand has
 * none.
 */
export const KINDS_OF_TABLE = {
  classic: { roomId: 2180011, roomMode: 11 },
  doubling: { roomId: 2180012, roomMode: 12, doubling: true },
  'changing pairs': { roomId: 2180021, roomMode: 21 },
  unshuffled: { roomId: 2180031, roomMode: 31 },
  'eight wilds': { roomId: 2180061, roomMode: 61 },
  private: { box: boxRules({ hands: 100 }) },
  'private, changing pairs': { box: boxRules({ hands: 100, gameMode: PlayMode.TuantuanZhuan }) },
} satisfies Record<string, Partial<TableRules>>

/** A recorded hand of four robots, whose user ids are 1 to 4, and the outcome of this hand. */
export interface RecordedHand {
  recording: HandRecording
  level: number
  /** The cards that were left, by chair. */
  cardsLeft: (readonly number[])[]
  isWinner: boolean[]
}

export function recordHands(kind: keyof typeof KINDS_OF_TABLE, count: number, seed = 1): RecordedHand[] {
  const host = new TestTable(seed, KINDS_OF_TABLE[kind])
  return Array.from({ length: count }, () => {
    host.begin()
    const { hand } = host.table.current!
    const level = host.table.set.rank
    host.until(() => !host.table.isPlaying)
    const isWinner = host.results.at(-1)!.map(({ outcome }) => outcome === 'win')
    return { recording: host.recordings.at(-1)!, level, cardsLeft: [...hand.cards], isWinner }
  })
}
