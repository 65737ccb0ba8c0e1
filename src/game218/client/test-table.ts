import '../../framework'
import { mySelf } from '../../framework/managers/my-self'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import type { RoomSession } from '../../framework/session/room-session'
import { AppEmbedModule, type EmbedAdapter } from '../../framework/ui/app-embed-module'
import { u8, u16 } from '../../net/core/byte-archive'
import { mvc } from '../../net/core/mvc'
import { packetOf } from '../../net/core/wire'
import { gs_opcodes } from '../../net/defs/gs-opcodes'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { comes, TestRoom } from '../../net/room/test-room'
import { GameClient } from './game-client'
import { GameClientEvent, GameRoomEvent } from './game-client-interface'

export const NONE = 65535

export const bytes = (...values: number[]) => Uint8Array.from(values)
export const chairs = (...values: number[]) => values.map(u16)
export const cardList = (...cards: number[]) => [u16(cards.length), bytes(...cards)]

/** The beginning of a hand as the server sends it: the levels are 2 and 5, and the banker sits on chair 1. */
export const handStart = ({ bright = [NONE, NONE], seats = [0, 1, 2, 3], eightWilds = false, bombs = 0 } = {}) => [
  ...[100, u8(2), u8(5), u16(1), u8(5), u8(0)],
  ...[u16(bright[0]!), u16(0), u16(bright[1]!), u16(0)],
  ...chairs(...seats),
  ...chairs(...[0, 1, 2, 3].map((chair) => seats.indexOf(chair))),
  ...[1, 1, 5000, 6000, 7000, 8000, eightWilds, u8(bombs), 'key'],
]

/**
 * The game's client at a full table. The player is user 1 and sits on chair 1. User 6 sits on his right, his partner
 * (user 5) opposite, and user 4 on his left.
 */
export class TestTable extends TestRoom {
  readonly client: GameClient
  /** The events since the last call of `heardEvents`, each with its payload. */
  readonly events: unknown[][] = []
  /** The calls that the client has made to the rest of the app. */
  readonly asked: unknown[][] = []

  constructor() {
    super()
    const note =
      (name: string) =>
      (...args: unknown[]) =>
        void this.asked.push([name, ...args])
    const calls = ['showToast', 'setInfinitePlayReplenishCount', 'setGreatRebateData']
    const adapter = Object.fromEntries(calls.map((name) => [name, note(name)]))
    AppEmbedModule.instance.registAdapter(adapter as unknown as EmbedAdapter)
    plazaCtrl.queryScore = note('queryScore')
    theMyself.setId(1)
    mySelf.name = '我自己的名字'

    this.login()
    this.user(
      gs_opcodes.GR_SUB_R_USER_COME_EX,
      u16(2),
      ...comes(4, 2, 0, 2, { 3: '小四' }),
      ...comes(6, 2, 2, 2, { 3: '小六小六小六小' }),
    )
    this.client = new GameClient({ session: this.session } as RoomSession)
    this.client.getTable()
    this.frame(gs_opcodes.GR_SUB_R_FRAME_INITFINISH)
    for (const name of [...Object.values(GameClientEvent), ...Object.values(GameRoomEvent)])
      mvc.on(name, (payload: unknown) => this.events.push(payload === undefined ? [name] : [name, payload]), this)
    this.peer.take()
  }

  /** Sends a message of the game server to the client. */
  game(sub: number, ...body: unknown[]): void {
    this.tell(gs_opcodes.GR_MDM_GAME, sub, ...body)
  }

  frame(sub: number, ...body: unknown[]): void {
    this.tell(gs_opcodes.GR_MDM_FRAME, sub, ...body)
  }

  /** Gives the client a message directly, not through the room's connection. */
  put(sub: number, payload: Uint8Array): void {
    this.client.handleGameOpcode(packetOf(0, gs_opcodes.GR_MDM_GAME, sub, [payload]))
  }

  chair(chair: number) {
    return this.client.playerList[chair]!.chairData
  }

  heardEvents(): unknown[][] {
    return this.events.splice(0)
  }
}
