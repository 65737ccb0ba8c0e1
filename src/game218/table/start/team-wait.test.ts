import { afterEach, expect, test, vi } from 'vitest'
import '../../../framework'
import { EUserTeamState } from '../../../framework/core/enums'
import { EVT } from '../../../framework/core/evt'
import { mySelf } from '../../../framework/managers/my-self'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { mvc } from '../../../net/core/mvc'
import { Team } from '../../../net/lobby/model/team'
import { GameEvents } from '../../client/game-events'
import { GameInstance } from '../../client/game-instance'
import { ETeamStatus } from '../../client/global-def'
import { type News, next, type Standing } from './next-hand'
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
  const player = {
    standing: 'playing' as Standing,
    hear(news: News) {
      const last = player.standing
      player.standing = next(last, news)
      return player.standing !== last
    },
    say: (words: string) => done.push(words),
  }
  wait = new TeamWait(player)
  return { team, player, done }
}

afterEach(() => {
  wait.dispose()
  vi.restoreAllMocks()
})

test('the captain waits until his mate is ready, and starts when the team is seated', () => {
  const { team, player, done } = inTeamOf(ME)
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
  expect(player.standing).toBe('playing')
})

test('a member who is invited says once that he is ready, and leaves when his mate does', () => {
  const { done } = inTeamOf(MATE)
  mvc.send(EVT.TeamPlayContinue, MATE)
  for (const _ of [1, 2]) mvc.send(EVT.CheckInTeam, 0)
  mvc.send(EVT.TeamMemberQuit, MATE)
  expect(done).toEqual(['ready', 'exit'])
})
