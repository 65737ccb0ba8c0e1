import { expect, test } from 'vitest'
import { ITEM } from '../server/content/items'
import type { Fate, Passage } from '../src/platform/host/memory-network'
import { salesTo } from './support/buyer'
import { openWorld, type World } from './support/world'

const GOODS = { mallId: 185531, price: 20000 }
const BEANS = 60000
const [BUYER, OTHER] = [{ phone: '13800000001' }, { phone: '13800000002' }]

/** Whether the message belongs to an order or to the sales log. Other requests to the mall get through. */
const isPurchase = ({ url }: Passage) => new RegExp(`mall_item/(${GOODS.mallId}|mall_sale_log)`).test(url)

const fates: Fate[] = ['drop', 'cut', 12000, new Uint8Array([1])]
/** In each case, `fate` happens to the `nth` message of the purchase. In the first case nothing happens. */
const losses = [{ nth: 0, fate: undefined }, ...[1, 2, 3, 4].flatMap((nth) => fates.map((fate) => ({ nth, fate })))]

/** Applies a case of `losses`. The lobby is away until `awayUntil`; 0 when it stays. */
function lose(world: World, { nth, fate }: (typeof losses)[number], awayUntil: number): void {
  let passed = 0
  world.trouble = (passage) => {
    if (passage.url.includes(':6004') && world.clock.now() < awayUntil) return 'cut'
    return isPurchase(passage) && ++passed === nth ? fate : undefined
  }
  if (awayUntil) world.network.cut()
}

/** Lets time pass. The player only does what the screen asks of him, such as closing an alert. */
async function wait(world: World, ms: number): Promise<void> {
  const end = world.clock.now() + ms
  while (world.clock.now() < end) {
    await world.player.act()
    await world.run(500)
  }
}

test.each([
  ['there', 0, false],
  ['there, and another player comes', 0, true],
  ['away', 10000, false],
  ['away, and another player comes', 10000, true],
])('with the lobby %s: an order is carried out at most once, and only for its buyer', async (_, away, makesWay) => {
  for (const loss of losses) {
    const world = await openWorld()
    await world.login(BUYER)
    const { UID } = world.app.mySelf
    lose(world, loss, away && world.clock.now() + away)
    await world.run(1000)
    let answer = ''
    world.app.ServiceCenter.instance
      .getService('MallService')!
      .purchase(GOODS)
      .then(({ success, message }) => {
        answer = success ? 'sold' : message!
      })
    await wait(world, makesWay ? 4000 : 120000)
    if (makesWay) {
      await world.logout()
      await world.login(OTHER)
      await wait(world, 20000)
      expect(world.user.profile.beans).toBe(BEANS)
      await world.logout()
      await world.login(BUYER)
      await wait(world, 120000)
    }

    const sales = salesTo(world, UID).filter((id) => id === GOODS.mallId)
    expect(world.server.user(UID).profile.beans).toBe(BEANS - GOODS.price * sales.length)
    // After "sold" or "on its way" there must be a sale. After a failure there may be one.
    const isCertain = answer === 'sold' || /延迟到账/.test(answer)
    expect(isCertain ? [1] : [0, 1], `${loss.nth} ${loss.fate} ${answer}`).toContain(sales.length)
  }
})

test.each([
  ['in the app', false, false],
  ['while the line is lost', true, false],
  ['elsewhere, when another player has taken his place', false, true],
])('goods that are paid for %s come once, to the player who has ordered them', async (_, isLost, makesWay) => {
  const world = await openWorld()
  const { screen, server } = world
  await world.login(BUYER)
  // After five seconds the player has got the one free card of the day, which the sums below contain.
  await world.run(5000)
  const { user } = world
  world.app.ServiceCenter.instance.getService('MallService')!.purchase({ mallId: 155477 })
  await world.run(500)
  await screen.press('confirm_pay_btn')
  const page = screen.page!
  if (isLost) world.network.cut()
  if (makesWay) {
    page.close()
    await world.run(100)
    await screen.press('close_btn')
    await world.logout()
    await world.login(OTHER)
  }
  // An impatient player presses the page's button twice.
  for (let i = 0; i < 2; i++) server.backend.request({ method: 'POST', url: page.url })
  if (!makesWay) page.goTo('qzgame://paySuccessed')
  await wait(world, 30000)
  expect([user.itemCount(ITEM.wildCard), user.profile.gold]).toEqual([101, 0])
  expect(world.app.mySelf.getItemNum(ITEM.wildCard)).toBe(makesWay ? 1 : 101)
})
