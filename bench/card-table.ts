import { pathToFileURL } from 'node:url'
import { openPage } from '../tests/browser/page'
import { FRAMES, type Moment } from './card-table-moments'
import type { Measurement } from './net'

const TRIES = 2
/** How much slower a cheap phone's processor is. */
const SLOW = 4

const MOMENTS = Object.keys(FRAMES) as Moment[]
const mean = (times: number[]) => times.reduce((a, b) => a + b) / times.length

/** In milliseconds by name; each the best of several tries, since a machine has other work. */
async function figures(query: string): Promise<Map<string, number>> {
  const { page, close } = await openPage({ module: 'bench/card-table-page.ts', query })
  const tools = await page.context().newCDPSession(page)
  await tools.send('Performance.enable', { timeDomain: 'threadTicks' })
  const worked = async () => {
    const { metrics } = await tools.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
  }
  const ways: Record<string, (moment: Moment) => Promise<number[]>> = {
    async 'main thread in a frame'(moment) {
      const times: number[] = []
      for (let frame = 0; frame < FRAMES[moment]; frame++) {
        const before = await worked()
        await page.evaluate(`step('${moment}', ${frame})`)
        times.push((await worked()) - before)
      }
      return times
    },
    'from frame to frame': (moment) => page.evaluate(`run('${moment}', ${FRAMES[moment]})`),
  }
  const best = new Map<string, number>()
  const note = (name: string, ms: number) => best.set(name, Math.min(ms, best.get(name) ?? ms))
  try {
    for (let i = 0; i < TRIES; i++)
      for (const [way, measure] of Object.entries(ways)) {
        await page.reload()
        await page.waitForFunction('window.step')
        for (const moment of MOMENTS) {
          await page.waitForTimeout(300)
          await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOW })
          const times = await measure(moment)
          await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
          if (process.env.FRAMES) console.log(query, moment, way, times.map(Math.round).join(' '))
          note(`${moment}, ${way}, mean`, mean(times))
          note(`${moment}, ${way}, slowest`, Math.max(...times))
          await page.evaluate('rest()')
        }
      }
    return best
  } finally {
    await close()
  }
}

/** A deal, a slide and two bombs at the real table, beside bare elements. `FRAMES=1` prints every frame. */
export async function cardTableBench(): Promise<Measurement[]> {
  const real = await figures('')
  const bare = await figures('?bare')
  return [...real].map(([name, ms]) => ({
    name: `card table ${SLOW} times slower: ${name}`,
    ms,
    yardstick: 'bare elements',
    yardstickMs: bare.get(name)!,
  }))
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  for (const { name, ms, yardstick, yardstickMs } of await cardTableBench())
    console.log(`${ms.toFixed(1)} ms  ${name}  (${yardstick}: ${yardstickMs.toFixed(1)} ms)`)
}
