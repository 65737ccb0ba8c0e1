/*
 * Seats the player with a set purse, then plays turn by turn until a test's condition holds.
 */
import type { World } from './world'

export const ROOM = { plain: 2180011, doubling: 2180012, eightWilds: 2180061 }

export async function sitDown(world: World, roomId = ROOM.plain, beans = 15000): Promise<void> {
  world.user.change({ beans })
  await world.enterRoom(roomId)
}

/** Plays on until `isThere` gives something true. */
export async function playUntil(world: World, isThere: () => unknown): Promise<void> {
  // The condition is checked before each move, so it must be synchronous: a promise is truthy and
  // would end the loop at once.
  for (let step = 0; !isThere(); step++) {
    if (step > 3000) throw new Error(`it never comes to ${isThere}: ${world.describe()}`)
    world.table.act()
    await world.settle()
  }
}
