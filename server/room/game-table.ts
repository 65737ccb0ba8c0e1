import type { ByteArchive } from '../../src/net/core/byte-archive'
import type { RoomSeed } from '../lobby/game-tree'
import type { User } from '../users'

/** Partners sit opposite each other: chairs 0 and 2 against 1 and 3. */
export const CHAIRS = 4

/** A private table, as its owner set it up. */
export interface BoxRules {
  /** The six digits by which friends find it. */
  readonly number: number
  readonly ownerId: number
  /** 0 classic, 1 and 4 the other ways to play. */
  readonly gameMode: number
  /** The level that ends a set, 14 for the ace; 0 for a set of so many hands. */
  readonly goalLevel: number
  /** How many hands a set has; 0 when it goes up to a level. */
  readonly hands: number
  /** Levels that a double win brings: 3 or 4. */
  readonly promotionLevel: number
  /** From how many cards on a hand's count is shown; 27 for always. */
  readonly shownCards: number
  /** Seconds after which the table plays for who doesn't; 0 for never. */
  readonly autoPlaySeconds: number
  readonly tribute: boolean
}

/** What is played for at a table, and how. */
export interface TableRules extends Readonly<Pick<RoomSeed, 'bombsCount' | 'promotion'>> {
  readonly roomId: number
  /** Ten times the play method, plus the room's grade: 11 is classic for beginners, 61 eight wild cards. */
  readonly roomMode: number
  readonly baseScore: number
  /** What a hand costs each player, in beans. */
  readonly fee: number
  readonly minBeans: number
  readonly maxBeans: number
  readonly doubling: boolean
  /** Null outside private rooms. */
  readonly box: BoxRules | null
}

/** Who sits on a chair, as he is now. */
export interface Seat {
  /** His name, beans, equipped items and all else. What the table takes or gives by his methods, everybody hears. */
  readonly user: User
  /** Robots are played by the table. */
  readonly isRobot: boolean
  readonly isReady: boolean
  /** Has left or lost the line while a hand is on; the table plays for him. */
  readonly isAbsent: boolean
  /** What his client has set for the hands to come in this room, such as "auto_use_8_hongtao_item". */
  readonly settings: ReadonlyMap<string, string | number>
}

export interface HandResult {
  /** Won or lost, fee not counted; 0 in private rooms, where only the table's own totals move. */
  readonly beans: number
  readonly outcome: 'win' | 'lost' | 'draw'
}

/** What the room does for a card table. Bodies are values as `ByteArchive.push` takes them. */
export interface TableHost {
  readonly rules: TableRules
  random(): number
  /** Seconds. */
  now(): number
  /** Runs once after so many milliseconds, unless the answered function is called before or the table closes. */
  after(ms: number, run: () => void): () => void
  /** Null for an empty chair. */
  seat(chair: number): Seat | null

  /**
   * Says something on the game's channel. Who has no view of the table hears nothing: robots, who has lost the
   * line, and who has come but whom `restore` hasn't told yet how things stand.
   */
  send(chair: number, sub: number, ...body: unknown[]): void
  sendAll(sub: number, ...body: unknown[]): void
  /** The same on the frame's channel: game info, scene, init finished, round. */
  sendFrame(chair: number, sub: number, ...body: unknown[]): void
  sendFrameAll(sub: number, ...body: unknown[]): void

  /** Everybody is playing from now on, and nobody leaves his chair before `endHand`. Takes the fee. */
  beginHand(): void
  /**
   * Everybody sits again, beans and records change, and lobby and room tell it. Who has left loses his chair
   * outside private rooms. Call it after the hand's last message, with `isPlaying` false again. Nobody's balance goes
   * below 0: cap losses by what each has before they are shown, so that the winners get what the losers lose.
   */
  endHand(results: readonly HandResult[]): void
}

/**
 * A game at one table, behind the room. The room seats players and robots, keeps who is ready, counts the votes
 * and checks that a packet comes from who sits on the chair; the game deals, judges and settles.
 */
export interface GameTable {
  /** A hand has begun and isn't settled. */
  readonly isPlaying: boolean
  /** Hands begun in this set. At a private table 0 while no set is on: then it is open, and its owner may close it. */
  readonly round: number
  /** What each chair has won in that set. */
  readonly totals: readonly number[]

  /** Somebody has sat down, a robot too. Never during a hand. */
  sit(chair: number): void
  /** The chair is empty again. Never during a hand. */
  leave(chair: number): void
  /** Is ready for the next hand, robots too; with four ready ones it begins. */
  ready(chair: number): void
  /** During a hand, somebody has gone or lost the line, or has come back. After `back` comes `restore`. */
  absent(chair: number): void
  back(chair: number): void
  /**
   * Tells a client that has opened the table everything from the start: game info, header, scene, saved groups,
   * init finished. It comes any number of times, in a hand and between two.
   */
  restore(chair: number): void
  /** During a hand: the coins that a purchase must leave him, so that he can't escape a loss by spending. */
  heldCoins(chair: number, isAtTable: boolean): number
  /** Between two hands: he may not have heard how the last one ended, and `restore` would tell him. */
  owesResult(chair: number): boolean
  heardResult(chair: number): void
  /** A message of the game's channel, from the player on that chair. */
  receive(chair: number, sub: number, body: ByteArchive): void
  /** The players have agreed to end it: sends what the set has come to, and is not called again but by `close`. */
  dissolve(): void
  /** The table is gone; timers of `after` end by themselves. */
  close(): void
}

export type MakeGameTable = (host: TableHost) => GameTable
