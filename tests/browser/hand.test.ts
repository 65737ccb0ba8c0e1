/*
 * Plays one hand in a real browser, from the login to the result, by touch alone. Two helpers
 * carry the test: `tap` touches a button if it is there, and `until` repeats an action until a
 * certain button appears. Errors of the page are collected from the start and checked at the end.
 */
import { expect, test } from 'vitest'
import { visit } from './visit'

const FULL_HAND = 27

test('a new player starts from the hall and plays a hand with his fingers, to the result', async () => {
  const { page, logIn } = await visit({ hasTouch: true, settings: { HASTE: 20 } })
  const errors: Error[] = []
  page.on('pageerror', (error) => errors.push(error))

  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
  // A card is a button whose name begins with its suit, or with a dot.
  const cards = button(/^[♠♥♣♦●]/)

  /**
   * Taps the last button of a name, and returns whether there is one. Playwright's own `tap` would wait for a button
   * that has disappeared.
   */
  async function tap(name: string | RegExp): Promise<boolean> {
    // `evaluateAll` takes the buttons that exist at this moment and doesn't wait, so a missing one
    // gives undefined.
    const box = await button(name).evaluateAll((all) => all.at(-1)?.getBoundingClientRect().toJSON())
    if (box) await page.touchscreen.tap(box.x + box.width / 2, box.y + box.height / 2)
    return !!box
  }

  async function until(name: string, act: () => Promise<unknown>): Promise<void> {
    while ((await button(name).count()) === 0) {
      await act()
      await page.waitForTimeout(50)
    }
  }

  await logIn()
  await until('菜单', () => tap(/^马上开局/))
  await expect.poll(() => cards.count(), { timeout: 30_000 }).toBe(FULL_HAND)

  let fewest = FULL_HAND
  await until('继续', async () => {
    // If there is a hint, takes it and plays those cards. Otherwise passes or declines to double,
    // whichever is offered. If it isn't his turn, nothing is touched.
    await tap((await tap('提示')) ? '出牌' : /^(要不起|不加倍)$/)
    expect(await button('取消托管').count(), 'the table plays for him').toBe(0)
    // Notes the lowest count on the way, because the number of cards at the end wouldn't prove
    // that he had played any.
    fewest = Math.min(fewest, await cards.count())
  })
  expect(fewest).toBeLessThan(FULL_HAND)
  await page.getByText('队友', { exact: true }).filter({ visible: true }).waitFor()
  expect(errors).toEqual([])
}, 180_000)
