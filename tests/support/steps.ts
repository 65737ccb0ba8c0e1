import type { Fate, Passage } from '../../src/platform/host/memory-network'
import { openWorld, type World } from './world'

/** A world whose player has logged in, and has looked around for so many milliseconds. */
export async function inHall(ms = 0): Promise<World> {
  const world = await openWorld()
  await world.login()
  if (ms > 0) await world.run(ms)
  return world
}

/** Windows take a moment to open. */
export async function tap({ screen, run }: World, ...names: string[]): Promise<void> {
  for (const name of names) {
    await screen.press(name)
    await run(1000)
  }
}

export async function tapAtTable({ table, run }: World, ...parts: string[]): Promise<void> {
  for (const part of parts) {
    table.press(part)
    await run(400)
  }
}

/** What becomes of the next thing on the network that fits. */
export function once(world: World, fits: (passage: Passage) => boolean, fate: Fate): void {
  world.trouble = (passage) => {
    if (!fits(passage)) return undefined
    world.trouble = null
    return fate
  }
}
