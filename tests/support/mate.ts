import type { Account } from '../../server/accounts'
import type { Place } from '../../server/rooms'
import { i8 } from '../../src/net/core/byte-archive'
import { ClientPacket } from '../../src/net/core/client-packet'
import { composeMessage, readMessage } from '../../src/net/core/packet'
import { SocketDataCrypt } from '../../src/net/core/socket-data-crypt'
import { packetOf } from '../../src/net/core/wire'
import { gs_opcodes as op } from '../../src/net/defs/gs-opcodes'
import { lmb_opcodes as lmb } from '../../src/net/defs/lmb-opcodes'
import type { Socket } from '../../src/platform/io/socket'
import type { World } from './world'

const [READY, UNREADY] = [i8(0), i8(1)]
const SIZE = 2
const TEAM_ROOM = 2180041

/** A line straight into a server, which ends it when it has been silent for long. */
class Call implements Socket {
  readyState = 1
  onopen = null
  onclose: Socket['onclose'] = null
  onerror = null
  onmessage: Socket['onmessage'] = null
  private readonly crypt = new SocketDataCrypt()

  constructor(private readonly hear: (sub: number) => void) {}

  send(message: Uint8Array): void {
    const packet = readMessage(message, this.crypt)
    if (packet instanceof ClientPacket && packet.getMainOpcode() === op.GR_MDM_USER) this.hear(packet.getSubOpcode())
  }

  close(): void {
    this.readyState = 3
  }

  say(main: number, sub: number, ...body: unknown[]): void {
    this.onmessage?.(composeMessage(packetOf(0, main, sub, body), this.crypt)!)
  }
}

/** A friend who joins every team of the player's, or leads one, follows him to the table and always wants one more hand. */
export class Mate {
  /** Milliseconds for which he reads the result, and then waits for an answer. */
  pause = 6000
  /** He is about to ask the player for one more hand. */
  wantsMore = false
  /** The player has asked him for one more hand, and he hasn't answered. */
  isAsked = false
  private readonly account: Account
  /** By room; 0 is the lobby. */
  private readonly calls = new Map<number, Call>()
  private wasPlaying = false
  /** The room has given his team a table, and his app is about to get ready there. */
  private isSeated = false
  private nextAt = 0

  constructor(private readonly world: World) {
    this.account = world.server.backend.accounts.create()
  }

  get place(): Place | null {
    return this.world.server.backend.rooms.placeOf(this.account.user.id)
  }

  /** Does what is due. His cards he leaves to the table. */
  act(): void {
    const { server, app, clock } = this.world
    const { rooms } = server.backend
    const { user } = this.account
    const team = rooms.teams.of(app.mySelf.UID)
    if (!team) return
    const lobby = this.call(0)
    if (!team.isFull) {
      user.change({ beans: this.world.user.profile.beans })
      lobby.say(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_PLAZA_TEAM_INVITE_ANSWER, team.id, true)
    }
    const isCaptain = team.captainId === user.id
    if (isCaptain && team.isFull && !app.logic.holdsRoom && !rooms.placeOf(app.mySelf.UID)) this.start()
    if (this.isSeated) this.call(team.roomId).say(op.GR_MDM_FRAME, op.GR_SUB_FRAME_USERREADY)
    this.isSeated = false
    if (!team.roomId || !app.logic.holdsRoom) return
    const room = this.call(team.roomId)
    const { place } = this
    // The app of a member says so after every hand.
    if (this.wasPlaying && !place?.isPlaying && !isCaptain)
      room.say(op.GR_MDM_USER, op.GR_SUB_USER_CHECK_PLAZA_STATUS, UNREADY)
    this.wasPlaying = !!place?.isPlaying
    if (place?.isPlaying) Object.assign(this, { wantsMore: true, nextAt: clock.now() + this.pause })
    if (clock.now() < this.nextAt) return
    if (this.wantsMore) {
      Object.assign(this, { wantsMore: false, nextAt: clock.now() + this.pause })
      room.say(op.GR_MDM_USER, op.GR_SUB_USER_PLAZA_TEAM_CONTINUE_GAME_PROMPT)
      return
    }
    if (!team.readyToPlay.has(user.id)) room.say(op.GR_MDM_USER, op.GR_SUB_USER_CHECK_PLAZA_STATUS, READY)
  }

  /** What his app says when he is asked to play on, and presses a button. */
  answer(agrees: boolean): void {
    const { rooms } = this.world.server.backend
    const team = rooms.teams.of(this.account.user.id)!
    const room = this.call(team.roomId)
    this.isAsked = false
    if (agrees) room.say(op.GR_MDM_USER, op.GR_SUB_USER_CHECK_PLAZA_STATUS, READY)
    const { UID } = this.world.app.mySelf
    room.say(op.GR_MDM_USER, op.GR_SUB_USER_PLAZA_TEAM_CONTINUE_GAME_PROMPT_ANSWER, UID, agrees)
  }

  /** Makes a team of his own, which the player joins. From then on it's he who takes them to a table. */
  lead(): void {
    const { server, app, user } = this.world
    const { id } = this.account.user
    this.account.user.change({ beans: user.profile.beans })
    this.call(0).say(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_PLAZA_TEAM_CREATE, 218, SIZE)
    app.plazaCtrl.answerTeamInvite(server.backend.rooms.teams.of(id)!.id, true)
  }

  /** Takes the team to a table, as its captain. */
  start(): void {
    const lobby = this.call(0)
    lobby.say(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_PLAZA_TEAM_CHOICE_ROOM, TEAM_ROOM)
    lobby.say(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_PLAZA_TEAM_GO_TO_ROOM)
  }

  /** He keeps his place in the team, and does nothing for it. */
  stay(): void {
    this.call(0)
  }

  /** His lines end without a word; the team keeps his place. */
  closePage(): void {
    for (const call of this.calls.values()) {
      call.close()
      call.onclose?.(1001, '')
    }
    this.wantsMore = false
  }

  leaveTeam(): void {
    this.call(0).say(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_PLAZA_TEAM_QUIT)
    this.closePage()
  }

  private call(roomId: number): Call {
    const known = this.calls.get(roomId)
    if (known?.readyState === 1) return known
    const { accounts, lobby, rooms } = this.world.server.backend
    const { id } = this.account.user
    const token = accounts.newToken(id).oauth_token
    const call = new Call((sub) => {
      this.isAsked ||= sub === op.GR_SUB_R_USER_PLAZA_TEAM_CONTINUE_GAME_PROMPT
      this.isSeated ||= sub === op.GR_SUB_R_USER_PLAZA_TEAM_CHECK_OVER
    })
    this.calls.set(roomId, call)
    ;(roomId ? rooms : lobby).accept(call)
    if (roomId) call.say(op.GR_MDM_USER, op.GR_SUB_USER_LOGIN_OAUTH_TOKEN, id, token, '', '', roomId)
    else call.say(lmb.LMB_MDM_USER, lmb.LMB_SUB_USER_LOGIN_OAUTH_TOKEN, id, token)
    return call
  }
}
