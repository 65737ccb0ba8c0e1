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

/** The operator answers at that path with other data than our back end has. */
export function answerOtherwise<Data>(world: World, path: RegExp, change: (data: Data) => unknown): void {
  world.trouble = ({ kind, url, data }) => {
    if (kind !== 'reply' || !path.test(url)) return undefined
    const reply = JSON.parse(new TextDecoder().decode(data))
    return new TextEncoder().encode(JSON.stringify({ ...reply, data: change(reply.data) }))
  }
}

/** From now on. Gives the fields of the last event of a name that the analytics were sent. */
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
