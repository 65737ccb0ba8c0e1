import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { buttonOf, giveCode, playHand, pressUntil, visit } from './visit'

const dist = join(import.meta.dirname, '..', '..', 'dist')

/** A small window, because each pixel costs time without a graphics card. */
const PHONE = { width: 844, height: 390 }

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

test('a friend follows the copied link, the two play as partners, go on together and come back', async () => {
  const { page: first, backend } = await visit({ settings: { HASTE: 50 } })
  const address = first.url()
  await first.goto('about:blank')
  const errors: Error[] = []
  const arrive = async (url: string, phone: string) => {
    const page = await first
      .context()
      .browser()!
      .newPage({ viewport: PHONE, locale: 'zh-CN', permissions: ['clipboard-read', 'clipboard-write'] })
    page.on('pageerror', (error) => errors.push(error))
    await page.goto(url)
    await buttonOf(page, '同意并继续').click()
    await giveCode(page, backend, phone, 'click')
    await buttonOf(page, '同意').click()
    return page
  }

  const captain = await arrive(`${address}mini.html`, '13800000001')
  // The guide for newcomers ends at the gifts of a first login, which would lead to a table. Reload to leave them out.
  await buttonOf(captain, /经典翻簇$/).click()
  await buttonOf(captain, /^马上开局/).waitFor()
  await captain.reload()
  await pressUntil(captain, /^链接已复制/, '组队2V2', '复制邀请链接')
  const link = (await captain.evaluate(() => navigator.clipboard.readText())).split(' ').at(-1)!

  const friend = await arrive(link, '13800000002')
  await friend.getByText(/等待队长开始游戏/).waitFor()
  await Promise.all([playHand(captain, '^开始游戏'), playHand(friend)])
  await Promise.all([playHand(friend, '^继续$'), pressUntil(captain, /^拒绝/).then(() => playHand(captain, '^继续$'))])

  await pressUntil(captain, /^快速开始/, '^返回$')
  await pressUntil(friend, /^快速开始/)
  expect(errors).toEqual([])
}, 300_000)
