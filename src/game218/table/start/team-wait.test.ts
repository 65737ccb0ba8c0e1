import { afterEach, expect, test, vi } from 'vitest'
import '../../../framework'
import { EUserTeamState } from '../../../framework/core/enums'
import { EVT } from '../../../framework/core/evt'
import { mySelf } from '../../../framework/managers/my-self'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { mvc } from '../../../net/core/mvc'
import { Team } from '../../../net/lobby/model/team'
import { GameEvents } from '../../client/game-events'
import { GameEndState, GameInstance } from '../../client/game-instance'
import { ETeamStatus } from '../../client/global-def'
import { TeamWait } from './team-wait'

const [ME, MATE] = [1, 2]

let wait: TeamWait

/** Gives what the player's app does, in its order. */
function inTeamOf(captain: number) {
  const team = new Team()
  const done: string[] = []
  const note = (deed: string) => () => void done.push(deed)
  team.setCaptainId(captain)
  for (const id of [ME, MATE]) team.getTeamUser(id)
  vi.spyOn(mySelf, 'UID', 'get').mockReturnValue(ME)
  vi.spyOn(mySelf, 'team', 'get').mockReturnValue(team)
  vi.spyOn(roomCtrl, 'checkTeamStatus').mockImplementation(note('ready'))
  for (const way of ['start', 'exit'] as const) vi.spyOn(GameInstance.instance, way).mockImplementation(note(way))
  const display = {
    isMatching: false,
    showMatching: () => Object.assign(display, { isMatching: true }),
    hide: () => Object.assign(display, { isMatching: false }),
    say: (words: string) => done.push(words),
  }
  wait = new TeamWait(display)
  return { team, display, done }
}

afterEach(() => {
  wait.dispose()
  vi.restoreAllMocks()
})

test('the captain waits until his mate is ready, and starts when the team is seated', () => {
  const { team, display, done } = inTeamOf(ME)
  mvc.send(GameEvents.TeamContinueStart)
  mvc.send(EVT.CheckInTeam, 4)
  mvc.send(EVT.TeamMemberStateChange, MATE)
  expect(done).toEqual(['等待队友准备...'])

  team.getTeamUser(MATE).setTeamStatus(EUserTeamState.Ready)
  mvc.send(EVT.TeamMemberStateChange, MATE)
  team.setTeamStatus(ETeamStatus.PLAZA_TEAM_IN_SIT)
  mvc.send(EVT.TeamStateChange)
  expect(done.slice(1)).toEqual(['ready', 'start'])
  // A team that is still looking for a table leaves the room when a rival does.
  expect(display.isMatching).toBe(false)
})

test('a member who is invited during the result says once that he is ready, and leaves when his mate does', () => {
  const { display, done } = inTeamOf(MATE)
  GameInstance.instance.gameEndState = GameEndState.Ending
  mvc.send(EVT.TeamPlayContinue, MATE)
  expect(display.isMatching).toBe(false)
  for (const _ of [1, 2]) mvc.send(EVT.CheckInTeam, 0)
  wait.resume()
  expect(display.isMatching).toBe(true)
  mvc.send(EVT.TeamMemberQuit, MATE)
  expect(done).toEqual(['ready', 'exit'])
})
