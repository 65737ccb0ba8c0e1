import { i32, i64 } from '../src/net/core/byte-archive'
import { gs_opcodes as op } from '../src/net/defs/gs-opcodes'
import { gs_opdata } from '../src/net/defs/gs-opdata'
import type { Socket } from '../src/platform/io/socket'
import { ClientLine, type LineOwner, type Request, type Surroundings, unixTime } from './line'
import type { RoomSeed } from './lobby/game-tree'
import { Teams } from './lobby/teams'
import { type Box, Boxes } from './room/boxes'
import type { MakeGameTable } from './room/game-table'
import type { Guest } from './room/guest'
import { handle } from './room/requests'
import { Robots } from './room/robots'
import { Room } from './room/room'
import { defaultPace, type Pace, type RoomWorld } from './room/world'
import type { Accounts, User } from './users'

export interface RoomOptions {
  rooms: readonly RoomSeed[]
  makeTable: MakeGameTable
  pace?: Partial<Pace>
  onBoxLog?: RoomWorld['onBoxLog']
}

/** The table at which a user sits, as the lobby needs to know it. */
export interface Place {
  roomId: number
  gameId: number
  isPlaying: boolean
  /** The user has said that he is ready, so the next hand may begin at any moment. */
  isReady: boolean
  /** The number of the private table; 0 at any other table. */
  box: number
}

/** All rooms of the back end. They share one port, and a client names the room when it logs in. */
export class Rooms {
  readonly teams: Teams
  private readonly world: RoomWorld
  private readonly rooms: ReadonlyMap<number, Room>
  private readonly lines = new Set<ClientLine>()

  constructor(
    private readonly around: Surroundings,
    private readonly accounts: Accounts,
    options: RoomOptions,
  ) {
    const { random } = around
    const pace = { ...defaultPace, ...options.pace }
    const { makeTable, onBoxLog } = options
    this.teams = new Teams(random)
    this.world = {
      around,
      makeTable,
      onBoxLog,
      pace,
      teams: this.teams,
      robots: new Robots(random),
      boxes: new Boxes(random),
    }
    this.rooms = new Map(options.rooms.map((seed) => [seed.id, new Room(seed, this.world)]))
  }

  accept(socket: Socket): void {
    const line = new ClientLine(socket, this.around, 'room')
    const login: Login = (...values) => this.login(line, ...values)
    line.owner = new RoomLineOwner(line, this.around, login, () => this.lines.delete(line))
    this.lines.add(line)
  }

  /** The table at which a user sits; null when he sits at none. */
  placeOf(userId: number): Place | null {
    const guest = this.guestOf(userId)
    if (!guest?.table) return null
    const { id: roomId, gameId } = guest.room.seed
    const { game, box } = guest.table
    // After a hand at a table that isn't private, a player without a connection keeps his chair only so that he can
    // still see the result. This chair doesn't count here, or he couldn't go to another table.
    if (!guest.line && !game.isPlaying && !box) return null
    return { roomId, gameId, isPlaying: game.isPlaying, isReady: guest.isReady, box: box?.number ?? 0 }
  }

  /** Whether the user is connected to a room. */
  isConnected(userId: number): boolean {
    return !!this.guestOf(userId)?.line
  }

  /**
   * The coins that the user must still have after a purchase. Without this minimum, a user who is ready or playing
   * could lose more coins than he has, because the room checks his coins only when he gets ready. `isAtTable`: the user
   * buys an item to throw at another player at his table.
   */
  heldCoins(userId: number, isAtTable: boolean): number {
    const guest = this.guestOf(userId)
    if (!guest?.table || guest.table.box) return 0
    const { game, rules } = guest.table
    if (!game.isPlaying) return guest.isReady ? rules.minBeans : 0
    return Math.max(rules.minBeans, game.heldCoins(guest.chair, isAtTable))
  }

  /**
   * Frees a chair that is kept only to show the user his last result, so that the user isn't put back on this chair
   * when he enters the room.
   */
  forgetMissedResult(userId: number): void {
    const guest = this.guestOf(userId)
    if (guest?.table && !this.placeOf(userId)) guest.room.depart(guest, false)
  }

  playersIn(roomId: number): number {
    return this.rooms.get(roomId)?.playerCount ?? 0
  }

  /** Reserves a private table for its owner; null when no room of the game has private tables. */
  openBox(user: User, gameId: number): Box | null {
    const room = [...this.rooms.values()].find(({ seed }) => seed.hasBoxes && seed.gameId === gameId)
    return room ? this.world.boxes.open(user.id, room) : null
  }

  findBox(number: number): Box | null {
    return this.world.boxes.find(number)
  }

  close(): void {
    for (const line of this.lines) {
      line.owner = null
      line.close()
    }
    for (const room of this.rooms.values()) room.close()
  }

  private guestOf(userId: number): Guest | undefined {
    for (const room of this.rooms.values()) {
      const guest = room.guests.get(userId)
      if (guest) return guest
    }
  }

  /** Logs a player in to a room. Returns the player as a `Guest`, or the refusal that his client is sent. */
  private login(line: ClientLine, userId: number, token: string, roomId: number, requestId: number): Guest | Refusal {
    const user = this.accounts.check(userId, token)
    if (!user) return [gs_opdata.LOGIN_ERR_FAILED, '登录已失效，请重新登录']
    const room = this.rooms.get(roomId)
    if (!room) return [gs_opdata.LOGIN_ERR_FAILED, '房间不存在']
    const known = this.guestOf(userId)
    if (known && known.room !== room && known.table?.game.isPlaying)
      return [gs_opdata.LOGIN_ERR_LOCKED_IN_GAME, '您在其他房间的牌局尚未结束']
    if (known) {
      // Forgets the earlier connection before closing it. Otherwise `closed` would take the player from his chair.
      const earlier = known.line
      known.line = null
      earlier?.retire(op.GR_MDM_USER, op.GR_SUB_R_USER_LOGINOTHERWHERE)
    }
    if (known && known.room !== room) known.room.depart(known, false)
    return room.enter(user, line, requestId)
  }
}

type Refusal = [result: number, text: string]
type Login = (userId: number, token: string, roomId: number, requestId: number) => Guest | Refusal

/**
 * Handles the requests on one connection to a room. Before the login, only requests for the server's time are answered.
 */
class RoomLineOwner implements LineOwner {
  private guest: Guest | null = null

  constructor(
    private readonly line: ClientLine,
    private readonly around: Surroundings,
    private readonly login: Login,
    private readonly gone: () => void,
  ) {}

  receive(request: Request): void {
    const { main, sub, id, body } = request
    if (main === op.GR_MDM_SYSTEM) {
      if (sub === op.GR_SUB_SYS_SYNC) this.line.send(main, op.GR_SUB_R_SYS_SYNC, [i64(unixTime(this.around.clock))], id)
    } else if (this.guest) {
      // Ignores the requests that a client still sends after its player has logged out.
      if (this.guest.line === this.line) handle(this.guest, request)
    } else if (main === op.GR_MDM_USER && sub === op.GR_SUB_USER_LOGIN_OAUTH_TOKEN) {
      const [userId, token] = [body.u32(), body.text()]
      body.text()
      body.text()
      const result = this.login(userId, token, body.u32(), id)
      if (Array.isArray(result)) this.line.send(main, op.GR_SUB_R_USER_LOGIN, [i32(result[0]), result[1]], id)
      else this.guest = result
    }
  }

  closed(): void {
    this.gone()
    if (this.guest?.line === this.line) this.guest.room.depart(this.guest, true)
  }
}
