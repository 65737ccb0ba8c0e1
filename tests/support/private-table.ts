import { RoomTable } from '../../server/room/table'
import type { World } from './world'

/** Opens a private room of so many hands, and waits at its table. */
export async function openPrivateRoom(world: World, hands = 8, options = ''): Promise<void> {
  world.app.late.plazaCtrl.createBox(218, hands, '', undefined, undefined, true, options)
  await world.clock.until(() => !!world.table.find('btn_start'))
}

/** The player's table as the room has it, for what the others do there. */
export function roomTable(world: World): RoomTable {
  const host = world.tableOf(world.user.id)?.host
  if (!(host instanceof RoomTable)) throw new Error('He sits at no table')
  return host
}

export const chairAt = (world: World, view: number): number => world.table.client!.getChairFromView(view)
