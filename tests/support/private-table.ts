import type { ClientLine } from '../../server/line'
import { handle } from '../../server/room/requests'
import { RoomTable } from '../../server/room/table'
import { ByteArchive } from '../../src/net/core/byte-archive'
import { packetOf } from '../../src/net/core/wire'
import { gs_opcodes as op } from '../../src/net/defs/gs-opcodes'
import type { World } from './world'

/** Opens a private room for a set of `hands` hands, and waits until the player sits at its table. */
export async function openPrivateRoom(world: World, hands = 8, options = '', rules = ''): Promise<void> {
  world.app.plazaCtrl.createBox(218, hands, rules, undefined, undefined, true, options)
  await world.clock.until(() => !!world.table.find('btn_start'))
}

/** The player's table on the server, where a test can act for the other players. */
export function roomTable(world: World): RoomTable {
  const host = world.tableOf(world.user.id)?.host
  if (!(host instanceof RoomTable)) throw new Error('He sits at no table')
  return host
}

/** Another player joins the player's private table. He has no app, so what the server sends him is dropped. */
export function friendJoins(world: World, nickname: string) {
  const { room, box } = roomTable(world)
  const { user } = world.server.backend.accounts.create()
  user.change({ nickname })
  const guest = room.enter(user, { send() {} } as unknown as ClientLine, 0)
  const say = (main: number, sub: number, ...body: unknown[]) =>
    handle(guest, { main, sub, id: 0, body: new ByteArchive(packetOf(0, main, sub, body)) })
  say(op.GR_MDM_USER, op.GR_SUB_USER_JOIN_BOX, box!.number)
  return {
    frame: (sub: number, ...body: unknown[]) => say(op.GR_MDM_FRAME, sub, ...body),
    loseLine: () => room.depart(guest, true),
  }
}

export const chairAt = (world: World, view: number): number => world.table.client!.getChairFromView(view)
