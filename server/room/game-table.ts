import type { ByteArchive } from '../../src/net/core/byte-archive'
import type { RoomSeed } from '../lobby/game-tree'
import type { User } from '../users'

/** Partners sit opposite each other: chairs 0 and 2 against 1 and 3. */
export const CHAIR_COUNT = 4

/** The rules of a private table, as its owner has set them. */
export interface BoxRules {
  /** The six digits by which friends find the table. */
  readonly number: number
  readonly ownerId: number
  /** A `PlayMode` of the app: 0 classic, 1 with changing partners, 4 unshuffled. */
  readonly gameMode: number
  /**
   * The level at which a team must win to end the game at this table, 14 for the ace; 0 when the game ends after
   * `hands` hands.
   */
  readonly goalLevel: number
  /** How many hands a game at this table has; 0 when the game ends at `goalLevel`. After a game, another can begin. */
  readonly hands: number
  /** How many levels a team rises when its players finish first and second: 3 or 4. */
  readonly promotionLevel: number
  /** When a player holds this many cards or fewer, the other players see how many he holds; 27 means always. */
  readonly shownCards: number
  /** Seconds that a player has for his turn before the table plays for him; 0 for no limit. */
  readonly autoPlaySeconds: number
  readonly tribute: boolean
}

/** The rules of a table: its stakes, the coins that a player must have, and the variant of the game. */
export interface TableRules extends Readonly<Pick<RoomSeed, 'bombsCount' | 'promotion'>> {
  readonly roomId: number
  /**
   * The number of the game's variant, followed by the room's grade as the last digit: 11 is the classic game for
   * beginners, 61 the game with eight wild cards for beginners.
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

/** A player or robot who sits at the table. */
export interface Seat {
  /** Change the user only by his methods, because the methods tell everybody in the room what has changed. */
  readonly user: User
  /** Whether this is a robot, for which the table chooses the cards. */
  readonly isRobot: boolean
  readonly isReady: boolean
  /** The player has left, or lost his connection, while a hand is on. The table plays for him. */
  readonly isAbsent: boolean
  /** Settings that the player's client has sent for the hands to come, such as "auto_use_8_hongtao_item". */
  readonly settings: ReadonlyMap<string, string | number>
}

export interface HandResult {
  /**
   * The coins won, or lost if negative, without the fee. 0 at a private table, where only the table's `totals` change.
   */
  readonly beans: number
  readonly outcome: 'win' | 'lost' | 'draw'
}

/** What a card table can ask of its room. */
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
   * Sends a message on the game's channel (`GR_MDM_GAME`) to the player on a chair. `body` holds values as
   * `ByteArchive.push` takes them. Robots and players without a connection get nothing. A player who comes to the table
   * gets nothing until `restore` has sent him the state of the table.
   */
  send(chair: number, sub: number, ...body: unknown[]): void
  sendAll(sub: number, ...body: unknown[]): void
  /** Like `send`, but on the channel `GR_MDM_FRAME`, for the messages game info, scene, init finished and round. */
  sendFrame(chair: number, sub: number, ...body: unknown[]): void
  sendFrameAll(sub: number, ...body: unknown[]): void

  /** Takes the fee from all four players and marks them as playing. Nobody leaves his chair before `endHand`. */
  beginHand(): void
  /**
   * Ends the hand: pays out the results, counts the hand in the players' records, and lets everybody leave his chair
   * again. Players who have left during the hand lose their chairs, except at private tables.
   * - Call `endHand` after the hand's last message, when `isPlaying` is false again.
   * - Limit each loss to the coins that the player has. Otherwise the winners would get more than the losers pay,
   *   because no balance goes below 0.
   */
  endHand(results: readonly HandResult[]): void
}

/**
 * The game at one table: deals the cards, checks the plays and works out the scores. The room does the rest: it seats
 * players and robots, notes who is ready, counts the votes, and checks from which chair a message comes.
 */
export interface GameTable {
  /** True from the beginning of a hand until it is settled. */
  readonly isPlaying: boolean
  /**
   * How many hands have begun since the levels were last reset. 0 at a private table means that its game hasn't begun:
   * friends may join, and the owner may close the table.
   */
  readonly round: number
  /** The sum of each player's scores since the levels were last reset. */
  readonly totals: readonly number[]

  /** A player or robot has sat down on the chair. Never called during a hand. */
  sit(chair: number): void
  /** The chair has become empty. Never called during a hand. */
  leave(chair: number): void
  /** Called when a player or robot is ready for the next hand. The hand begins when all four are ready. */
  ready(chair: number): void
  /** Called when a player has left or lost his connection during a hand. */
  absent(chair: number): void
  /**
   * Called when a player who was absent during the hand has come back. The room calls `restore` later, when his client
   * has opened the table screen.
   */
  back(chair: number): void
  /**
   * Sends the whole state of the table to a client that has opened the table screen, in these messages: game info,
   * header, scene, saved groups, init finished. Can be called at any time and more than once.
   */
  restore(chair: number): void
  /**
   * The coins that the player must still have after a purchase during a hand, so that he can pay if he loses.
   * `isAtTable`: the player buys an item to throw at another player at his table.
   */
  heldCoins(chair: number, isAtTable: boolean): number
  /** Whether the player may have missed the result of the last hand. If so, `restore` sends him the result. */
  owesResult(chair: number): boolean
  /** Called when the player's client has got the result of the last hand, so that `restore` needn't send it again. */
  heardResult(chair: number): void
  /** Handles a message that the player on this chair has sent on the game's channel (`GR_MDM_GAME`). */
  receive(chair: number, sub: number, body: ByteArchive): void
  /**
   * Called when the players have voted to end the private table. Sends the result of the hands so far. After this, the
   * room calls only `leave` for each robot, and then `close`.
   */
  dissolve(): void
  /** Called when the room has closed the table. Timers that were set by `after` are cancelled already. */
  close(): void
}

export type MakeGameTable = (host: TableHost) => GameTable
