import type { HandClock } from '../../src/platform/base/hand-clock'
import { mountPage } from '../../src/platform/dom/page'
import { useSoundOutput } from '../../src/platform/engine/audio'
import { stage } from '../../src/platform/engine/stage'
import { pageSound } from '../../src/platform/host/page-sound'
import type { Scenes } from '../../tests/scenes/scene'
import { openWorld, type World } from '../../tests/support/world'
import { addLink, element, showFaults } from './menu'
import { awaitPictures } from './pictures'
import type { Shot } from './shot'
import { wordlessButtons } from './wordless'

/** Milliseconds until a window has opened, and until the next frame is drawn. */
const REST = 800
const FRAME = 16

/** Called only after the app has been opened, because a file of scenes may import any part of the app. */
const scenesOf = async (file: string): Promise<Scenes> =>
  (await import(/* @vite-ignore */ `/tests/scenes/${file}.ts`)).default

/** Moves the world's clock on in real time whenever nothing else does. Gives a function that ends this. */
function keepGoing(clock: HandClock): () => void {
  let last = performance.now()
  const timer = setInterval(() => {
    const passed = Math.round(performance.now() - last)
    last += passed
    if (!clock.isTurning) void clock.run(Math.min(passed, 100))
  }, FRAME)
  return () => clearInterval(timer)
}

async function play(world: World, file: string, name: string): Promise<void> {
  const scene = (await scenesOf(file))[name]
  if (!scene) throw new Error(`no scene "${name}" in tests/scenes/${file}.ts`)
  if (!scene.isBeforeLogin) await world.login()
  // A scene may wait for something that takes time without turning the clock itself.
  const stop = keepGoing(world.clock)
  try {
    const when = await scene(world)
    await world.run(when === 'now' ? FRAME : REST)
  } finally {
    stop()
  }
}

/**
 * Plays a scene and gives its errors. The stage is invisible meanwhile, because drawing every frame on the way would
 * take longer than all the rest.
 */
async function show(world: World, file: string, name: string): Promise<string[]> {
  const { style } = element('#stage')
  style.visibility = 'hidden'
  try {
    await play(world, file, name)
    return world.errors
  } catch (error) {
    return [error instanceof Error ? `${error.stack}` : String(error), world.describe()]
  } finally {
    style.visibility = ''
  }
}

mountPage(stage.root, element('#stage'))
const world = await openWorld()

export const list = async (file: string): Promise<string[]> => Object.keys(await scenesOf(file))

export async function prepare(file: string, name: string): Promise<Shot> {
  return { faults: [...(await show(world, file, name)), ...(await awaitPictures()), ...wordlessButtons()] }
}

/** Shows a scene, by default the first of its file. The viewer can go on playing from there. */
export async function use(file: string, wanted?: string): Promise<void> {
  const names = await list(file)
  const shown = wanted ?? names[0] ?? ''
  for (const name of names) addLink(element('#pages'), name, { scene: `${file}/${name}` }, name === shown)
  showFaults(await show(world, file, shown))
  useSoundOutput(pageSound())
  keepGoing(world.clock)
  Object.assign(window, { world })
}
