import { FAST_START, median, type Tab, withBuiltApp } from './built-app'
import type { Measurement } from './net'

/** How many hands are played. People play about twenty in an hour. */
const HANDS = Number(process.env.HANDS ?? 24)
const HASTE = 20
const PATIENCE = 120_000
/**
 * How many hands at the beginning are compared with as many at the end. After them caches are filled and code is
 * compiled.
 */
const WARM = 4

/** A script for the page. It counts the timers and sounds that haven't ended, and measures the longest frame. */
const BOOKS = `
  const { setTimeout, clearTimeout } = window
  const timers = new Set()
  window.setTimeout = (run, ms) => {
    const id = setTimeout(() => timers.delete(id) && run(), ms)
    timers.add(id)
    return id
  }
  window.clearTimeout = (id) => timers.delete(id) && clearTimeout(id)

  const sounds = new Set()
  let played = 0
  const { start } = AudioBufferSourceNode.prototype
  AudioBufferSourceNode.prototype.start = function (...when) {
    played++
    sounds.add(this)
    this.addEventListener('ended', () => sounds.delete(this))
    start.apply(this, when)
  }

  let [last, longest] = [0, 0]
  requestAnimationFrame(function frame(now) {
    if (last) longest = Math.max(longest, now - last)
    last = now
    requestAnimationFrame(frame)
  })

  window.longestFrame = () => Math.round([longest, (last = longest = 0)][0])
  window.leftBehind = () => ({ timers: timers.size, sounding: sounds.size, 'sounds so far': played })`

/** Plays a hand with the buttons for hints and for playing, up to the result. */
async function playHand(tab: Tab) {
  const { page } = tab
  await page.evaluate('longestFrame()')
  const limit = performance.now() + PATIENCE
  while (!(await tab.shows(/^继续$/))) {
    if (performance.now() > limit) throw new Error(`no result: ${await page.getByRole('button').allInnerTexts()}`)
    if (await tab.tap(/^提示$/)) await tab.tap(/^出牌$/)
    else await tab.tap(/^(要不起|不加倍|进贡|还贡|取消托管)$/)
    await page.waitForTimeout(50)
  }
  // The result comes in with an animation, which takes this long.
  await page.waitForTimeout(3000)
  const longest = await page.evaluate<number>('longestFrame()')
  await tab.tools.send('HeapProfiler.collectGarbage')
  return {
    'heap kB': Math.round((await tab.metric('JSHeapUsedSize')) / 1000),
    'DOM nodes': await tab.metric('Nodes'),
    listeners: await tab.metric('JSEventListeners'),
    ...(await page.evaluate<object>('leftBehind()')),
    'longest frame': longest,
  }
}

/**
 * Plays as many hands as people do in an hour, at full speed and against quick robots, without leaving the table.
 * Prints what each hand leaves in memory.
 */
export function hourBench(): Promise<Measurement[]> {
  return withBuiltApp(
    async (app) => {
      const tab = await app.newTab()
      tab.page.on('pageerror', (error) => console.error('page:', error))
      await tab.page.addInitScript(BOOKS)
      const empty = await app.newTab()
      await empty.page.addInitScript(BOOKS)
      await empty.page.goto('data:text/html,')
      await app.logIn(tab)
      await tab.wayFrom(FAST_START, /^菜单$/)

      const hands = []
      const yardsticks: number[] = []
      while (hands.length < HANDS) {
        const hand = await playHand(tab)
        console.log(`hand ${hands.push(hand)}:`, JSON.stringify(hand))
        yardsticks.push(await empty.page.evaluate('longestFrame()'))
        while ((await tab.tap(/^关闭$/)) || (await tab.tap(/^继续$/))) await tab.page.waitForTimeout(400)
      }
      const longest = hands.map((hand) => hand['longest frame'])
      const yardstick = { yardstick: 'an empty page meanwhile', yardstickMs: median(yardsticks) }
      return [
        { name: `hour: longest frame of a hand, first ${WARM}`, ms: median(longest.slice(0, WARM)), ...yardstick },
        { name: `hour: longest frame of a hand, last ${WARM}`, ms: median(longest.slice(-WARM)), ...yardstick },
      ]
    },
    { HASTE },
  )
}
