import { i8, u16 } from '../../src/net/core/byte-archive'
import { lmb_opcodes as lmb } from '../../src/net/defs/lmb-opcodes'
import { UpdateDefine as Field } from '../../src/net/defs/update-define'
import { teamUserFields } from '../../src/net/lobby/model/team'
import type { Lobby } from '../lobby'
import type { User } from '../users'
import type { Handlers } from './requests'
import type { Team } from './teams'
import type { Visitor } from './visitor'
import { sized, update } from './wire'

const DONE = 0
const FAILED = -1
const IN_TEAM = 1
const FULL = 2
const EXPIRED = 3
const NOT_COMPLETE = 1
const NO_PERMISSION = 2

const READY = 0
const UNREADY = 1

/**
 * In the lobby a player can't say that he isn't ready. So a member isn't ready only while he has no connection, neither
 * to the lobby nor to a room. In a room it is the room that says whether he is ready, and the apps keep that in the same
 * field.
 */
const statusOf = (lobby: Lobby, id: number) => (lobby.visitor(id) || lobby.rooms.isConnected(id) ? READY : UNREADY)

const memberUpdate = (lobby: Lobby, { id, profile }: User) =>
  update(teamUserFields, {
    [Field.PLAZA_TEAM_MEM_FIELD_NICKNAME]: profile.nickname,
    [Field.PLAZA_TEAM_MEM_FIELD_FACE_ID]: profile.faceId,
    [Field.PLAZA_TEAM_MEM_FIELD_CUSTOM_FACE]: profile.customFace,
    [Field.PLAZA_TEAM_MEM_FIELD_WEALTH]: profile.wealth,
    [Field.PLAZA_TEAM_MEM_FIELD_HAPPY_BEAN]: profile.beans,
    [Field.PLAZA_TEAM_MEM_FIELD_TEAM_STATUS]: statusOf(lobby, id),
  })

/** What a user is told about his own team. The body begins with the team's id, which is empty when he has no team. */
const teamBody = (lobby: Lobby, team: Team | null): unknown[] =>
  team
    ? [
        ...[team.id, team.captainId, team.size, team.roomId, team.inviteCode, u16(team.members.size)],
        ...[...team.members.values()].flatMap((user) => sized(user.id, memberUpdate(lobby, user))),
      ]
    : ['']

function tellOtherMembers({ lobby, user }: Visitor, team: Team, sub: number, ...body: unknown[]): void {
  for (const id of team.members.keys()) if (id !== user.id) lobby.visitor(id)?.tellUser(sub, ...body)
}

/**
 * Sends the user's profile to his whole team. The clients need everybody's balances to know whether the team may play.
 */
export function showToTeam({ lobby, user }: Visitor): void {
  for (const id of lobby.rooms.teams.of(user.id)?.members.keys() ?? [])
    lobby.visitor(id)?.tellUser(lmb.LMB_SUB_R_USER_PLAZA_TEAM_MEMBER_UPDATE, user.id, memberUpdate(lobby, user))
}

/** Takes the user out of his team. If he is the captain, the team ends. Returns false when he isn't in a team. */
export function leaveTeam(visitor: Visitor): boolean {
  const { user, lobby } = visitor
  const { teams } = lobby.rooms
  const team = teams.of(user.id)
  if (!team) return false
  team.leave(user.id)
  if (team.captainId === user.id) {
    tellOtherMembers(visitor, team, lmb.LMB_SUB_R_USER_PLAZA_TEAM_DISMISS)
    teams.dismiss(team)
  } else tellOtherMembers(visitor, team, lmb.LMB_SUB_R_USER_PLAZA_TEAM_MEMBER_QUIT, user.id)
  return true
}

/**
 * Whether the team is full and all its members are connected. A member without a connection wouldn't learn which room
 * the captain has chosen, and the captain would wait in that room in vain.
 */
const isComplete = (lobby: Lobby, { isFull, members }: Team) =>
  isFull && [...members.keys()].every((id) => lobby.visitor(id))

export const teamHandlers: Handlers = {
  [lmb.LMB_SUB_USER_QUERY_PLAZA_TEAM_INFO]: ({ user, lobby }, _body, answer) =>
    answer(lmb.LMB_SUB_R_USER_QUERY_PLAZA_TEAM_INFO, ...teamBody(lobby, lobby.rooms.teams.of(user.id))),

  [lmb.LMB_SUB_USER_PLAZA_TEAM_CREATE](visitor, _body, answer) {
    const { user, lobby } = visitor
    const { teams } = lobby.rooms
    if (teams.of(user.id)) return answer(lmb.LMB_SUB_R_USER_PLAZA_TEAM_CREATE, i8(IN_TEAM), '')
    const team = teams.create(user)
    visitor.tellUser(lmb.LMB_SUB_R_USER_QUERY_PLAZA_TEAM_INFO, ...teamBody(lobby, team))
    answer(lmb.LMB_SUB_R_USER_PLAZA_TEAM_CREATE, i8(DONE), team.id)
  },

  /**
   * The answer to an invitation. Whoever knows the team's id may join, because only members and invited users are told
   * the id.
   */
  [lmb.LMB_SUB_USER_PLAZA_TEAM_INVITE_ANSWER](visitor, body, answer) {
    const { user, lobby } = visitor
    const { teams } = lobby.rooms
    const [team, agrees] = [teams.find(body.text()), body.bool()]
    if (!agrees) return
    const reply = (result: number) => answer(lmb.LMB_SUB_R_USER_PLAZA_TEAM_INVITE_ANSWER, i8(result))
    if (!team) return reply(EXPIRED)
    if (teams.of(user.id)) return reply(IN_TEAM)
    if (team.isFull) return reply(FULL)
    team.members.set(user.id, user)
    visitor.tellUser(lmb.LMB_SUB_R_USER_QUERY_PLAZA_TEAM_INFO, ...teamBody(lobby, team))
    tellOtherMembers(visitor, team, lmb.LMB_SUB_R_USER_PLAZA_TEAM_MEMBER_CREATE, user.id, memberUpdate(lobby, user))
    reply(DONE)
  },

  [lmb.LMB_SUB_USER_PLAZA_TEAM_QUIT]: (visitor, _body, answer) =>
    answer(lmb.LMB_SUB_R_USER_PLAZA_TEAM_QUIT, i8(leaveTeam(visitor) ? DONE : FAILED)),

  [lmb.LMB_SUB_USER_PLAZA_TEAM_KICKOUT_MEMBER](visitor, body, answer) {
    const { user, lobby } = visitor
    const team = lobby.rooms.teams.of(user.id)
    const memberId = body.u32()
    const isAllowed = team?.captainId === user.id && memberId !== user.id && team.leave(memberId)
    answer(lmb.LMB_SUB_R_USER_PLAZA_TEAM_KICKOUT_MEMBER, i8(isAllowed ? DONE : FAILED))
    if (!isAllowed) return
    lobby.visitor(memberId)?.tellUser(lmb.LMB_SUB_R_USER_PLAZA_TEAM_KICKOUT)
    visitor.tellUser(lmb.LMB_SUB_R_USER_PLAZA_TEAM_MEMBER_QUIT, memberId)
  },

  [lmb.LMB_SUB_USER_PLAZA_TEAM_CHOICE_ROOM](visitor, body, answer) {
    const { user, lobby } = visitor
    const team = lobby.rooms.teams.of(user.id)
    const roomId = body.u32()
    const room = lobby.content.rooms.find(({ id }) => id === roomId)
    const reply = (result: number) => answer(lmb.LMB_SUB_R_USER_PLAZA_TEAM_CHOICE_ROOM, i8(result))
    if (!team || !room) return reply(FAILED)
    if (team.captainId !== user.id) return reply(NO_PERMISSION)
    if (!isComplete(lobby, team)) return reply(NOT_COMPLETE)
    team.roomId = room.id
    tellOtherMembers(visitor, team, lmb.LMB_SUB_R_USER_PLAZA_TEAM_ROOM_CHOICED, room.id)
    reply(DONE)
  },

  /** The captain takes all members to the room that he has chosen. */
  [lmb.LMB_SUB_USER_PLAZA_TEAM_GO_TO_ROOM]({ user, lobby }, _body, answer) {
    const team = lobby.rooms.teams.of(user.id)
    // The team can't go if a member has left, or lost his connection, since the captain chose the room. The captain's
    // client shows this reason only in the answer to his choice of the room, so the server sends that answer again.
    if (team && !isComplete(lobby, team)) return answer(lmb.LMB_SUB_R_USER_PLAZA_TEAM_CHOICE_ROOM, i8(NOT_COMPLETE))
    const mayGo = team?.captainId === user.id && team.roomId !== 0
    answer(lmb.LMB_SUB_R_USER_PLAZA_TEAM_GO_TO_ROOM, i8(mayGo ? DONE : FAILED))
    if (!mayGo) return
    for (const id of team.members.keys()) {
      lobby.rooms.forgetMissedResult(id)
      lobby.visitor(id)?.tellUser(lmb.LMB_SUB_R_USER_GO_TO_ROOM, team.roomId)
    }
  },
}
