import { eachRecord, notice } from '../core/wire'
import { lmb_opcodes as lmb } from '../defs/lmb-opcodes'
import { SIG_NAME as SIG } from '../defs/sig-tag'
import { theMyself } from './model/plaza-user'
import type { Handler, Handlers } from './wire'

export interface TeamInvitation {
  teamId: string
  /** Seconds until the invitation expires. */
  leftTime: number
}

export interface TeamInformation {
  teamId: string
  captainId: number
  roomId: number
  teamSize: number
  playerInfo: { userId: number; state: number; gold: number; nick: string; head: string }[]
}

const teamEnded =
  (signal: number): Handler =>
  (session) => {
    theMyself.clearTeam()
    session.doTrigger(signal)
  }

const memberUpdated =
  (signal: number): Handler =>
  (session, a) => {
    const userId = a.u32()
    theMyself.getTeam()?.getTeamUser(userId).updateField(a)
    session.doTrigger(signal, userId)
  }

/** Messages about lobby teams. Results are codes of the lobby, 0 for success. */
export const teamHandlers: Handlers = {
  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_CREATE]: notice(SIG.sigCreatePlazaTeam, 'int8', 'string'),
  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_INVITE]: notice(SIG.sigInvitePlazaTeam, 'int8'),
  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_INVITE_ANSWER]: notice(SIG.sigInvitePlazaTeamAnswer, 'int8'),
  [lmb.LMB_SUB_R_USER_JOIN_PLAZA_TEAM]: notice(SIG.sigJoinPlazaTeam, 'int8'),
  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_KICKOUT_MEMBER]: notice(SIG.sigPlazaTeamKickOutMember, 'int8'),
  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_STATUS_CHANGE]: notice(SIG.sigPlazaTeamStatusChange, 'int8'),
  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_CHOICE_ROOM]: notice(SIG.sigPlazaTeamChoiceRoom, 'int8'),
  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_GO_TO_ROOM]: notice(SIG.sigUserPlazaTeamGoToRoom, 'int8'),
  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_MEMBER_JOIN]: notice(SIG.sigPlazaTeamMemberJoin, 'uint32'),
  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_MEMBER_STATUS_CHANGE]: notice(SIG.sigPlazaTeamMemberStatusChange, 'uint32', 'int8'),
  [lmb.LMB_SUB_R_USER_GO_TO_ROOM]: notice(SIG.sigPlazaTeamGotoRoom, 'uint32'),
  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_ROOM_CHOICED]: notice(SIG.sigUserPlazaTeamRoomChoiced, 'uint32'),
  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_DISMISS]: teamEnded(SIG.sigPlazaTeamDismiss),
  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_KICKOUT]: teamEnded(SIG.sigPlazaTeamKickout),
  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_MEMBER_CREATE]: memberUpdated(SIG.sigPlazaTeamMemberCreate),
  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_MEMBER_UPDATE]: memberUpdated(SIG.sigPlazaTeamMemberUpdate),

  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_QUIT](session, a) {
    theMyself.clearTeam()
    session.doTrigger(SIG.sigPlazaTeamQuit, ...a.pop(['int8']))
  },

  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_MEMBER_QUIT](session, a) {
    const userId = a.u32()
    theMyself.getTeam()?.clearTeamUser(userId)
    if (userId === theMyself.getId()) theMyself.clearTeam()
    session.doTrigger(SIG.sigPlazaTeamMemberQuit, userId)
  },

  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_INVITES_INFO](session, a) {
    const invitations: TeamInvitation[] = []
    eachRecord(a, a.u16(), (r) => invitations.push({ teamId: r.text(), leftTime: r.u32() }))
    if (invitations.length > 0) session.doTrigger(SIG.sigPlazaTeamInvites, invitations)
  },

  /** The answer to `sendQueryTeamInfo`: a team with its members. */
  [lmb.LMB_SUB_R_USER_PLAZA_TEAM_INFO](session, a) {
    const [teamId, captainId, teamSize, roomId] = [a.text(), a.u32(), a.u32(), a.u32()]
    const team: TeamInformation = { teamId, captainId, roomId, teamSize, playerInfo: [] }
    a.u32()
    eachRecord(a, a.u16(), (r) => {
      team.playerInfo.push({ userId: r.u32(), state: r.i8(), gold: r.u32(), nick: r.text(), head: r.text() })
    })
    if (team.playerInfo.length > 0) session.doTrigger(SIG.sigPlazaTeamInfo, team)
  },

  /** The answer about the player's own team. An empty `teamId` means that the player has no team. */
  [lmb.LMB_SUB_R_USER_QUERY_PLAZA_TEAM_INFO](session, a) {
    const teamId = a.text()
    if (!teamId) return session.doTrigger(SIG.sigUserQueryPlazaTeamInfo, null)
    const team = theMyself.createTeam(teamId, a.u32(), a.u32(), a.u32(), a.u32())
    eachRecord(a, a.u16(), (r) => team.getTeamUser(r.u32()).updateField(r))
    if (team.getTeamUserMap().size > 0) session.doTrigger(SIG.sigUserQueryPlazaTeamInfo, team)
  },
}
