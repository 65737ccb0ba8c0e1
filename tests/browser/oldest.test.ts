import { onTestFinished, test } from 'vitest'
import { startOldestBrowser } from './oldest-page'
import { serveBuilt } from './page'
import { PAGE_PORT, playHand, startBackend } from './visit'

// The packed browser runs on Linux only.
test.runIf(process.platform === 'linux' && process.arch === 'x64')(
  'a new player in the oldest Chromium logs in, plays a hand to its result and gets to the pay page',
  async () => {
    const [backend, page] = await Promise.all([startBackend({ HASTE: 50 }), startOldestBrowser()])
    const server = await serveBuilt('dist', PAGE_PORT)
    onTestFinished(server.close)
    await page.open(server.url)

    /** Presses the last button of this name as soon as it shows. */
    const press = (name: string) =>
      page.waitForFunction(
        ([name]) => {
          const all = [...document.querySelectorAll<HTMLElement>('[role=button], [role=checkbox]')]
          const shown = all.filter((it) => it.offsetParent && new RegExp(name!).test(it.ariaLabel ?? it.textContent!))
          shown.at(-1)?.click()
          return shown.length > 0
        },
        [name],
      )
    const type = (prompt: string, text: string) =>
      page.waitForFunction(
        ([prompt, text]) => {
          const field = document.querySelector<HTMLInputElement>(`[placeholder*=${prompt}]`)
          if (field) field.value = text!
          return !!field?.dispatchEvent(new Event('input', { bubbles: true }))
        },
        [prompt, text],
      )

    for (const name of ['^同意并继续$', '^登录$', '^同意$']) await press(name)
    await type('手机号', '13800001234')
    for (const name of ['^我已阅读', '^下一步$']) await press(name)
    const [, code] = await backend.hears(/验证码 (\d{6})（/)
    await type('验证码', code!)
    await press('^牌友')

    await playHand(page, '^马上开局')
    for (const name of ['^首充$', '^6元', '^确认支付$']) await press(name)
    await page.waitForFunction(() => !!document.querySelector('iframe[data-loaded]'))
  },
  240_000,
)
