import { useClock } from '../../platform/base/clock'
import { HandClock } from '../../platform/base/hand-clock'
import { ByteArchive, u16, u32 } from '../core/byte-archive'
import { ClientPacket } from '../core/client-packet'
import { ServerConfig } from '../core/client-session'
import { TestPeer } from '../core/test-peer'
import { type Fields, type FieldValues, writeTyped } from '../core/update-mask'
import { mfc } from '../core/wire'
import { GameDefine } from '../defs/game-define'
import { gs_opcodes as op } from '../defs/gs-opcodes'
import { SIG_NAME } from '../defs/sig-tag'
import { GameUser } from './model/game-user'
import { gameUserFields } from './model/game-user-fields'
import { RoomSession } from './room-session'

export const FREE = 65535
const names = new Map<number, string>(Object.entries(SIG_NAME).map(([name, id]) => [id, name.slice(3)]))

/** Writes a user as "#" and his id, so that tests can compare him with a text. */
const short = (value: unknown) => (value instanceof GameUser ? `#${value.getId()}` : value)

/** Collects the signals that `emitter` fires from now on, each as [its name without "sig", ...its arguments]. */
export function listen(emitter: { bind(name: string, listener: (...args: never[]) => void): unknown }): unknown[][] {
  const heard: unknown[][] = []
  emitter.bind('all', (id: string, args: unknown[]) => heard.push([names.get(Number(id)), ...args.map(short)]))
  return heard
}

export function typed<T>(fields: Fields<T>, values: FieldValues): Uint8Array {
  const packet = new ClientPacket()
  writeTyped(new ByteArchive(packet), fields, values)
  return packet.str()
}

/** A record of GR_SUB_R_USER_COME_EX: a user with his seat, status and fields. */
export const comes = (id: number, table: number, chair: number, status: number, values: FieldValues = {}) => [
  u32(id),
  u16(table),
  u16(chair),
  u32(status),
  typed(gameUserFields, values),
]

/** A room of three tables with four chairs each, and a session that is connected to it in memory. */
export class TestRoom {
  readonly clock = new HandClock()
  readonly peer: TestPeer
  readonly session = new RoomSession(9)
  readonly heard = listen(this.session)

  constructor() {
    useClock(this.clock)
    this.peer = new TestPeer()
    this.session.addServerConfig(new ServerConfig('room', 'ws://room', 80))
    this.connect()
  }

  get room() {
    return this.session.getGameRoom()
  }

  connect(): void {
    this.session.connect(0)
    this.clock.advance(1)
    this.session.update(0)
  }

  /** Sends a packet from the room and lets the client handle it. */
  tell(main: number, sub: number, ...body: unknown[]): void {
    this.peer.send(main, sub, body)
    this.session.update(0)
  }

  user(sub: number, ...body: unknown[]): void {
    this.tell(op.GR_MDM_USER, sub, ...body)
  }

  info(sub: number, ...body: unknown[]): void {
    this.tell(op.GR_MDM_INFO, sub, ...body)
  }

  option(scoreType: number = GameDefine.ST_NORMAL, roomOption = 0, ...more: unknown[]): void {
    this.info(op.GR_SUB_R_INFO_OPTION, 218, scoreType, u16(3), u16(4), mfc('欢迎'), roomOption, ...more)
  }

  status(id: number, table: number, chair: number, status: number): void {
    this.user(op.GR_SUB_R_USER_STATUS, id, u16(table), u16(chair), status)
  }

  /** Logs user 1 in. The room seats him at table 2 on chair 1, and user 5 at the same table on chair 3. */
  login(): GameUser {
    this.user(op.GR_SUB_R_USER_LOGIN, 0, 1, mfc('me'), u16(0), true)
    this.info(op.GR_SUB_R_INFO_UPDATE_FIELD_TYPE, u16(76), new Uint8Array(76).fill(2), u16(0))
    this.option()
    this.user(op.GR_SUB_R_USER_COME_EX, u16(2), ...comes(1, 2, 1, 1), ...comes(5, 2, 3, 2, { 3: '小五' }))
    this.info(op.GR_SUB_R_INFO_INITFINISH)
    return this.session.getMyself()!
  }

  /** What the client has sent since the last call: [main, sub, request id, body in hex]. */
  sent(): unknown[][] {
    return this.peer
      .take()
      .map((p) => [p.getMainOpcode(), p.getSubOpcode(), p.getRequestId(), Buffer.from(p.str()).toString('hex')])
  }
}
