import { ClientSession, ServerConfig } from '../../src/net/core/client-session'
import { packetOf } from '../../src/net/core/wire'
import { gs_opcodes as op } from '../../src/net/defs/gs-opcodes'
import { SIG_NAME } from '../../src/net/defs/sig-tag'
import { RoomSession } from '../../src/net/room/room-session'
import { useClock } from '../../src/platform/base/clock'
import { useErrorSink } from '../../src/platform/base/errors'
import { HandClock } from '../../src/platform/base/hand-clock'
import { seeded } from '../../src/platform/base/random'
import { MemoryNetwork } from '../../src/platform/host/memory-network'
import { useSockets } from '../../src/platform/io/socket'
import { ALLOWANCE } from '../line'
import { Lobby } from '../lobby'
import type { LobbyContent, RoomSeed } from '../lobby/game-tree'
import { Rooms } from '../rooms'
import { MemoryAccounts, User } from '../users'
import type { GameTable, HandResult, TableHost } from './game-table'

const LOBBY = 'ws://lobby:6004'
const ROOM = 'ws://room:7001'

const room = (id: number, more: Partial<RoomSeed> = {}): RoomSeed => ({
  id,
  name: `${id}号房`,
  port: 7001,
  gameId: 218,
  scoreType: 3,
  sort: id,
  capacity: 400,
  population: 20,
  baseScore: 100,
  minBeans: 1000,
  maxBeans: 2100000000,
  options: 0,
  roomMode: 11,
  ...more,
})

export const PLAIN = 31
export const MATCHING = 32
export const PRIVATE = 33

export const content: LobbyContent = {
  games: [{ id: 218, name: '翻簇', key: 'tamblo', sort: 1 }],
  rooms: [room(PLAIN), room(MATCHING, { options: 0x5000, fee: 50 }), room(PRIVATE, { hasBoxes: true })],
  nodes: [
    { id: 1, parent: 0, type: 2, name: '翻簇', data: 218, sort: 1, properties: '' },
    { id: 2, parent: 1, type: 3, name: '经典', data: 0, sort: 1, properties: 'PlayMethod=1' },
    { id: 3, parent: 2, type: 4, name: '新手场', data: PLAIN, sort: 1, properties: 'PlayMethod=1&RoomType=1' },
  ],
  itemEffects: { 900: (user) => user.add('beans', 500) },
}

/** A game without cards. A hand begins when four players are ready, and ends when the test calls `end`. */
export class NoCards implements GameTable {
  isPlaying = false
  round = 0
  readonly totals = [0, 0, 0, 0]
  readonly heard: unknown[] = []

  constructor(readonly host: TableHost) {}

  sit(): void {}

  leave(): void {}

  ready(): void {
    if ([0, 1, 2, 3].some((chair) => !this.host.seat(chair)?.isReady)) return
    this.isPlaying = true
    this.round++
    this.host.beginHand()
  }

  absent(chair: number): void {
    this.heard.push(`${chair} absent`)
  }

  back(chair: number): void {
    this.heard.push(`${chair} back`)
  }

  restore(chair: number): void {
    this.host.sendFrame(chair, op.GR_SUB_R_FRAME_INITFINISH)
  }

  heldCoins = (): number => 0

  owesResult = (): boolean => false

  heardResult(): void {}

  receive(chair: number, sub: number): void {
    this.heard.push(`${chair} sends ${sub}`)
    this.host.sendAll(sub + 200)
  }

  dissolve(): void {
    this.heard.push('dissolved')
  }

  close(): void {
    this.heard.push('closed')
  }

  /** Ends the hand: chair 0 and his partner win this many coins each. */
  end(beans: number): void {
    this.isPlaying = false
    const result = (chair: number): HandResult =>
      chair % 2 === 0 ? { beans, outcome: 'win' } : { beans: -beans, outcome: 'lost' }
    this.host.endHand([0, 1, 2, 3].map(result))
  }
}

const names = new Map<number, string>(Object.entries(SIG_NAME).map(([name, id]) => [id, name.slice(3)]))

/** Lobby and rooms on a network in memory, with sessions of the app as their clients. */
export class TestServers {
  readonly clock = new HandClock()
  readonly network = new MemoryNetwork()
  readonly accounts = new MemoryAccounts()
  readonly tables: NoCards[] = []
  readonly log: string[] = []
  readonly lobby: Lobby
  readonly rooms: Rooms
  private readonly sessions: ClientSession[] = []

  constructor() {
    useClock(this.clock)
    useSockets(this.network.open)
    useErrorSink((error) => this.log.push(String(error)))
    const around = { clock: this.clock, random: seeded(5), log: (text: string) => this.log.push(text) }
    const makeTable = (host: TableHost) => {
      const table = new NoCards(host)
      this.tables.push(table)
      return table
    }
    const pace = { view: 0, match: 100, robot: 100, friends: 500 }
    this.rooms = new Rooms(around, this.accounts, { rooms: content.rooms, makeTable, pace })
    this.lobby = new Lobby(around, this.accounts, this.rooms, content)
    this.network.listen(LOBBY, (socket) => this.lobby.accept(socket))
    this.network.listen(ROOM, (socket) => this.rooms.accept(socket))
  }

  user(id: number, beans = 5000): User {
    const user = new User(id, { account: `a${id}`, nickname: `玩家${id}`, beans, wealth: 300 })
    return this.accounts.add(user, `token${id}`)
  }

  /** Lets time pass, and updates all sessions. */
  run(ms = 300): void {
    for (let left = ms; left > 0; left -= 10) {
      this.clock.advance(10)
      for (const session of this.sessions) session.update(0)
    }
  }

  /** Sends messages with random bodies and all sub opcodes of a main opcode, except those in `except`. */
  scribble(session: ClientSession, main: number, except: readonly number[] = []): void {
    const random = seeded(main)
    for (let i = 0; i < 400; i++) {
      const sub = i % 80
      if (except.includes(sub)) continue
      const body = Uint8Array.from({ length: Math.floor(random() * 40) }, () => Math.floor(random() ** 3 * 256))
      session.sendPacket(packetOf(0, main, sub, [body]))
      this.run(1000 / ALLOWANCE.aSecond)
    }
    this.run(2000)
  }

  /** Connects a session, and returns the list to which all its signals will be added, as [name, ...values]. */
  connect(session: ClientSession, name: 'lobby' | 'room'): unknown[][] {
    const heard: unknown[][] = []
    session.bind('all', (id: string, args: unknown[]) => heard.push([names.get(Number(id)), ...args]))
    session.addServerConfig(new ServerConfig(name, `ws://${name}`, name === 'lobby' ? 6004 : 7001))
    this.sessions.push(session)
    session.connect(0)
    this.run(50)
    return heard
  }

  /** Connects a client that enters the room. The player has no chair yet. */
  enter(userId: number, roomId: number, token = `token${userId}`): Player {
    const session = new RoomSession(roomId)
    const heard = this.connect(session, 'room')
    session.sendOAuthTokenLogin(userId, token, '', '', roomId)
    this.run()
    return new Player(session, heard)
  }
}

export class Player {
  constructor(
    readonly session: RoomSession,
    readonly heard: unknown[][],
  ) {}

  /** The values of every signal of that name so far. */
  told(signal: string): unknown[][] {
    return this.heard.filter(([name]) => name === signal).map(([, ...values]) => values)
  }

  /** Closes the connection without a logout, as when the network fails. */
  loseLine(): void {
    ClientSession.prototype.close.call(this.session)
  }

  frame(sub: number, ...body: unknown[]): void {
    this.session.sendPacket(packetOf(0, op.GR_MDM_FRAME, sub, body))
  }

  play(sub: number): void {
    this.session.sendPacket(packetOf(0, op.GR_MDM_GAME, sub))
  }

  /** The players and robots at this player's table, as his client sees them: [user id, chair, status]. */
  get company(): number[][] {
    const users = this.session.getMyself()?.getTable()?.findAllUser() ?? []
    return users.map((user) => [user.getId(), user.getChairId(), user.getStatus()])
  }
}
