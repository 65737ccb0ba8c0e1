import { openPage } from '../tests/browser/page'
import { mean, SLOW, Tab } from './built-app'
import { FRAMES, type Moment } from './card-table-moments'
import type { Measurement } from './net'

const TRIES = 3
/** Milliseconds after which the browser has cleared away what the back end and the login have left on this page. */
const TIDYING_MS = 12000

const MOMENTS = Object.keys(FRAMES) as Moment[]

/**
 * The figures in milliseconds, by name. Each is the best of several tries, because other work of the machine disturbs
 * them.
 */
async function figures(query: string): Promise<Map<string, number>> {
  const { page, close } = await openPage({ module: 'bench/card-table-page.ts', query })
  const tab = await Tab.of(page)
  const ways: Record<string, (moment: Moment) => Promise<number[]>> = {
    async 'main thread in a frame'(moment) {
      const times: number[] = []
      for (let frame = 0; frame < FRAMES[moment]; frame++)
        times.push(await tab.work(() => page.evaluate(`step('${moment}', ${frame})`)))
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
        if (!query) await page.waitForTimeout(TIDYING_MS)
        for (const moment of MOMENTS) {
          await page.waitForTimeout(300)
          await tab.slowDown()
          const times = await measure(moment)
          await tab.slowDown(1)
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

/** Two deals, a slide, two bombs and a tap at the real table, beside bare elements. `FRAMES=1` prints every frame. */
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
