/** The built app in Chromium, with a back end of its own, and the instruments that it is measured with. */
import { execFileSync } from 'node:child_process'
import { join } from 'node:path'
import type { CDPSession, Page } from 'playwright-core'
import { BackendProcess } from '../server/test-process'
import { openPage } from '../tests/browser/page'
import { buttonOf } from '../tests/browser/visit'

/** How much slower a cheap phone's processor is. */
export const SLOW = 4

export const FAST_START = /^快速开始/

const PAGE_PORT = Number(process.env.PAGE_PORT ?? 15174)

export const median = (values: readonly number[]) => values.toSorted((a, b) => a - b)[values.length >> 1]!
export const mean = (values: readonly number[]) => values.reduce((a, b) => a + b) / values.length

/**
 * A script for the page. It is a text, because a compiled function would need helpers that the page lacks. It finds
 * buttons by itself, because the test driver's search takes longer than the frames that are measured.
 */
const INSTRUMENTS = `
  const frame = () => new Promise(requestAnimationFrame)
  const drawn = () => new Promise((done) => setTimeout(done))
  const moments = (window.moments = {})
  addEventListener('pointerup', ({ timeStamp }) => (moments.tap = timeStamp), true)
  window.WebSocket = class extends WebSocket {
    constructor(...line) {
      super(...line)
      this.addEventListener('message', ({ timeStamp }) => (moments.answer ??= timeStamp))
    }
  }
  window.button = (words) =>
    [...document.querySelectorAll('[role]')].findLast(
      (it) => words.test(it.ariaLabel ?? it.textContent) && !it.closest('[hidden]'),
    )
  window.seen = async (words) => {
    const start = await frame()
    while (!button(words)) if ((await frame()) - start > 40000) throw new Error('no button ' + words)
    await drawn()
    return performance.now()
  }
  window.framesOf = async (ms) => {
    const times = [await frame()]
    while (times.at(-1) - times[0] < ms) times.push(await frame())
    return times.slice(1).map((time, index) => time - times[index])
  }`

/** A browser tab, and the ways to measure it. */
export class Tab {
  private constructor(
    readonly page: Page,
    readonly tools: CDPSession,
  ) {}

  static async of(page: Page): Promise<Tab> {
    const tools = await page.context().newCDPSession(page)
    await tools.send('Performance.enable', { timeDomain: 'threadTicks' })
    await page.addInitScript(INSTRUMENTS)
    return new Tab(page, tools)
  }

  async slowDown(rate = SLOW): Promise<void> {
    await this.tools.send('Emulation.setCPUThrottlingRate', { rate })
  }

  async metric(wanted: string): Promise<number> {
    const { metrics } = await this.tools.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === wanted)!.value
  }

  /** The milliseconds that the main thread works during `act`. Other work of the machine adds little to them. */
  async work(act: () => Promise<unknown>): Promise<number> {
    const before = await this.metric('TaskDuration')
    await act()
    return ((await this.metric('TaskDuration')) - before) * 1000
  }

  // All moments below are milliseconds since the page was requested.

  /** Waits for a button. Gives the end of the first frame that shows it. */
  seen(words: RegExp): Promise<number> {
    return this.page.evaluate(`seen(${words})`)
  }

  /** The moment of the last tap, or of the first answer on any WebSocket. */
  momentOf(what: 'tap' | 'answer'): Promise<number> {
    return this.page.evaluate(`moments.${what}`)
  }

  /** Watches the page for `ms` milliseconds, and gives the time from each frame to the next. */
  frames(ms: number): Promise<number[]> {
    return this.page.evaluate(`framesOf(${ms})`)
  }

  shows(words: RegExp): Promise<boolean> {
    return this.page.evaluate(`!!button(${words})`)
  }

  /** Taps a button. False if it isn't there, because this doesn't wait for it. */
  async tap(words: RegExp): Promise<boolean> {
    const box = await this.page.evaluate<DOMRect | undefined>(`button(${words})?.getBoundingClientRect().toJSON()`)
    if (box) await this.page.touchscreen.tap(box.x + box.width / 2, box.y + box.height / 2)
    return !!box
  }

  /** Taps one button. Gives the milliseconds from the tap until the other button is on screen. */
  async wayFrom(one: RegExp, other: RegExp): Promise<number> {
    const [end] = await Promise.all([this.seen(other), this.tap(one)])
    return end - (await this.momentOf('tap'))
  }

  /** Closes the offers that greet a player, until none has come for a while. */
  async closeOffers(): Promise<void> {
    for (let quiet = 0; quiet < 10; quiet++) {
      if (await this.tap(/^(关闭$|我已知晓|收下)/)) quiet = 0
      await this.page.waitForTimeout(500)
    }
  }
}

/**
 * Measures several times and gives the median of each figure, because other work of the machine disturbs single tries.
 */
export async function medians<Name extends string>(tries: number, measure: () => Promise<Record<Name, number>>) {
  const all: Record<Name, number>[] = []
  while (all.length < tries) all.push(await measure())
  const names = Object.keys(all[0]!) as Name[]
  return Object.fromEntries(names.map((name) => [name, median(all.map((each) => each[name]))])) as Record<Name, number>
}

export interface BuiltApp {
  url: string
  /** Opens a tab with nothing in its cache and storage. */
  newTab(): Promise<Tab>
  /** Opens the app, logs in with the back end's rich account and closes the offers in the hall. */
  logIn(tab: Tab): Promise<void>
}

let isBuilt = false

/** Builds the app, and starts a back end with these settings for as long as `use` runs. */
export async function withBuiltApp<T>(use: (app: BuiltApp) => Promise<T>, settings = {}): Promise<T> {
  if (!isBuilt) execFileSync('npx', ['vite', 'build', '--logLevel', 'error'], { cwd: join(import.meta.dirname, '..') })
  isBuilt = true
  const backend = await BackendProcess.create({ PAGE_PORT, ...settings })
  try {
    process.env.HTTP_PORT = String(backend.ports.HTTP_PORT)
    await backend.start()
    const { page: first, close } = await openPage({ port: PAGE_PORT })
    const [url, browser, viewport] = [first.url(), first.context().browser()!, first.viewportSize()]
    await first.close()
    return await use({
      url,
      newTab: async () => Tab.of(await browser.newPage({ viewport, locale: 'zh-CN', hasTouch: true })),
      logIn: (tab) => logIn(tab, url, backend),
    }).finally(close)
  } finally {
    await backend.remove()
  }
}

async function logIn(tab: Tab, url: string, backend: BackendProcess): Promise<void> {
  const { page } = tab
  await page.goto(url)
  const [, account, password] = await backend.hears(/账号 (\w+)，密码 (\S+)/)
  for (const name of ['同意并继续', '登录', '同意']) await buttonOf(page, name).tap()
  await buttonOf(page, '下一步').waitFor()
  await page.getByRole('checkbox').last().tap()
  await buttonOf(page, '账号登录').tap()
  await page.getByPlaceholder(/账号/).last().fill(account!)
  await page.getByPlaceholder(/密码/).last().fill(password!)
  await buttonOf(page, '登录').tap()
  // The hall is open when this button exists, even if offers cover it.
  await page.getByRole('button', { name: FAST_START, includeHidden: true }).last().waitFor()
  await tab.closeOffers()
}
