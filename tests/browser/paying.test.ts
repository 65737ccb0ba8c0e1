import { expect, test } from 'vitest'
import { buttonOf, visit } from './visit'

/** The payment code of a link outside the app. */
const LINK = 115

test('a player pays by a link, although his browser opens pages only in a tap', async () => {
  const { page, logIn } = await visit()
  // As Safari does. Chromium itself still opens pages for five seconds after a tap. An empty page isn't opened at all,
  // because a browser without tabs would show it in place of the app.
  await page.evaluate(() => {
    const open = window.open.bind(window)
    window.open = (url, ...rest) => (url && window.event instanceof PointerEvent ? open(url, ...rest) : null)
  })
  await page.route(/payment\/usable/, async (route) => {
    const response = await route.fetch()
    const reply = await response.json()
    await route.fulfill({ response, json: { ...reply, data: { payment_type: LINK } } })
  })
  await logIn()
  await buttonOf(page, /^马上开局/).click({ timeout: 20_000 })
  await buttonOf(page, '菜单').waitFor({ timeout: 20_000 })
  for (const name of ['充值', '60', /^确认支付/]) await buttonOf(page, name).click()

  const [till] = await Promise.all([page.context().waitForEvent('page'), buttonOf(page, '打开').click()])
  const pay = till.getByText('确认支付')
  await pay.waitFor()
  expect(await till.evaluate(() => window.opener)).toBeNull()
  await pay.click()
  await page.getByText('120万金币已到账').waitFor()
})
