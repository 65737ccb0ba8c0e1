import type { Page } from 'playwright-core'
import { onTestFinished } from 'vitest'
import { BackendProcess } from '../../server/test-process'
import { openPage } from './page'

const PAGE_PORT = 15173

interface Visit {
  /** With fingers instead of a mouse. */
  hasTouch?: boolean
  /** Settings of the back end, such as `HASTE`. */
  settings?: Record<string, number>
}

/** Opens the built app with a back end of its own, for as long as the test runs. */
export async function visit({ hasTouch = false, settings }: Visit = {}) {
  const backend = await BackendProcess.create({ PAGE_PORT, ...settings })
  onTestFinished(() => backend.remove())
  // The page's server asks the back end for the app's settings.
  process.env.HTTP_PORT = String(backend.ports.HTTP_PORT)
  await backend.start()
  const { page, close } = await openPage({ port: PAGE_PORT, hasTouch })
  onTestFinished(close)
  return { page, backend, logIn: () => logIn(page, backend, hasTouch ? 'tap' : 'click') }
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
