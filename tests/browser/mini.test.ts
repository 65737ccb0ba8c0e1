import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { buttonOf, giveCode, visit } from './visit'

const dist = join(import.meta.dirname, '..', '..', 'dist')

const codeIn = (folder: string): string =>
  readdirSync(join(dist, folder))
    .filter((name) => name.endsWith('.js'))
    .map((name) => readFileSync(join(dist, folder, name), 'utf8'))
    .join('\n')

test("the app's build holds none of the mini-game's screens", () => {
  const marks = ['miniHall', 'loadingMini', 'fui/miniRelief', 'comp_Member', 'mask_border', 'MiniSettingComp 失败']
  const found = (code: string) => marks.filter((mark) => code.includes(mark))
  expect([found(codeIn('assets')), found(codeIn('mini'))]).toEqual([[], marks])
})

/** Presses it if it is there: a hand doesn't wait for what has gone meanwhile. */
async function tryTo(page: Page, name: string | RegExp): Promise<boolean> {
  const box = await buttonOf(page, name).evaluateAll((all) => all[0]?.getBoundingClientRect().toJSON())
  if (box) await page.mouse.click(box.x + box.width / 2, box.y + box.height / 2)
  return !!box
}

async function playHand(page: Page): Promise<void> {
  await buttonOf(page, /^[♠♥♣♦●]/).waitFor()
  while (!(await buttonOf(page, '继续').count())) {
    await tryTo(page, (await tryTo(page, '提示')) ? '出牌' : /^(要不起|不加倍|进贡|还贡)$/)
    await page.waitForTimeout(50)
  }
  // Offers follow the result.
  do await page.waitForTimeout(1500)
  while (await tryTo(page, '关闭'))
}

test('a friend follows the copied link, the two play as partners, go on together and come back', async () => {
  const { page: first, backend } = await visit({ settings: { HASTE: 20 } })
  const address = first.url()
  await first.goto('about:blank')
  const errors: Error[] = []
  const arrive = async (url: string, phone: string) => {
    const page = await first
      .context()
      .browser()!
      .newPage({ viewport: first.viewportSize(), locale: 'zh-CN', permissions: ['clipboard-read', 'clipboard-write'] })
    page.on('pageerror', (error) => errors.push(error))
    await page.goto(url)
    await buttonOf(page, '同意并继续').click()
    await giveCode(page, backend, phone, 'click')
    await buttonOf(page, '同意').click()
    return page
  }

  const captain = await arrive(`${address}mini.html`, '13800000001')
  // The guide leads to the gifts of a first login, and they would lead to a table.
  await buttonOf(captain, /经典翻簇$/).click()
  await buttonOf(captain, /^马上开局/).waitFor()
  await captain.reload()
  for (const name of [/组队2V2/, '复制邀请链接']) await buttonOf(captain, name).click()
  await captain.getByText(/^链接已复制/).waitFor()
  const link = (await captain.evaluate(() => navigator.clipboard.readText())).split(' ').at(-1)!

  const friend = await arrive(link, '13800000002')
  await friend.getByText(/等待队长开始游戏/).waitFor()
  await buttonOf(captain, /^开始游戏/).click()
  await Promise.all([captain, friend].map(playHand))

  await buttonOf(friend, '继续').click()
  await buttonOf(captain, /^拒绝/).waitFor()
  await buttonOf(captain, '继续').click()
  for (const page of [captain, friend]) await buttonOf(page, '继续').waitFor({ state: 'hidden' })
  await Promise.all([captain, friend].map(playHand))

  await buttonOf(captain, '返回').click()
  for (const page of [captain, friend]) await buttonOf(page, /组队2V2/).waitFor()
  expect(errors).toEqual([])
}, 300_000)
