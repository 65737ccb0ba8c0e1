import { GameDefine } from '../../src/net/defs/game-define'
import type { ClientLine } from '../line'
import type { User } from '../users'
import type { Room } from './room'
import type { RoomTable } from './table'

export const { ROOM_US_GAME_FREE: FREE, ROOM_US_GAME_SIT: SIT, ROOM_US_GAME_READY: READY } = GameDefine
export const { ROOM_US_GAME_PLAY: PLAY } = GameDefine

/** A player or robot in a room. */
export class Guest {
  /** Null for a robot, and for a player who has lost his connection or logged out but keeps his chair. */
  line: ClientLine | null = null
  /** Null exactly while `state` is `FREE`. */
  table: RoomTable | null = null
  chair = GameDefine.INVALID_CHAIR_ID
  state = FREE
  /**
   * The chair that a player has left between two hands. `Room.rejoin` can put him back on it, and the table's robots
   * wait for him for a moment.
   */
  keptSeat: { table: RoomTable; chair: number } | null = null
  /**
   * True once the client has been sent the state of the table. Until then, the client gets none of the table's
   * messages.
   */
  hasView = false
  /** The player has left, or lost his connection, during the hand that is on. */
  isAbsent = false
  readonly settings = new Map<string, string | number>()
  /** While `line` is null: true if the player has lost his connection, false if he has logged out. */
  mayReturn = false
  /**
   * Cancels the player's timer. Depending on what the player waits for, the timer finds him a table, sends him the
   * state of his table, or frees the chair that is kept for him.
   */
  stopWaiting: () => void = () => {}
  /** Stops listening to changes of `user`. */
  unwatch: () => void = () => {}

  constructor(
    readonly user: User,
    readonly room: Room,
    readonly isRobot = false,
  ) {}

  get isReady(): boolean {
    return this.state === READY
  }

  get status(): number {
    return this.state | (this.line || this.isRobot ? 0 : GameDefine.ROOM_US_OFFLINE)
  }

  tell(main: number, sub: number, ...body: unknown[]): void {
    this.line?.send(main, sub, body)
  }
}
