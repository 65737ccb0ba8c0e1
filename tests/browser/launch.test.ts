/*
 * Starts the built app in a browser and checks what a player meets before the login: the first
 * windows, the turned stage of a phone, changed settings, and the pages for an old browser, a lost
 * script or an app that was quit. `launch` gives a page that already shows the first window. Tests
 * that need another environment change it after that and reload, because scripts added with
 * `addInitScript` run only from the next load on.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { openPage } from './page'

async function launch(options: Parameters<typeof openPage>[0] = {}): Promise<Page> {
  const { page, close } = await openPage(options)
  onTestFinished(close)
  await page.getByRole('button', { name: '同意并继续' }).waitFor({ timeout: 20_000 })
  return page
}

/** Presses Tab until the focus comes to a stop for the second time. Returns the words of all stops. */
async function tabRound(page: Page): Promise<string[]> {
  // Stops are told apart by their words alone, so two with the same words would end the round
  // early.
  const stops: string[] = []
  for (;;) {
    await page.keyboard.press('Tab')
    const words = await page.locator(':focus').evaluate((it) => it.ariaLabel ?? it.textContent)
    if (stops.includes(words)) return stops
    stops.push(words)
  }
}

test('the first windows can be used by keyboard alone, while the film plays behind them', async () => {
  const page = await launch()
  expect(await tabRound(page)).toEqual(['用户服务协议', '隐私政策', '儿童隐私政策', '不同意', '同意并继续'])
  // The round ended when the first link had the focus again. One step back from there is the last
  // stop, the button that agrees.
  await page.keyboard.press('Shift+Tab')
  await page.keyboard.press('Enter')
  // Skip the loading of the content, because no back end runs.
  await page.getByRole('button', { name: '跳过' }).press('Enter', { timeout: 20_000 })

  const tick = page.getByRole('checkbox', { name: /^我已阅读并同意/ })
  await tick.waitFor({ timeout: 20_000 })
  // The box may start ticked or not; the test only asks that the space bar changes it.
  const checked = await tick.isChecked()
  await tick.press('Space')
  await expect.poll(() => tick.isChecked()).toBe(!checked)

  const film = page.locator('video')
  // A film that is merely visible could be standing still, so its time has to advance.
  await expect.poll(() => film.evaluate((it: HTMLVideoElement) => it.currentTime)).toBeGreaterThan(0.2)
  expect(await film.isVisible()).toBe(true)
})

test('a phone held upright shows the stage on its side, and taps hit the right buttons', async () => {
  const page = await launch({ viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true })
  const agree = page.getByRole('button', { name: '同意并继续' })
  const { width, height } = (await agree.boundingBox())!
  // The box is measured on the screen. A button that is wider than high becomes higher than wide
  // when the stage lies on its side.
  expect(height).toBeGreaterThan(Math.max(150, width))
  await agree.tap()
  await agree.waitFor({ state: 'hidden' })
})

test('an upright phone with an older browser shows the whole stage, also beside the bar with the address', async () => {
  const page = await launch({ viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true })
  await page.addInitScript(() => {
    // Denies the unit `dvh` and agrees to everything else. The window then claims a height of 788
    // of the 844 pixels, as if a bar took the other 56.
    CSS.supports = (_, value?: string) => value !== '1dvh'
    Object.defineProperty(window, 'innerHeight', { value: 788 })
  })
  await page.reload()
  // `clientWidth` ignores the turning of the stage, so its width must equal the height that is
  // left to the window.
  expect(await page.locator('#stage').evaluate((stage) => stage.clientWidth)).toBe(788)
})

test('each start goes where the current settings say, even if the browser has kept older ones', async () => {
  const asked = new Set<string>()
  let place = 'old'
  const site = createServer(({ url = '' }, answer) => {
    asked.add(url)
    // Allows the browser to keep the answer for 86400 seconds, which is a day. Without this, a
    // fresh answer after the reload would prove nothing.
    answer.setHeader('Cache-Control', 'max-age=86400').setHeader('Access-Control-Allow-Origin', '*')
    answer.end(JSON.stringify({ HotUpdateUrlPrefix: `http://127.0.0.1:${process.env.HTTP_PORT}/${place}` }))
  }).listen(0, '127.0.0.1')
  await once(site, 'listening')
  // The system picks a free port, which is known only once the server listens. The answer above
  // reads it from here.
  process.env.HTTP_PORT = String((site.address() as AddressInfo).port)
  onTestFinished(() => {
    delete process.env.HTTP_PORT
    site.close()
  })

  const page = await launch()
  await page.getByRole('button', { name: '同意并继续' }).click()
  // The path shows which settings the app has followed, because the prefix in each answer contains
  // the current `place`.
  await expect.poll(() => [...asked], { timeout: 10_000 }).toContain('/old/dressup.version.manifest')
  place = 'new'
  await page.reload()
  await expect.poll(() => [...asked], { timeout: 10_000 }).toContain('/new/dressup.version.manifest')
})

test('who has quit the app gets back to it, also at an address that looks like another site', async () => {
  const page = await launch()
  const address = `${page.url()}/127.0.0.2/`
  await page.goto(`${address}#ended`)
  await page.getByRole('button', { name: '重新进入' }).click()
  await page.getByRole('button', { name: '同意并继续' }).waitFor({ timeout: 20_000 })
  expect(page.url()).toBe(address)
})

// Each script takes away one feature before the page's own scripts run, so a current browser looks
// like the old one.
test.each([
  ['Chromium 91', 'delete Array.prototype.at'],
  ['Safari 15.8', "CSS.supports = (_, value) => value !== 'clip'"],
])('%s is too old for the app, is told so, and runs nothing of it', async (_, lack) => {
  const page = await launch()
  await page.addInitScript(lack)
  await page.reload({ waitUntil: 'commit' })
  await page.getByText('浏览器版本过低，请升级或换用其他浏览器。').waitFor()
  // Gives the app time to start by mistake, before the stage is checked for a single child.
  await page.waitForTimeout(1000)
  expect(await page.locator('#stage > *').count()).toBe(1)
})

// A script can be lost on its way, or removed by a newer build.
test.each(['index', 'hall'])('a page that lacks its "%s" script offers to load again', async (name) => {
  const page = await launch()
  // Matches the script by the start of its name, since the rest varies.
  await page.route(new RegExp(`/assets/${name}-.*js`), (route) => route.fulfill({ status: 404 }))
  await page.reload()
  const again = page.getByRole('button', { name: '重新进入' })
  await again.waitFor({ timeout: 20_000 })
  // The script must be available again before the click, or the new load would fail as well.
  await page.unrouteAll()
  // Begins to wait before it clicks, so that a quick load can't be missed.
  await Promise.all([page.waitForEvent('load'), again.click()])
  await page.getByRole('button', { name: '同意并继续' }).waitFor({ timeout: 20_000 })
})
