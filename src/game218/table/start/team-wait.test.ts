/*
 * Drives a real `TeamWait` by sending the events it listens for over `mvc`, and checks its deeds
 * and texts in the order in which they were noted. `inTeamOf` has to run before the events are
 * sent: it builds the team, replaces the reports to the room with notes, and creates the shared
 * `wait`. The simple player runs on the real `next`, so these tests depend on its transitions as
 * well.
 */
import { afterEach, expect, test, vi } from 'vitest'
import '../../../framework'
import { EUserTeamState } from '../../../framework/core/enums'
import { EVT } from '../../../framework/core/evt'
import { timer } from '../../../framework/core/timer'
import { mySelf } from '../../../framework/managers/my-self'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { mvc } from '../../../net/core/mvc'
import { GameDefine } from '../../../net/defs/game-define'
import { Team } from '../../../net/lobby/model/team'
import { GameUser } from '../../../net/room/model/game-user'
import { useClock } from '../../../platform/base/clock'
import { HandClock } from '../../../platform/base/hand-clock'
import { GameEvents } from '../../client/game-events'
import { GameEndState, GameInstance } from '../../client/game-instance'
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
  vi.spyOn(roomCtrl, 'checkTeamStatus').mockImplementation((state) => {
    done.push(state === EUserTeamState.Ready ? 'ready' : 'unready')
  })
  for (const way of ['start', 'exit'] as const) vi.spyOn(GameInstance.instance, way).mockImplementation(note(way))
  const player = {
    standing: 'playing' as Standing,
    // Keeps the same promise as `hear` in `StartPanel`: the result tells whether the standing has
    // changed. `TeamWait.leave` relies on this to exit only once.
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

// Without `dispose`, the listeners and the one-second watch of this `TeamWait` would still answer
// during the next test.
afterEach(() => {
  wait.dispose()
  vi.restoreAllMocks()
})

test('the captain waits until his mate is ready, and starts when the team is seated', () => {
  const { team, player, done } = inTeamOf(ME)
  mvc.send(GameEvents.TeamContinueStart)
  // 4 is `CHECK.notReady`. The player is 'waiting' already, so 'isTooEarly' changes nothing and
  // only the text is added.
  mvc.send(EVT.CheckInTeam, 4)
  mvc.send(EVT.TeamMemberStateChange, MATE)
  expect(done).toEqual(['等待队友准备...'])

  team.getTeamUser(MATE).setTeamStatus(EUserTeamState.Ready)
  mvc.send(EVT.TeamMemberStateChange, MATE)
  team.setTeamStatus(ETeamStatus.PLAZA_TEAM_IN_SIT)
  mvc.send(EVT.TeamStateChange)
  expect(done.slice(1)).toEqual(['ready', 'start'])
  expect(player.standing).toBe('playing')
})

test('a captain whose mate is ready is ready as soon as he agrees, and not before', () => {
  const { team, done } = inTeamOf(ME)
  team.getTeamUser(MATE).setTeamStatus(EUserTeamState.Ready)
  mvc.send(EVT.TeamPlayContinue, MATE)
  mvc.send(EVT.TeamMemberStateChange, MATE)
  expect(done).toEqual([])
  // The mate's status event came while the player was still 'playing' and was ignored, so `join`
  // looks at the mate's state itself.
  mvc.send(GameEvents.TeamInviteAgreed)
  expect(done).toEqual(['ready'])
  // The lobby's word about him was an old one, and the room wants to hear the captain last.
  mvc.send(EVT.CheckInTeam, 4)
  mvc.send(EVT.TeamMemberStateChange, MATE)
  expect(done).toEqual(['ready', '等待队友准备...', 'ready'])
})

test('who asks is not ready before that is granted, and who is refused wants nothing any more', () => {
  const { player, done } = inTeamOf(MATE)
  vi.spyOn(GameInstance.instance, 'gameEndState', 'get').mockReturnValue(GameEndState.Ending)
  mvc.send(GameEvents.TeamContinueStart)
  // The room's answer to what his app has said at the end of the hand.
  mvc.send(EVT.CheckInTeam, 0)
  // While the result is open, `passed` must not make a waiting member ready. So the 'unready' that
  // follows this refusal is the first deed.
  mvc.send(EVT.TeamPlayContinueAnswer, false)
  expect([player.standing, done]).toEqual(['playing', ['unready']])
  // He had asked again.
  mvc.send(EVT.TeamPlayContinueAnswer, true)
  expect([player.standing, done]).toEqual(['waiting', ['unready']])
})

test.each([
  ['captain', ME, []],
  ['member', MATE, ['unready', 'unready']],
])('a %s whom his mate has asked since his own wish is not dealt in for it', (_, captain, expected) => {
  const { team, player, done } = inTeamOf(captain)
  vi.spyOn(GameInstance.instance, 'gameEndState', 'get').mockReturnValue(GameEndState.Ending)
  // He asks again before he hears the refusal. Then his mate asks, and hears of that second wish only after it.
  for (const _ of [1, 2]) mvc.send(GameEvents.TeamContinueStart)
  mvc.send(EVT.TeamPlayContinueAnswer, false)
  mvc.send(EVT.TeamPlayContinue, MATE)
  // `isAsked` is set by now, so this yes is handled like a refusal. A member therefore reports
  // 'unready' twice, and a captain not at all.
  mvc.send(EVT.TeamPlayContinueAnswer, true)
  expect([player.standing, done]).toEqual(['playing', expected])
  // The room has heard an older word.
  team.setTeamStatus(ETeamStatus.PLAZA_TEAM_IN_SIT)
  mvc.send(EVT.TeamCheckOver, 0)
  mvc.send(EVT.TeamStateChange)
  // Because of `hasGivenUp`, the seat leads from 'playing' to 'offered' by 'closesResult', and no
  // 'start' is noted.
  expect([player.standing, done]).toEqual(['offered', expected])
})

test('a member who agrees to play on says once that he is ready, and leaves when his mate does', () => {
  const { team, done } = inTeamOf(MATE)
  mvc.send(GameEvents.TeamInviteAgreed)
  // The first 0 moves 'waiting' to 'searching' before the report, so the second finds nobody
  // waiting and adds no 'ready'.
  for (const _ of [1, 2]) mvc.send(EVT.CheckInTeam, 0)
  team.clearTeamUser(MATE)
  mvc.send(EVT.TeamMemberQuit, MATE)
  expect(done).toEqual(['ready', 'exit'])
})

test('a player whose mate stays away leaves once, however long that takes', async () => {
  const clock = new HandClock()
  useClock(clock)
  timer.start()
  const { player, done } = inTeamOf(ME)
  vi.spyOn(roomCtrl, 'isBetweenHands', 'get').mockReturnValue(true)
  // The mate is missing at each check, so the eighth one reaches `PATIENCE.atTable` and exits. The
  // remaining seconds add nothing, because a player who is 'leaving' wants no hand any more.
  await clock.run(12000)
  expect([player.standing, done]).toEqual(['leaving', ['exit']])
})

test('who comes back into a hand after his mate has left the team plays it to its end', () => {
  const { team, done } = inTeamOf(ME)
  team.clearTeamUser(MATE)
  const self = new GameUser(ME, null)
  self.setStatus(GameDefine.ROOM_US_GAME_PLAY)
  vi.spyOn(roomCtrl, 'self', 'get').mockReturnValue(self)
  // `arrive` has to notice the running hand first. Otherwise `begin` would find no mate and exit
  // at once.
  wait.arrive()
  expect(done).toEqual([])
})
