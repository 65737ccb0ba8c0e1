import type { BoxLog } from '../http/recordings'
import type { Surroundings } from '../line'
import type { Teams } from '../lobby/teams'
import type { Boxes } from './boxes'
import type { MakeGameTable } from './game-table'
import type { Robots } from './robots'

/**
 * How long the rooms wait before they do something, in milliseconds. The pauses give people time to follow the game.
 */
export const defaultPace = {
  /** Milliseconds from the opening of a client's table screen until the client is sent the state of the table. */
  view: 200,
  /** Milliseconds that a player waits for a table. */
  match: 2500,
  /** Milliseconds after which a robot gets ready again, takes an empty chair or votes. */
  robot: 1200,
  /**
   * Milliseconds that players who are ready at a private table wait for friends. After that, robots take the empty
   * chairs.
   */
  friends: 15000,
}

export type Pace = typeof defaultPace

/** What all rooms share. */
export interface RoomWorld {
  around: Surroundings
  makeTable: MakeGameTable
  robots: Robots
  boxes: Boxes
  teams: Teams
  pace: Pace
  /** Called after every hand at a private table, with the sums of the scores so far. */
  onBoxLog?(log: BoxLog): void
}
