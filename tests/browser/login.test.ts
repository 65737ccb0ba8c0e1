import { type ChildProcess, spawn } from 'node:child_process'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { type OpenPage, openPage } from './page'

const ports = { page: 15173, http: 18080, lobby: 16004, room: 17001 }
const phone = '13800001234'

let backend: ChildProcess
let said = ''
let opened: OpenPage
let page: Page

/** What the back end's console says, as soon as it says it. */
const hears = async (words: RegExp) => {
  await vi.waitUntil(() => words.test(said), { timeout: 20_000 })
  return words.exec(said)!
}

beforeAll(async () => {
  // The page's server asks the back end for the app's settings.
  process.env.HTTP_PORT = String(ports.http)
  backend = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], {
    env: {
      ...process.env,
      LOBBY_PORT: String(ports.lobby),
      ROOM_PORT: String(ports.room),
      APP_ORIGINS: `http://127.0.0.1:${ports.page}`,
    },
  })
  for (const stream of [backend.stdout!, backend.stderr!]) {
    stream.on('data', (data) => {
      said += data
    })
  }
  await hears(/后端已启动/)
  opened = await openPage({ port: ports.page })
  page = opened.page
})

afterAll(async () => {
  await opened?.close()
  backend?.kill()
})

const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click({ timeout: 20_000 })

test('a new player agrees, logs in by phone and code, and comes into the lobby', async () => {
  const lines: string[] = []
  page.on('websocket', (line) => lines.push(line.url()))

  await press('同意并继续')
  await press('登录')
  await press('同意')
  await page.getByRole('textbox').first().fill(phone)
  await page.getByRole('checkbox').last().click()
  await press('下一步')
  const [, code] = await hears(/验证码 (\d{6})/)
  await page.getByText(/^重新获取/).waitFor()
  await page.keyboard.type(code!)
  await page.getByText(/^玩家\d+$/).click()

  await expect.poll(() => lines, { timeout: 20_000 }).toContain(`ws://127.0.0.1:${ports.lobby}/`)
  // The hall's landscape alone: no window and no wait is left over it.
  await expect.poll(() => page.getByRole('button').count(), { timeout: 20_000 }).toBe(0)
})
