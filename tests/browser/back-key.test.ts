import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { chromium, type Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { findChromium } from '../../tools/chromium.mjs'
import { serveBuilt } from './page'
import { buttonOf } from './visit'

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
  /** Closes the page in the background and opens it again, as phones do. */
  const reopen = async () => {
    await worker.evaluate(`(async () => {
      const [tab] = await chrome.tabs.query({ active: true })
      await chrome.tabs.create({})
      const { id } = await chrome.tabs.discard(tab.id)
      await chrome.tabs.update(id, { active: true })
    })()`)
    const findPage = () => phone.pages().find((it) => it.url().startsWith(server.url))
    await expect.poll(findPage, { timeout: 10_000 }).toBeDefined()
    return findPage()!
  }
  return { page: page!, pressBack, reopen }
}

/** Skips the loading of the content, because no back end runs, and waits for the login page. */
async function reachLogin(page: Page): Promise<void> {
  await buttonOf(page, '跳过').tap({ timeout: 20_000 })
  await buttonOf(page, '登录').waitFor({ timeout: 20_000 })
}

test('the back key of a phone never leaves the game, and leaves the page once the player has quit', async () => {
  const { page, pressBack } = await openPhone()
  const address = page.url()
  await buttonOf(page, '同意并继续').tap({ timeout: 20_000 })
  await reachLogin(page)
  // Playwright's other calls would count as touches, and the browser goes back differently after a touch.
  for (let presses = 0; presses < 5; presses++) {
    await pressBack()
    expect(page.url()).toBe(address)
  }

  // A pay page whose links are followed in its frame adds history entries.
  await page.evaluate(async () => {
    const frame = document.body.appendChild(document.createElement('iframe'))
    for (let step = 0; step < 6; step++) {
      const loaded = new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }))
      const link = frame.contentDocument!.body.appendChild(document.createElement('a'))
      link.href = `/pages/pages.css?${step}`
      link.click()
      await loaded
    }
    frame.remove()
  })
  await buttonOf(page, '确定').tap()
  await buttonOf(page, '重新进入').waitFor()
  await pressBack()
  expect(page.url()).toBe('about:blank')
})

test('the game hears the back key also after the phone has closed its page and opened it again', async () => {
  const { page, pressBack, reopen } = await openPhone()
  await buttonOf(page, '同意并继续').tap({ timeout: 20_000 })
  const reopened = await reopen()
  await reachLogin(reopened)
  await pressBack()
  await buttonOf(reopened, '确定').waitFor()
})
