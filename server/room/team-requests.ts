import { i8, i32, u8 } from '../../src/net/core/byte-archive'
import { GameDefine } from '../../src/net/defs/game-define'
import { gs_opcodes as op } from '../../src/net/defs/gs-opcodes'
import type { Team } from '../lobby/teams'
import type { Guest } from './guest'
import type { Handlers } from './requests'

const READY = 0
const UNREADY = 1
const NO_TEAM = -1
/** The status of a team whose members sit at a table. */
const SEATED = 3
/** The chairs of a team's two members: partners sit opposite each other. */
const TEAM_CHAIRS = [0, 2]

const teamOf = ({ room, user }: Guest) => room.world.teams.of(user.id)
const membersHere = ({ room }: Guest, team: Team) => [...team.members.keys()].flatMap((id) => room.guests.get(id) ?? [])

function tellOthers(guest: Guest, team: Team, sub: number, ...body: unknown[]): void {
  for (const other of membersHere(guest, team)) if (other !== guest) other.tell(op.GR_MDM_USER, sub, ...body)
}

/**
 * Seats the members of a team as partners at a new table. If they already sit at the same table, the members stay
 * there.
 */
function seat({ room }: Guest, members: readonly Guest[]): void {
  const { table } = members[0]!
  if (table && members.every((member) => member.table === table)) return
  const next = room.openTable()
  if (!next) return
  next.team = members.map(({ user }) => user.id)
  const previous = members.map((member) => member.table)
  for (const [i, member] of members.entries()) room.sitDown(member, next, TEAM_CHAIRS[i]!)
  room.fill(next)
  for (const member of members)
    member.tell(op.GR_MDM_USER, op.GR_SUB_R_USER_SITDOWN, i32(GameDefine.SIT_DOWN_ERR_SUCCESS))
  for (const left of previous) if (left) room.tidy(left)
}

/**
 * A team plays its next hand when each member has said in the room that he is ready. This holds until the hand has ended
 * or he has lost his connection.
 */
export const teamHandlers: Handlers = {
  [op.GR_SUB_USER_CHECK_PLAZA_STATUS](guest, body) {
    const team = teamOf(guest)
    if (!team) return guest.tell(op.GR_MDM_USER, op.GR_SUB_R_USER_CHECK_PLAZA_STATUS, i8(NO_TEAM))
    const isReady = body.i8() === READY
    const wasReady = team.readyToPlay.has(guest.user.id)
    if (isReady) team.readyToPlay.add(guest.user.id)
    else team.readyToPlay.delete(guest.user.id)
    guest.tell(op.GR_MDM_USER, op.GR_SUB_R_USER_CHECK_PLAZA_STATUS, i8(0))
    const status = i8(isReady ? READY : UNREADY)
    tellOthers(guest, team, op.GR_SUB_R_USER_PLAZA_TEAM_MEMBER_STATUS_CHANGED, guest.user.id, status)

    // An app may say more than once that its player is ready.
    if (wasReady) return
    const members = membersHere(guest, team)
    const isComplete = team.isFull && members.length === team.size && team.readyToPlay.size === team.size
    if (!isComplete || members.some(({ table }) => table?.game.isPlaying)) return
    seat(guest, members)
    for (const member of members) {
      member.tell(op.GR_MDM_USER, op.GR_SUB_R_USER_PLAZA_TEAM_CHECK_OVER, u8(0))
      member.tell(op.GR_MDM_USER, op.GR_SUB_R_USER_PLAZA_TEAM_STATUS_CHANGED, i8(SEATED))
    }
  },

  [op.GR_SUB_USER_PLAZA_TEAM_CONTINUE_GAME_PROMPT](guest) {
    const team = teamOf(guest)
    if (team) tellOthers(guest, team, op.GR_SUB_R_USER_PLAZA_TEAM_CONTINUE_GAME_PROMPT, guest.user.id)
  },

  [op.GR_SUB_USER_PLAZA_TEAM_CONTINUE_GAME_PROMPT_ANSWER](guest, body) {
    const [askerId, agrees] = [body.u32(), body.bool()]
    if (!teamOf(guest)?.members.has(askerId)) return
    const asker = guest.room.guests.get(askerId)
    asker?.tell(op.GR_MDM_USER, op.GR_SUB_R_USER_PLAZA_TEAM_CONTINUE_GAME_PROMPT_ANSWER, guest.user.id, agrees)
  },
}
