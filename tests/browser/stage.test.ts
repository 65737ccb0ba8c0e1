import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type OpenPage, openPage } from './page'

let opened: OpenPage
let page: Page

beforeAll(async () => {
  opened = await openPage({ module: 'tests/browser/stage-page.ts', viewport: { width: 1000, height: 600 } })
  page = opened.page
})
afterAll(() => opened?.close())

const says = (text: string) => page.getByText(text, { exact: true }).waitFor({ timeout: 5000 })

test('a button is found by role and name, and pressed by fingers and by assistive tools', async () => {
  const hint = page.getByRole('button', { name: '提示' })
  await hint.click()
  await says('已提示')
  await page.getByRole('textbox', { name: '昵称' }).fill('甲')
  await says('你好，甲')
  await hint.dispatchEvent('click')
  await says('已提示')
})

test('what is typed keeps to the rules of its field', async () => {
  const nick = page.getByRole('textbox', { name: '昵称' })
  await nick.fill('')
  await nick.click()
  const keyboard = await page.context().newCDPSession(page)
  await keyboard.send('Input.imeSetComposition', { text: "jiang'hu", selectionStart: 8, selectionEnd: 8 })
  await keyboard.send('Input.insertText', { text: '江湖' })
  await says('你好，江湖')

  // With Tab the player can pick a word of his input method.
  const leavesField = (keyCode: number) =>
    nick.evaluate((field, keyCode) => {
      const event = new KeyboardEvent('keydown', { key: 'Tab', keyCode, bubbles: true, cancelable: true })
      return !field.dispatchEvent(event)
    }, keyCode)
  expect([await leavesField(229), await leavesField(9)]).toEqual([false, true])

  const age = page.getByRole('textbox', { name: '年龄' })
  await age.click()
  await page.keyboard.type('1a8')
  expect(await age.inputValue()).toBe('18')
  await keyboard.send('Input.imeSetComposition', { text: '０', selectionStart: 1, selectionEnd: 1 })
  await keyboard.send('Input.insertText', { text: '０岁' })
  expect(await age.inputValue()).toBe('180')
  expect(await page.getByLabel('密码').getAttribute('type')).toBe('password')
})

test('what lies under something else takes neither touches nor the keyboard', async () => {
  await page.getByRole('textbox', { name: '昵称' }).fill('乙')
  await page.getByRole('button', { name: '盖住' }).click()
  const covered = page.getByRole('textbox', { name: '房间号' })
  const focused = () => covered.evaluate((field) => field === document.activeElement)
  await covered.click()
  expect(await focused()).toBe(false)
  await covered.focus()
  expect(await focused()).toBe(false)
  await says('你好，乙')
})

test('a list scrolls by finger and by wheel, and its links and items are pressed in place', async () => {
  const item = page.getByRole('button', { name: '房间3', exact: true })
  const before = (await item.boundingBox())!
  await page.mouse.move(before.x + 20, before.y + 20)
  await page.mouse.down()
  await page.mouse.move(before.x + 20, before.y - 30, { steps: 4 })
  await page.mouse.up()
  await expect.poll(async () => (await item.boundingBox())!.y).toBeLessThan(before.y - 30)
  await page.mouse.wheel(0, 5000)
  await page.getByRole('button', { name: '房间20' }).click()
  await says('进入房间20')
  await page.getByRole('link', { name: '规则' }).click()
  await says('打开 rules')
})

test('Tab passes over what is covered, and goes on through a list and to links', async () => {
  const focused = () => page.locator(':focus').evaluate((it) => it.ariaLabel ?? it.textContent)
  await page.getByRole('button', { name: '提示' }).focus()
  const stops: string[] = []
  for (let i = 0; i < 5; i++) {
    await page.keyboard.press('Tab')
    stops.push(await focused())
  }
  expect(stops).toEqual(['昵称', '年龄', '密码', '规则', '房间1'])
  await page.keyboard.press('Enter')
  await says('进入房间1')
  await expect.poll(async () => (await page.locator(':focus').boundingBox())!.y).toBeGreaterThan(0)
})

test('behind a window no button can be reached, and when it closes the focus is back where it was', async () => {
  const opener = page.getByRole('button', { name: '开窗' })
  await opener.focus()
  await page.keyboard.press('Enter')
  await expect.poll(() => page.getByRole('button').allTextContents()).toEqual(['关窗'])
  await page.getByRole('button').click()
  await expect.poll(() => opener.evaluate((it) => it === document.activeElement)).toBe(true)
})

test('a window that comes while somebody types takes the keyboard, and gives it back when it closes', async () => {
  const nick = page.getByRole('textbox', { name: '昵称', includeHidden: true })
  const isFocused = () => nick.evaluate((it) => it === document.activeElement)
  await nick.fill('甲')
  const keyboard = await page.context().newCDPSession(page)
  await keyboard.send('Input.imeSetComposition', { text: '乙', selectionStart: 1, selectionEnd: 1 })
  await page.getByRole('button', { name: '开窗' }).dispatchEvent('click')
  await expect.poll(isFocused).toBe(false)
  await page.keyboard.type('丙')
  await page.getByRole('button').click()
  await expect.poll(isFocused).toBe(true)
  await page.keyboard.type('丁')
  await says('你好，甲乙丁')
})

test('a web page in the app has the scale of the window, also after the player has zoomed in', async () => {
  const widths = () =>
    page.locator('iframe').evaluate((frame) => [frame.clientWidth, Math.round(frame.getBoundingClientRect().width)])
  expect(await widths()).toEqual([200, 200])
  // At a zoom of 200 % the window has half as many pixels, of double density.
  const devtools = await page.context().newCDPSession(page)
  const zoomed = { width: 500, height: 300, deviceScaleFactor: 2, mobile: false }
  await devtools.send('Emulation.setDeviceMetricsOverride', zoomed)
  await expect.poll(widths).toEqual([100, 100])
})

test('the page keeps in step with the tree, whatever happens to it', async () => {
  const { page, close } = await openPage({ module: 'tests/browser/tree-page.ts' })
  try {
    const faults = await page.waitForFunction('window.faults')
    expect(await faults.jsonValue()).toEqual([])
  } finally {
    await close()
  }
})
