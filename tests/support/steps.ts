import type { Fate, Passage } from '../../src/platform/host/memory-network'
import { openWorld, type World } from './world'

/** A world whose player has logged in and has then been in the hall for `ms` milliseconds. */
export async function inHall(ms = 0): Promise<World> {
  const world = await openWorld()
  await world.login()
  if (ms > 0) await world.run(ms)
  return world
}

/** Presses parts one after the other. After each a second passes, in which a window can open. */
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

/** Gives this fate to the next passage on the network that fits, and lets all others arrive. */
export function troubleOnce(world: World, fits: (passage: Passage) => boolean, fate: Fate): void {
  world.trouble = (passage) => {
    if (!fits(passage)) return undefined
    world.trouble = null
    return fate
  }
}

/** Changes the data in the answers to all web calls whose address fits `path`, as if another operator had sent them. */
export function answerOtherwise<Data>(world: World, path: RegExp, change: (data: Data) => unknown): void {
  world.trouble = ({ kind, url, data }) => {
    if (kind !== 'reply' || !path.test(url)) return undefined
    const reply = JSON.parse(new TextDecoder().decode(data))
    return new TextEncoder().encode(JSON.stringify({ ...reply, data: change(reply.data) }))
  }
}

/**
 * Begins to listen to what the app sends to the analytics. Returns a function that gives the fields of the last event
 * of a name.
 */
export async function heardEvents(): Promise<(name: string) => unknown> {
  const service = (await import('../../src/sdk/core/service')).TOVI.Service.instance()
  const send = service.dataEvent.bind(service)
  const last = new Map<string, unknown>()
  service.dataEvent = (name, fields) => {
    last.set(name, fields)
    send(name, fields)
  }
  return (name) => last.get(name)
}
