import { i32, i64 } from '../src/net/core/byte-archive'
import { lmb_opcodes as lmb } from '../src/net/defs/lmb-opcodes'
import type { TimerId } from '../src/platform/base/clock'
import type { Socket } from '../src/platform/io/socket'
import { ClientLine, type LineOwner, type Request, type Surroundings, unixTime } from './line'
import type { LobbyContent, RoomSeed } from './lobby/game-tree'
import { handlerOf } from './lobby/requests'
import { leaveTeam, showToTeam } from './lobby/team-requests'
import { Visitor } from './lobby/visitor'
import type { Rooms } from './rooms'
import type { Accounts, User } from './users'

/** Milliseconds after which a user who has lost his connection is taken out of his team. */
const TEAM_WAITS = 5 * 60 * 1000

/** The result that a client gets when its token is invalid. The client then renews the token and logs in again. */
const TOKEN_WRONG = 22

/** The lobby server: its connections, and the users who have logged in on them. */
export class Lobby {
  private readonly visitors = new Map<number, Visitor>()
  /** The timers that take users without a connection out of their teams, by user id. */
  private readonly absences = new Map<number, TimerId>()
  private readonly lines = new Set<ClientLine>()

  constructor(
    readonly around: Surroundings,
    private readonly accounts: Accounts,
    readonly rooms: Rooms,
    readonly content: LobbyContent,
  ) {}

  accept(socket: Socket): void {
    const line = new ClientLine(socket, this.around, 'lobby')
    this.lines.add(line)
    line.owner = new LobbyLineOwner(line, this)
  }

  /** Unix time in seconds. */
  now(): number {
    return unixTime(this.around.clock)
  }

  visitor(userId: number): Visitor | undefined {
    return this.visitors.get(userId)
  }

  /**
   * The number of players that the hall shows for a room: the real players, plus an invented number that is set for
   * each room.
   */
  populationOf(room: RoomSeed): number {
    return room.population + this.rooms.playersIn(room.id)
  }

  check(userId: number, token: string): User | null {
    return this.accounts.check(userId, token)
  }

  /**
   * Logs a user in. If he is in the lobby already, his earlier connection gets a message that says so, and is closed.
   */
  enter(user: User, line: ClientLine): Visitor {
    this.visitors.get(user.id)?.line.retire(lmb.LMB_MDM_USER, lmb.LMB_SUB_R_USER_LOGINOTHERWHERE)
    const visitor = new Visitor(user, line, this)
    this.visitors.set(user.id, visitor)
    this.around.clock.clearTimeout(this.absences.get(user.id) ?? 0)
    return visitor
  }

  leave(line: ClientLine, visitor: Visitor | null): void {
    this.lines.delete(line)
    visitor?.leave()
    if (!visitor || this.visitors.get(visitor.user.id) !== visitor) return
    const { id } = visitor.user
    this.visitors.delete(id)
    showToTeam(visitor)
    if (this.rooms.teams.of(id))
      this.absences.set(
        id,
        this.around.clock.setTimeout(() => leaveTeam(visitor), TEAM_WAITS),
      )
  }

  close(): void {
    for (const line of [...this.lines]) line.close()
  }
}

/**
 * Handles the requests on one connection to the lobby. Before the login, only requests for the server's time are
 * answered.
 */
class LobbyLineOwner implements LineOwner {
  private visitor: Visitor | null = null

  constructor(
    private readonly line: ClientLine,
    private readonly lobby: Lobby,
  ) {}

  receive({ main, sub, id, body }: Request): void {
    if (main === lmb.LMB_MDM_SYSTEM) {
      if (sub === lmb.LMB_SUB_SYS_SYNC) this.line.send(main, lmb.LMB_SUB_R_SYS_SYNC, [i64(this.lobby.now())], id)
    } else if (this.visitor) {
      const answer = (sub: number, ...values: unknown[]) => this.line.send(main, sub, values, id)
      handlerOf(main, sub)?.(this.visitor, body, answer)
    } else if (main === lmb.LMB_MDM_USER && sub === lmb.LMB_SUB_USER_LOGIN_OAUTH_TOKEN) {
      const user = this.lobby.check(body.u32(), body.text())
      if (user) {
        this.visitor = this.lobby.enter(user, this.line)
        this.visitor.welcome(id)
      } else this.line.send(main, lmb.LMB_SUB_R_USER_LOGIN, [i32(TOKEN_WRONG), '登录已失效，请重新登录'], id)
    }
  }

  closed(): void {
    this.lobby.leave(this.line, this.visitor)
  }
}
