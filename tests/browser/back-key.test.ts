import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { chromium } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { findChromium } from '../../tools/chromium.mjs'
import { serveBuilt } from './page'

/** Opens the built app on an Android phone. `pressBack` presses the phone's own back key, which pages can't see. */
async function openPhone() {
  const server = await serveBuilt('dist', 0)
  onTestFinished(server.close)
  const key = join(import.meta.dirname, 'back-key')
  const phone = await chromium.launchPersistentContext('', {
    executablePath: findChromium(),
    args: ['--no-sandbox', `--disable-extensions-except=${key}`, `--load-extension=${key}`],
    userAgent: 'Mozilla/5.0 (Linux; Android 10; K) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/130.0.0.0 Mobile',
    hasTouch: true,
  })
  onTestFinished(() => phone.close())
  const worker = phone.serviceWorkers()[0] ?? (await phone.waitForEvent('serviceworker'))
  const [page] = phone.pages()
  await page!.goto(server.url)
  const pressBack = async () => {
    await worker.evaluate('chrome.tabs.goBack()')
    await setTimeout(500)
  }
  return { page: page!, pressBack }
}

test('the back key of a phone never leaves the game, and leaves the page once the player has quit', async () => {
  const { page, pressBack } = await openPhone()
  const address = page.url()
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await button('同意并继续').tap({ timeout: 20_000 })
  // Skip the loading of the content, because no back end runs.
  await button('跳过').tap({ timeout: 20_000 })
  await button('登录').waitFor({ timeout: 20_000 })

  // Playwright's other calls would count as touches, and the browser goes back differently after a touch.
  for (let presses = 0; presses < 5; presses++) {
    await pressBack()
    expect(page.url()).toBe(address)
  }
  await button('确定').tap()
  await button('重新进入').waitFor()
  await pressBack()
  expect(page.url()).toBe('about:blank')
})
