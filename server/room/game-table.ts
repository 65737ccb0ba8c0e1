import type { ByteArchive } from '../../src/net/core/byte-archive'
import type { RoomSeed } from '../lobby/game-tree'
import type { User } from '../users'

/** Partners sit opposite each other: chairs 0 and 2 against 1 and 3. */
export const CHAIRS = 4

/** The rules of a private table, as its owner has set them. */
export interface BoxRules {
  /** The six digits by which friends find the table. */
  readonly number: number
  readonly ownerId: number
  /** A `PlayMode` of the app: 0 classic, 1 with changing partners, 4 unshuffled. */
  readonly gameMode: number
  /** The level that ends a set, 14 for the ace; 0 when the set ends after `hands` hands. */
  readonly goalLevel: number
  /** How many hands a set has; 0 when it ends at `goalLevel`. */
  readonly hands: number
  /** How many levels a team rises when its players finish first and second: 3 or 4. */
  readonly promotionLevel: number
  /** Players see how many cards another one holds when he holds no more than this; 27 for always. */
  readonly shownCards: number
  /** Seconds after which the table plays for a player who doesn't; 0 for never. */
  readonly autoPlaySeconds: number
  readonly tribute: boolean
}

/** What is played for at a table, and how. */
export interface TableRules extends Readonly<Pick<RoomSeed, 'bombsCount' | 'promotion'>> {
  readonly roomId: number
  /**
   * Ten times the play method, plus the room's grade: 11 is classic for beginners, 61 eight wild cards for beginners.
   */
  readonly roomMode: number
  readonly baseScore: number
  /** The coins that a hand costs each player. */
  readonly fee: number
  readonly minBeans: number
  readonly maxBeans: number
  readonly doubling: boolean
  /** Null at tables that aren't private. */
  readonly box: BoxRules | null
}

/** The player or robot on a chair, as he is now. */
export interface Seat {
  /** Everybody in the room is told of the changes that are made by the user's methods. */
  readonly user: User
  /** The table plays for robots. */
  readonly isRobot: boolean
  readonly isReady: boolean
  /** The player has left, or lost his line, while a hand is on. The table plays for him. */
  readonly isAbsent: boolean
  /** What the player's client wants in the hands to come, such as "auto_use_8_hongtao_item". */
  readonly settings: ReadonlyMap<string, string | number>
}

export interface HandResult {
  /**
   * The coins won, or lost if negative, without the fee. 0 at a private table, where only the table's `totals` change.
   */
  readonly beans: number
  readonly outcome: 'win' | 'lost' | 'draw'
}

/** What the room does for a card table. Bodies are values as `ByteArchive.push` takes them. */
export interface TableHost {
  readonly rules: TableRules
  random(): number
  /** Unix time in seconds. */
  now(): number
  /** Calls `run` after `ms` milliseconds, unless the returned function is called before, or the table closes. */
  after(ms: number, run: () => void): () => void
  /** Null for an empty chair. */
  seat(chair: number): Seat | null

  /**
   * Sends a message on the game's channel (`GR_MDM_GAME`) to the player on a chair. Nothing is sent to robots, to
   * players without a line, and to those who haven't been sent the table by `restore` yet.
   */
  send(chair: number, sub: number, ...body: unknown[]): void
  sendAll(sub: number, ...body: unknown[]): void
  /** The same on the frame's channel (`GR_MDM_FRAME`): game info, scene, init finished, round. */
  sendFrame(chair: number, sub: number, ...body: unknown[]): void
  sendFrameAll(sub: number, ...body: unknown[]): void

  /** Takes the fee and marks all four as playing. Nobody leaves his chair before `endHand`. */
  beginHand(): void
  /**
   * Changes coins and records, which lobby and room tell the clients, and lets everybody leave his chair again. Players
   * who have left during the hand lose theirs, except at private tables. Call it after the hand's last message, with
   * `isPlaying` false again. No balance goes below 0, so limit each loss to what the player has: otherwise the winners
   * would get more than the losers lose.
   */
  endHand(results: readonly HandResult[]): void
}

/**
 * The game at one table. Its room seats players and robots, notes who is ready, counts the votes and checks from which
 * chair a packet comes; the game deals, judges the plays and settles.
 */
export interface GameTable {
  /** True from the beginning of a hand until it is settled. */
  readonly isPlaying: boolean
  /**
   * Hands begun in this set. 0 at a private table means that no set is on: friends may join, and the owner may close
   * the table.
   */
  readonly round: number
  /** By chair, the score of this set so far. */
  readonly totals: readonly number[]

  /** A player or robot has sat down on the chair. Never called during a hand. */
  sit(chair: number): void
  /** The chair has become empty. Never called during a hand. */
  leave(chair: number): void
  /** The player or robot is ready for the next hand, which begins when all four are. */
  ready(chair: number): void
  /**
   * The player has left or lost his line during a hand; `back` says that he has returned. After `back` comes `restore`.
   */
  absent(chair: number): void
  back(chair: number): void
  /**
   * Tells a client that has opened the table screen everything from the start: game info, header, scene, saved groups,
   * init finished. Called any number of times, during a hand and between two.
   */
  restore(chair: number): void
  /**
   * The coins that a purchase must leave the player during a hand, so that he can't escape a loss by spending them.
   * `isAtTable`: he buys something to throw at the table.
   */
  heldCoins(chair: number, isAtTable: boolean): number
  /** Whether the player may have missed the result of the last hand, so that `restore` would send it. */
  owesResult(chair: number): boolean
  /** The player's client has got the result of the last hand. */
  heardResult(chair: number): void
  /** A message on the game's channel from the player on this chair. */
  receive(chair: number, sub: number, body: ByteArchive): void
  /**
   * The players have voted to end the private table: sends the result of the set so far. After this only `close` is
   * called.
   */
  dissolve(): void
  /** The table is gone. Timers of `after` need no cancelling. */
  close(): void
}

export type MakeGameTable = (host: TableHost) => GameTable
