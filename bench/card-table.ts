import { pathToFileURL } from 'node:url'
import { openPage } from '../tests/browser/page'
import type { Measurement } from './net'

const FRAMES = 60
const TRIES = 4
/** How much slower a cheap phone's processor is. */
const SLOW = 4

interface Costs {
  build: number
  frame: number
  slowBuild: number
  slowFrame: number
  /** From one frame to the next, on the slow processor. */
  slowPace: number
}

/** What the table costs the page's main thread, in milliseconds; the best of several tries, since a machine has other work. */
async function costs(query: string): Promise<Costs> {
  const { page, close } = await openPage({ module: 'bench/card-table-page.ts', query })
  const tools = await page.context().newCDPSession(page)
  await tools.send('Performance.enable', { timeDomain: 'threadTicks' })
  const busy = async (work: string) => {
    const read = async () => {
      const { metrics } = await tools.send('Performance.getMetrics')
      return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
    }
    const before = await read()
    const result = await page.evaluate<number>(work)
    return { ms: (await read()) - before, result }
  }
  const measure = async (slowness: number) => {
    const best = { build: Number.POSITIVE_INFINITY, frame: Number.POSITIVE_INFINITY, pace: Number.POSITIVE_INFINITY }
    for (let i = 0; i < TRIES; i++) {
      await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
      await page.reload()
      await page.waitForFunction('window.buildTable')
      await page.waitForTimeout(300)
      await tools.send('Emulation.setCPUThrottlingRate', { rate: slowness })
      const build = await busy('buildTable()')
      await busy('fly(30)')
      const flight = await busy(`fly(${FRAMES})`)
      best.build = Math.min(best.build, build.ms)
      best.frame = Math.min(best.frame, flight.ms / FRAMES)
      best.pace = Math.min(best.pace, flight.result)
    }
    return best
  }
  try {
    const fast = await measure(1)
    const slow = await measure(SLOW)
    return { build: fast.build, frame: fast.frame, slowBuild: slow.build, slowFrame: slow.frame, slowPace: slow.pace }
  } finally {
    await close()
  }
}

/** A card table with 27 cards in flight, drawn from nodes, beside the same elements moved by hand. */
export async function cardTableBench(): Promise<Measurement[]> {
  const nodes = await costs('')
  const plain = await costs('?plain')
  const row = (name: string, cost: keyof Costs): Measurement => ({
    name: `card table: ${name}`,
    ms: nodes[cost],
    yardstick: 'plain elements',
    yardstickMs: plain[cost],
  })
  return [
    row('first build', 'build'),
    row('main thread in a frame', 'frame'),
    row(`first build, processor ${SLOW} times slower`, 'slowBuild'),
    row(`main thread in a frame, processor ${SLOW} times slower`, 'slowFrame'),
    row(`from frame to frame, processor ${SLOW} times slower`, 'slowPace'),
  ]
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  for (const { name, ms, yardstick, yardstickMs } of await cardTableBench())
    console.log(`${ms.toFixed(2)} ms  ${name}  (${yardstick}: ${yardstickMs.toFixed(2)} ms)`)
}
