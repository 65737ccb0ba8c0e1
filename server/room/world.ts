import type { BoxLog } from '../http/recordings'
import type { Surroundings } from '../line'
import type { Teams } from '../lobby/teams'
import type { Boxes } from './boxes'
import type { MakeGameTable } from './game-table'
import type { Robots } from './robots'

/** How long things take, in milliseconds, so that people can follow them. */
export const defaultPace = {
  /** Until a client that has opened the table screen is sent the state of the table. */
  view: 200,
  /** Until a player who looks for a table gets one. */
  match: 2500,
  /** Until a robot is ready again, takes an empty chair or votes. */
  robot: 1200,
  /** How long players who are ready at a private table wait for friends, before robots take the empty chairs. */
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
