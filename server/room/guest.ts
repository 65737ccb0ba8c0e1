import { GameDefine } from '../../src/net/defs/game-define'
import type { Line } from '../line'
import type { User } from '../users'
import type { Room } from './room'
import type { RoomTable } from './table'

export const { ROOM_US_GAME_FREE: FREE, ROOM_US_GAME_SIT: SIT, ROOM_US_GAME_READY: READY } = GameDefine
export const { ROOM_US_GAME_PLAY: PLAY } = GameDefine

/** A user in a room, a robot too. */
export class Guest {
  /** None for a robot, and for a player whose line is lost while his chair is kept. */
  line: Line | null = null
  /** Null exactly when he is free. */
  table: RoomTable | null = null
  chair = GameDefine.INVALID_CHAIR_ID
  state = FREE
  /** Where his robots wait a moment for him, after he has stood up between two hands. */
  keptSeat: { table: RoomTable; chair: number } | null = null
  /** His client has been told how the table stands, and follows it from there. */
  hasView = false
  /** Has left during a hand. */
  isAbsent = false
  readonly settings = new Map<string, string | number>()
  /** Without a line: he has lost it, and not logged out. */
  mayReturn = false
  /** Ends the wait for a table, or for the view of one. */
  stopWaiting: () => void = () => {}
  /** Ends the watch over his account. */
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
