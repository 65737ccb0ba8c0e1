import { pathToFileURL } from 'node:url'
import { openPage } from '../tests/browser/page'
import type { Measurement } from './net'

const FRAMES = 120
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

/** What the table costs the page's main thread, in milliseconds. */
async function costs(query: string): Promise<Costs> {
  const measure = async (slowness: number) => {
    const { page, close } = await openPage({ module: 'bench/card-table-page.ts', query })
    try {
      const tools = await page.context().newCDPSession(page)
      await tools.send('Performance.enable')
      await page.waitForFunction('window.buildTable')
      await page.waitForTimeout(500)
      await tools.send('Emulation.setCPUThrottlingRate', { rate: slowness })
      const busy = async (work: string) => {
        const read = async () => {
          const { metrics } = await tools.send('Performance.getMetrics')
          return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
        }
        const before = await read()
        const result = await page.evaluate<number>(work)
        return { ms: (await read()) - before, result }
      }
      const build = await busy('buildTable()')
      await busy('fly(30)')
      const flight = await busy(`fly(${FRAMES})`)
      return { build: build.ms, frame: flight.ms / FRAMES, pace: flight.result }
    } finally {
      await close()
    }
  }
  const fast = await measure(1)
  const slow = await measure(SLOW)
  return { build: fast.build, frame: fast.frame, slowBuild: slow.build, slowFrame: slow.frame, slowPace: slow.pace }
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
