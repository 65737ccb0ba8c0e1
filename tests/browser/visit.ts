import type { Page } from 'playwright-core'
import { onTestFinished } from 'vitest'
import { BackendProcess } from '../../server/test-process'
import { openPage } from './page'

export const PAGE_PORT = 15173

interface Visit {
  /** With fingers instead of a mouse. */
  hasTouch?: boolean
  /** Settings of the back end, such as `HASTE`. */
  settings?: Record<string, number>
}

/** Opens the built app with a back end of its own, for as long as the test runs. */
export async function visit({ hasTouch = false, settings }: Visit = {}) {
  const backend = await startBackend(settings)
  const { page, close } = await openPage({ port: PAGE_PORT, hasTouch })
  onTestFinished(close)
  return { page, backend, logIn: () => logIn(page, backend, hasTouch ? 'tap' : 'click') }
}

/** Starts a back end for the app's page on `PAGE_PORT`, for as long as the test runs. */
export async function startBackend(settings?: Visit['settings']): Promise<BackendProcess> {
  const backend = await BackendProcess.create({ PAGE_PORT, ...settings })
  onTestFinished(() => backend.remove())
  // The page's server asks the back end for the app's settings.
  process.env.HTTP_PORT = String(backend.ports.HTTP_PORT)
  await backend.start()
  return backend
}

/** Logs in as a new player, by phone and code. */
async function logIn(page: Page, backend: BackendProcess, press: 'tap' | 'click'): Promise<void> {
  for (const name of ['同意并继续', '登录', '同意']) await buttonOf(page, name)[press]()
  await giveCode(page, backend, '13800001234', press)
}

export const buttonOf = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).last()

/** Logs in by phone and code. The form for the phone must be open. */
export async function giveCode(page: Page, backend: BackendProcess, phone: string, press: 'tap' | 'click') {
  await page.getByRole('textbox').first().fill(phone)
  await page.getByRole('checkbox').last()[press]()
  await buttonOf(page, '下一步')[press]()
  const [, code] = await backend.hears(new RegExp(`验证码 (\\d{6})（手机 ${phone}`))
  await page.getByText(/^重新获取/).waitFor()
  await page.keyboard.type(code!)
  await page.getByText(/^牌友\d+$/)[press]()
}

/** A page that can wait until `step` returns true. */
interface Waits {
  waitForFunction(step: (words: string[]) => boolean, words: string[], options: object): Promise<unknown>
}

/**
 * Presses the buttons of these names whenever they show, and closes the offers that come between, until the page shows
 * the text `goal`. This runs inside the page, because a request for each button would take longer than the game waits.
 */
export async function pressUntil(page: Waits, goal: RegExp, ...names: string[]): Promise<void> {
  const step = ([goal, ...names]: string[]) => {
    // biome-ignore lint/performance/useDomNodeTextContent: only what is shown counts
    const shown = (element: HTMLElement) => element.ariaLabel ?? element.innerText
    if (new RegExp(goal!, 'm').test(shown(document.body))) return true
    const buttons = [...document.querySelectorAll<HTMLElement>('[role=button]')].filter((it) => it.offsetParent)
    for (const name of names) for (const button of buttons) if (new RegExp(name).test(shown(button))) button.click()
    return false
  }
  await page.waitForFunction(step, [goal.source, ...names, '^关闭$'], { polling: 100, timeout: 90_000 })
}

/** Plays a hand to its result. `begin` names the buttons that lead to the hand. */
export async function playHand(page: Waits, ...begin: string[]): Promise<void> {
  const moves = /^(出牌|要不起|不加倍|进贡|还贡)$/
  await pressUntil(page, moves, ...begin)
  await pressUntil(page, /^继续$/, '^提示$', moves.source)
}
