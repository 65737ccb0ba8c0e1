import { expect, test, vi } from 'vitest'
import { PopupSceneType } from '../src/framework/services/app-content-types'
import { buy, offered, payFor, salesTo, takeRewards, tap } from './buyer'
import { openWorld, type World } from './world'

const [BUYER, OTHER] = [{ phone: '13800000001' }, { phone: '13800000002' }]
const [FIRST, SECOND] = [155283, 155284]
const BEANS = 60000

/** What is given at the login doesn't matter here. */
const packsOf = (world: World, userId: number) => salesTo(world, userId).filter((id) => [FIRST, SECOND].includes(id))

async function atOffer(gold: number): Promise<World> {
  const world = await openWorld()
  await world.login(BUYER)
  world.user.change({ gold })
  await tap(world, 'DailySurprise')
  return world
}

test('quick taps buy once; who says no, or is refused, can buy afterwards', async () => {
  const world = await atOffer(1000)
  const { screen, user, app } = world
  await tap(world, 'item_1.btn_buy')
  expect(screen.message).toContain('60Z币')
  await tap(world, 'btn_refuse')
  expect([screen.message, screen.toast, packsOf(world, user.id)]).toEqual(['', '', []])

  await tap(world, 'item_1.btn_buy')
  user.change({ gold: 0 })
  await tap(world, 'btn_agree')
  expect([screen.toast, offered(world, 'item_1.btn_buy')]).toEqual(['余额不足', '6元'])

  user.change({ gold: 1000 })
  await world.run(500)
  await tap(world, 'item_1.btn_buy')
  world.trouble = ({ url, toServer }) => (toServer && url.includes('mall_item') ? 250 : undefined)
  await screen.press('btn_agree')
  for (const name of ['item_1', 'item_2']) app.driver.press(screen.find(`${name}.btn_buy`))
  await takeRewards(world)
  expect(screen.message).toBe('')
  expect([packsOf(world, user.id), app.late.mySelf.zb]).toEqual([[FIRST], 940])

  // Two windows that sell the same.
  const { buyMallItem } = await import('../src/hall/common/purchase')
  const orders = Promise.all([buyMallItem({ mallId: SECOND }), buyMallItem({ mallId: SECOND })])
  await world.run(500)
  await tap(world, 'btn_agree')
  expect([(await orders).map(Boolean), screen.message]).toEqual([[true, false], ''])
})

test('an answer that comes after a change of account is nothing to the next player', async () => {
  const world = await atOffer(60)
  const { screen, user: buyer } = world
  // No request waits for as long as a login takes, so the answer is held back inside the app.
  const mall = world.app.ServiceCenter.instance.getService('MallService')!
  const exchange = mall.exchange.bind(mall)
  let answer = () => {}
  vi.spyOn(mall, 'exchange').mockImplementationOnce(async (...order) => {
    const result = await exchange(...order)
    return new Promise((resolve) => {
      answer = () => resolve(result)
    })
  })
  await tap(world, 'item_1.btn_buy')
  await tap(world, 'btn_agree')
  await world.logout()
  await world.login(OTHER)
  answer()
  await world.run(500)
  expect([screen.shown, screen.toast, world.user.profile.beans]).toEqual([['HallMainComp'], '', BEANS])
  await tap(world, 'DailySurprise')
  expect([offered(world, 'item_1.btn_buy'), packsOf(world, buyer.id)]).toEqual(['6元', [FIRST]])
})

test('what was paid for is there, once, when the app was closed before it heard of it', async () => {
  const world = await atOffer(0)
  await payFor(world, 'item_1.btn_buy')
  await world.open()
  await world.login()
  await tap(world, 'DailySurprise')
  const { happybean, zb, UID } = world.app.late.mySelf
  expect([happybean, zb, packsOf(world, UID)]).toEqual([BEANS + 1800000, 0, [FIRST]])
  expect(offered(world, 'item_1.btn_buy')).toBe('(已购买)')
})

test('a chain goes on after a window that failed or was left in any way, and ends with a purchase', async () => {
  const world = await openWorld()
  await world.login()
  const { screen, app } = world
  const { FuiPackageManager } = await import('../src/framework/ui/fui-package-manager')
  const popups = app.ServiceCenter.instance.getService('PopupService')!
  for (const [i, popupName] of ['SuperSaverHpBean', 'InfinitePlay', 'DailySurprise', 'AdmissionGift'].entries())
    popups.addPopup({ popupName, popScene: PopupSceneType.PlayWin, popGroupId: -1, sortId: -i, isRewardsBreak: true })

  vi.spyOn(FuiPackageManager, 'ensurePackages').mockRejectedValueOnce(new Error('damaged'))
  popups.startPopup('playWin')
  await world.run(500)
  expect([screen.shown.at(-1), screen.toast]).toEqual(['InfinitePlayMainComp', '加载失败，请稍后重试'])
  screen.find('mask')!.emit('click', { stopPropagation() {} })
  world.user.change({ gold: 60 })
  await world.run(1000)
  await buy(world, 'item_1.btn_buy')
  await tap(world, 'btn_close')
  expect(screen.shown).toEqual(['HallMainComp'])
  expect(world.errors).toEqual([expect.stringContaining('actSuperSaverHpBean/Main: Error: damaged')])
})
