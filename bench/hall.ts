import { openPage } from '../tests/browser/page'
import { type BuiltApp, FAST_START, mean, medians, SLOW, Tab, withBuiltApp } from './built-app'
import type { Measurement } from './net'

const TRIES = 3
/** Milliseconds in which the hall's cards sway once. */
const IDLE = 9400

/** The page to compare with. Like the app, it asks for every frame. */
const EMPTY = `data:text/html,<div role=button onclick="this.textContent='done'">tap</div>
  <script>(function frame() { requestAnimationFrame(frame) })()</script>`

const idleSecond = async (tab: Tab) => (await tab.work(() => tab.page.waitForTimeout(IDLE))) / (IDLE / 1000)

/** Moves a finger up and down over the shop's goods. Gives the times between the frames. */
async function scroll(tab: Tab): Promise<number[]> {
  const touch = (type: 'touchStart' | 'touchMove', y: number) =>
    tab.tools.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x: 700, y }] })
  await touch('touchStart', 600)
  const frames = tab.frames(1500)
  for (let step = 0; step < 90; step++) await touch('touchMove', 450 + 150 * Math.cos(step / 10))
  await tab.tools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  return frames
}

async function visit(app: BuiltApp) {
  const tab = await app.newTab()
  await app.logIn(tab)
  await tab.slowDown()
  await tab.page.reload({ waitUntil: 'commit' })
  const picture = (await tab.seen(FAST_START)) - (await tab.momentOf('answer'))
  await tab.closeOffers()
  const idle = await idleSecond(tab)
  const shop = await tab.wayFrom(/^商店$/, /^Z币$/)
  await tab.tap(/^物品$/)
  await tab.page.waitForTimeout(1000)
  const frames = await scroll(tab)

  await tab.page.goto(EMPTY)
  const emptyFrames = await tab.frames(1500)
  return {
    picture,
    idle,
    shop,
    scroll: mean(frames),
    slowest: Math.max(...frames),
    emptyIdle: await idleSecond(tab),
    emptyTap: await tab.wayFrom(/^tap$/, /^done$/),
    emptyFrame: mean(emptyFrames),
    emptySlowest: Math.max(...emptyFrames),
  }
}

/** The main thread's work for opening the list of classic rooms, with 5 and with 200 rooms in it. */
async function roomLists() {
  const { page, close } = await openPage({ module: 'bench/room-list-page.ts' })
  try {
    const tab = await Tab.of(page)
    const open = async (rooms: number) => {
      await page.goto(new URL(`?${rooms}`, page.url()).href)
      await page.waitForFunction('window.openRooms')
      await tab.slowDown()
      return tab.work(() => page.evaluate('openRooms()')).finally(() => tab.slowDown(1))
    }
    return await medians(TRIES, async () => ({ few: await open(5), many: await open(200) }))
  } finally {
    await close()
  }
}

/** The hall with its activities, the shop and a long list of rooms, on a slow processor. */
export async function hallBench(): Promise<Measurement[]> {
  const is = await medians(TRIES, () => withBuiltApp(visit))
  const { few, many } = await roomLists()
  const figures: [string, number, string, number][] = [
    ["first picture after the lobby's first answer", is.picture, 'a tap on an empty page', is.emptyTap],
    ['main thread in an idle second', is.idle, 'an empty page', is.emptyIdle],
    ['from the first tap on the shop to its picture', is.shop, 'a tap on an empty page', is.emptyTap],
    ['shop scrolls, from frame to frame, mean', is.scroll, 'an empty page', is.emptyFrame],
    ['shop scrolls, from frame to frame, slowest', is.slowest, 'an empty page', is.emptySlowest],
    ['main thread for opening a list of 200 rooms', many, 'one of 5', few],
  ]
  return figures.map(([name, ms, yardstick, yardstickMs]) => ({
    name: `hall ${SLOW} times slower: ${name}`,
    ms,
    yardstick,
    yardstickMs,
  }))
}
