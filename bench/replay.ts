import { openPage } from '../tests/browser/page'
import { Tab } from './built-app'
import type { Measurement } from './net'

const TRIES = 3

/**
 * The main thread's work for a jump in a replay: between the beginning, the middle and the end of the longest of 40
 * hands.
 */
export async function replayBench(): Promise<Measurement[]> {
  const { page, close } = await openPage({ module: 'bench/replay-page.ts' })
  try {
    await page.waitForFunction('window.jump')
    const last = (await page.evaluate<number>('steps')) - 1
    const tab = await Tab.of(page)
    /** The best of several tries, because other work of the machine disturbs them. */
    const jump = async (from: number, to: number) => {
      const times: number[] = []
      while (times.length < TRIES) {
        await page.evaluate(`jump(${from})`)
        times.push(await tab.work(() => page.evaluate(`jump(${to})`)))
      }
      return Math.min(...times)
    }
    const stops = [0, 1, Math.round(last / 2), last]
    let ms = 0
    for (const from of stops) for (const to of stops) ms = Math.max(ms, await jump(from, to))
    const name = `replay: the longest jump in ${last + 1} steps`
    return [{ name, ms, yardstick: 'one step on', yardstickMs: await jump(1, 2) }]
  } finally {
    await close()
  }
}
