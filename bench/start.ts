/*
 * Measures how long a page start takes on a slow line and how many files it loads by then. Each
 * run opens one tab for the yardstick, one for a newcomer and one for a player who is logged in.
 * `visitSlowly` records when files arrive, and `journey` matches these arrivals with the moments
 * at which something appeared. `startBench` turns the figures into measurements, finding them by
 * the same names under which `note` stored them.
 */
import { type BuiltApp, FAST_START, medians, SLOW, type Tab, withBuiltApp } from './built-app'
import type { Measurement } from './net'

const TRIES = 3

/** A poor mobile line: 1.6 Mbit a second, and 150 ms there and back. */
const SLOW_LINE = { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 90_000 }

/**
 * Opens the page on a slow line with nothing in the cache. Gives a function that lists the sizes of the files that had
 * arrived by a moment.
 */
async function visitSlowly(tab: Tab, url: string) {
  const { tools, page } = tab
  const arrivals: { at: number; bytes: number }[] = []
  let start = 0
  // Only the first request sets the zero point. Timestamps are in seconds: a start at 12.5 and an
  // end at 13.1 give 600 ms.
  tools.once('Network.requestWillBeSent', ({ timestamp }) => {
    start = timestamp
  })
  tools.on('Network.loadingFinished', ({ timestamp, encodedDataLength: bytes }) => {
    arrivals.push({ at: (timestamp - start) * 1000, bytes })
  })
  await tools.send('Network.enable')
  await tools.send('Network.clearBrowserCache')
  await tools.send('Network.emulateNetworkConditions', SLOW_LINE)
  await tab.slowDown()
  // Waits only for the commit, so files still arrive after the return and the list goes on
  // growing.
  await page.goto(url, { waitUntil: 'commit' })
  return (until: number, from = 0) => arrivals.filter(({ at }) => at > from && at <= until).map(({ bytes }) => bytes)
}

/**
 * Undefined until the page has painted, which keeps `waitForFunction` waiting.
 */
const paintOf = (name: string) => `performance.getEntriesByName('${name}')[0]?.startTime`

async function journey(app: BuiltApp) {
  const figures: Record<string, number> = {}
  const note = (name: string, ms: number, arrived: number[]) => {
    figures[name] = ms
    figures[`${name} kB`] = Math.round(arrived.reduce((a, b) => a + b, 0) / 1000)
    figures[`${name} requests`] = arrived.length
  }

  const empty = await app.newTab()
  // Without its assets the page stays empty, so its first paint is the yardstick.
  await empty.tools.send('Network.setBlockedURLs', { urls: ['*/assets/*'] })
  await visitSlowly(empty, app.url)
  figures.empty = await (await empty.page.waitForFunction<number>(paintOf('first-paint'))).jsonValue()
  await empty.page.close()

  let tab = await app.newTab()
  let arrived = await visitSlowly(tab, app.url)
  const question = await tab.seen(/^同意并继续$/)
  const picture = await tab.page.evaluate<number>(paintOf('first-contentful-paint'))
  // The window with the question is still opening.
  await tab.page.waitForTimeout(500)
  const way = await tab.wayFrom(/^同意并继续$/, /^登录$/)
  note(PICTURE, picture, arrived(picture))
  note(QUESTION, question, arrived(question))
  // The time leaves out the pause, the files don't. With the question at 3000, the tap at 3600 and
  // a way of 400, it notes 3400 ms but counts files up to 4000.
  note(LOGIN, question + way, arrived((await tab.momentOf('tap')) + way))
  await tab.page.close()

  tab = await app.newTab()
  await app.logIn(tab)
  await tab.page.goto('about:blank')
  arrived = await visitSlowly(tab, app.url)
  const hall = await tab.seen(FAST_START)
  note(HALL, hall, arrived(hall))
  await tab.page.waitForTimeout(3000)
  await tab.closeOffers()
  const table = await tab.wayFrom(FAST_START, /^菜单$/)
  const tap = await tab.momentOf('tap')
  // `table` is a duration and `tap` a moment, so the files counted are those after the tap, up to
  // `tap + table`.
  note(TABLE, table, arrived(tap + table, tap))
  return figures
}

const PICTURE = 'first picture'
const QUESTION = 'question for consent'
const LOGIN = 'login page, less half a second of reading'
const HALL = 'hall, for who is logged in'
const TABLE = 'table, from the tap in the hall'

/** What a player waits for with an empty cache, a slow processor and a slow line. */
export async function startBench(): Promise<Measurement[]> {
  const figures = await medians(TRIES, () => withBuiltApp(journey))
  return [PICTURE, QUESTION, LOGIN, HALL, TABLE].map((name) => ({
    name: `start ${SLOW} times slower, slow line: ${name} (${figures[`${name} kB`]} kB, ${figures[`${name} requests`]} requests)`,
    ms: figures[name]!,
    yardstick: 'an empty page',
    yardstickMs: figures.empty!,
  }))
}
