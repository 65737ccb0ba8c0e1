/*
 * Plays purchases through in a simulated world and compares what the player sees, such as price
 * labels, questions and toasts, with what was sold and what his balances hold. A test logs a
 * player in, presses buttons by name and lets time pass in between. Through world.trouble, mocked
 * methods or a cut connection it delays or breaks a chosen step. Such trouble has to be in place
 * before the press that it should hit, and sales are read only after the pending work has had time
 * to finish.
 */
import { expect, test, vi } from 'vitest'
import { PopupSceneType } from '../src/framework/services/app-content-types'
import { buy, offered, payFor, salesTo, takeRewards } from './support/buyer'
import { tap, troubleOnce } from './support/steps'
import { openWorld, type World } from './support/world'

const [BUYER, OTHER] = [{ phone: '13800000001' }, { phone: '13800000002' }]
/**
 * FIRST is what btn_buy_1 sells. SECOND is listed too, so that a stray order for it would show up
 * in packsOf.
 */
const [FIRST, SECOND] = [155283, 155284]
const FOR_COINS = { id: 185531, price: 20000 }
const ONCE_MORE = 185419
/**
 * The coins of a player who has bought nothing. Expected balances are written as this plus what a
 * purchase brings.
 */
const BEANS = 60000

/** The packs that the mall has sold to the player, without what everybody gets at the login. */
const packsOf = (world: World, userId: number) => salesTo(world, userId).filter((id) => [FIRST, SECOND].includes(id))

/** Opens the daily surprise, with `gold` premium coin in the balance. */
async function atOffer(gold: number): Promise<World> {
  // The login comes before the change of the balance, because world.user is the player who is
  // logged in at the moment.
  const world = await openWorld()
  await world.login(BUYER)
  world.user.change({ gold })
  await tap(world, 'DailySurprise')
  return world
}

test('quick taps buy once, and after a refusal by the player or the mall the item can still be bought', async () => {
  const world = await atOffer(1000)
  const { screen, user, app } = world
  await tap(world, 'btn_buy_1')
  expect(screen.message).toContain('60Z币')
  await tap(world, 'btn_refuse')
  expect([screen.message, screen.toast, packsOf(world, user.id)]).toEqual(['', '', []])

  // The balance drops to zero between the question and the answer, so this time it is the mall
  // that refuses. The label must go back to the price afterwards.
  await tap(world, 'btn_buy_1')
  user.change({ gold: 0 })
  await tap(world, 'btn_agree')
  expect([screen.toast, offered(world, 'btn_buy_1')]).toEqual(['余额不足', '6元'])

  user.change({ gold: 1000 })
  await world.run(500)
  await tap(world, 'btn_buy_1')
  // Holds each order back for 250 ms on its way to the server, so the first one is still under way
  // when the two buttons below are pressed.
  world.trouble = ({ url, toServer }) => (toServer && url.includes('mall_item') ? 250 : undefined)
  await screen.press('btn_agree')
  for (const name of ['btn_buy_1', 'btn_buy_2']) app.driver.press(screen.find(name))
  await takeRewards(world)
  expect(screen.message).toBe('')
  // Only the first pack was sold, and it was paid for once: 1000 - 60 = 940.
  expect([packsOf(world, user.id), app.mySelf.zb]).toEqual([[FIRST], 940])

  // When the player cancels the waiting for an order, he can order again at once.
  user.change({ gold: 0 })
  await world.run()
  world.trouble = ({ kind, url }) => (kind === 'reply' && url.includes('batch/basic') ? 4500 : undefined)
  await tap(world, 'btn_buy_2')
  // The answer takes 4500 ms, so after 2500 ms the app is still waiting and offers the button to
  // cancel.
  await world.run(2500)
  await screen.press('btn_cancle')
  world.trouble = null
  await tap(world, 'btn_buy_2', 'close_btn')

  // Two windows order the same item for coins at once. No question is asked for coins, and only one order may go out.
  const { buyMallItem } = await import('../src/hall/common/purchase')
  const { beans } = user.profile
  // Both calls start before either is awaited, so the second meets the first while that is still
  // running. It must come back with a falsy result, and the coins must fall by 20000, not 40000.
  const orders = Promise.all([buyMallItem({ mallId: FOR_COINS.id }), buyMallItem({ mallId: FOR_COINS.id })])
  await world.run(500)
  expect([(await orders).map(Boolean), beans - user.profile.beans]).toEqual([[true, false], FOR_COINS.price])
})

test('a pack stays sold when late counters come that do not know of the sale yet', async () => {
  const world = await openWorld()
  // Set before the login, so the first counters that the app asks for arrive 4.5 seconds late,
  // with the state from before the sale.
  troubleOnce(world, ({ kind, url }) => kind === 'reply' && url.includes('batch/basic'), 4500)
  await world.login(BUYER)
  world.user.change({ gold: 1000 })
  await tap(world, 'DailySurprise')
  await buy(world, 'btn_buy_1')
  expect(offered(world, 'btn_buy_1')).toBe('(已购买)')
})

test('再领一次 is offered only while the player may still claim it', async () => {
  const { app, screen, run } = await atOffer(0)
  const { coinsReward } = await import('../src/shell/common/rewards')
  Object.assign(app.mySelf.tag, {
    PT_USER_MAXPAY_YT_O: 0,
    PT_USER_REGISTER_TIME_I: 30,
    PT_USER_TOTALPAY_HT_1D_D_O: 0,
  })
  // Shows the reward window anew on each call, so the second answer reflects the limit that was
  // used up in between.
  const isOffered = async () => {
    app.AppEmbedModule.instance.showReciveRewardsComp([coinsReward(1000)], { isAds: true })
    await run(1000)
    return !!screen.find('btn_recive')
  }
  expect(await isOffered()).toBe(true)
  app.ServiceCenter.instance.getService('MallService')!.decreaseAllLimitTimes(ONCE_MORE, 99)
  expect(await isOffered()).toBe(false)
})

test('the answer to an order does not reach another player who has logged in meanwhile', async () => {
  const world = await atOffer(60)
  const { screen, user: buyer } = world
  // No request waits for as long as a login takes, so the answer is held back inside the app.
  const mall = world.app.ServiceCenter.instance.getService('MallService')!
  // Keeps the real method before the spy takes its place. Without this the mock would call itself
  // for ever.
  const exchange = mall.exchange.bind(mall)
  let answer = () => {}
  // The order is really carried out, and only its result is kept back until answer() is called.
  // Orders for other items pass straight through.
  vi.spyOn(mall, 'exchange').mockImplementation(async (order, option) => {
    const result = await exchange(order, option)
    if (order.mallId !== FIRST) return result
    return new Promise((resolve) => {
      answer = () => resolve(result)
    })
  })
  await tap(world, 'btn_buy_1')
  await tap(world, 'btn_agree')
  await world.logout()
  await world.login(OTHER)
  answer()
  await world.run(500)
  // The second player sees the bare hall and has just his starting coins. Below, the pack is still
  // for sale to him, while the sale stays with the buyer.
  expect([screen.shown, screen.toast, world.user.profile.beans]).toEqual([['HallMainComp'], '', BEANS])
  await tap(world, 'DailySurprise')
  expect([offered(world, 'btn_buy_1'), packsOf(world, buyer.id)]).toEqual(['6元', [FIRST]])
})

test('goods are there, once, after a restart, when the app was closed before it heard of the payment', async () => {
  const world = await atOffer(0)
  // The function that payFor returns, which would bring the player back from the till, is not
  // called. So the app is restarted without having heard of the payment.
  await payFor(world, 'btn_buy_1')
  await world.open()
  await world.login()
  await tap(world, 'DailySurprise')
  const { happybean, zb, UID } = world.app.mySelf
  expect([happybean, zb, packsOf(world, UID)]).toEqual([BEANS + 1800000, 0, [FIRST]])
  expect(offered(world, 'btn_buy_1')).toBe('(已购买)')
})

test('a chain of popups goes on after a window that fails or is closed, and ends with a purchase', async () => {
  const world = await openWorld()
  await world.login()
  const { screen, app } = world
  const { FuiPackageManager } = await import('../src/framework/ui/fui-package-manager')
  const popups = app.ServiceCenter.instance.getService('PopupService')!
  // The falling sortId makes the popups come in the order of this list: 0, -1, -2, -3.
  for (const [i, popupName] of ['SuperSaverHpBean', 'InfinitePlay', 'DailySurprise', 'AdmissionGift'].entries())
    popups.addPopup({ popupName, popScene: PopupSceneType.PlayWin, popGroupId: -1, sortId: -i, isRewardsBreak: true })

  // Only the first load fails, which is that of SuperSaverHpBean. The chain has to report it and
  // go on to InfinitePlay.
  vi.spyOn(FuiPackageManager, 'ensurePackages').mockRejectedValueOnce(new Error('damaged'))
  popups.startPopup('playWin')
  await world.run(500)
  expect([screen.shown.at(-1), screen.toast]).toEqual(['InfinitePlayMainComp', '加载失败，请稍后重试'])
  screen.find('mask')!.emit('click', { stopPropagation() {} })
  world.user.change({ gold: 60 })
  await world.run(1000)
  await buy(world, 'btn_buy_1')
  await tap(world, 'btn_close')
  // AdmissionGift, the fourth popup, must not come any more, since the purchase in DailySurprise
  // has ended the chain.
  expect(screen.shown).toEqual(['HallMainComp'])
  expect(world.errors.splice(0)).toEqual([expect.stringContaining('actSuperSaverHpBean/Main: Error: damaged')])
})

/** The player pays at the till, and the app loses its connection and logs in again before he comes back from there. */
async function payOverReconnect(world: World, button: string): Promise<void> {
  const comeBack = await payFor(world, button)
  const activity = () => world.app.ServiceCenter.instance.getService('ActivityService')!.getActivity('MonthCard')
  // A new login creates new activity objects. So a change of this object tells that the app has
  // connected again, and only then may the player come back from the till.
  const before = activity()
  world.network.cut()
  await world.clock.until(() => activity() !== before, 30000)
  await world.run(1000)
  comeBack()
  await takeRewards(world)
}

test('an offer that is paid while the connection is lost arrives and is counted once', async () => {
  const world = await openWorld()
  await world.login()
  const { screen, user } = world
  await tap(world, 'list.NewFirstRecharge.btn')
  await payOverReconnect(world, 'btn_buy')
  expect([user.profile.beans, offered(world, 'btn_claim')]).toEqual([BEANS + 1200000, '(明日再来)'])
  await tap(world, 'btn_close')

  await tap(world, 'list.MonthCard.btn')
  await payOverReconnect(world, 'item_1.btn_buy')
  await takeRewards(world)
  // The month card adds 800000 coins to the 1200000 from before. They come with two reward
  // windows, one closed in payOverReconnect and one here.
  expect([user.profile.beans, offered(world, 'item_1.btn_buy')]).toEqual([BEANS + 2000000, '3元续费'])
  await tap(world, 'btn_close')

  await tap(world, 'list.InfinitePlay.btn')
  await payOverReconnect(world, 'btn_buy_1')
  // A purchase that was counted twice would show 2/3, and gold that was paid in but not spent
  // would leave a balance above 0.
  expect([screen.text('limit_1'), user.profile.gold]).toEqual(['1/3', 0])
})

test('after a logout, no window opens that was still loading, and nobody is sent into a room', async () => {
  const world = await openWorld()
  await world.login()
  const { screen, app } = world
  const { FuiPackageManager } = await import('../src/framework/ui/fui-package-manager')
  const { UrlJumper } = await import('../src/shell/start/url-jumper')
  const show = (name: string) => app.ServiceCenter.instance.getService('ActivityService')!.getActivity(name)!.show()
  const load = FuiPackageManager.ensurePackages.bind(FuiPackageManager)
  for (const name of ['DailySurprise', 'CurrencyUpdate']) {
    // Holds the first load of the window for three seconds. The logout falls into that time, and
    // the run of four seconds afterwards lets the load finish without a player.
    vi.spyOn(FuiPackageManager, 'ensurePackages').mockImplementationOnce(async (packs) => {
      await new Promise<void>((resolve) => world.clock.setTimeout(resolve, 3000))
      return load(packs)
    })
    show(name)
    await world.logout()
    await world.run(4000)
    expect(screen.shown.join()).not.toContain(name)
    await world.login()
  }

  world.user.change({ beans: 200000 })
  show('EightWilds')
  await world.run(1000)
  await tap(world, 'comp_item_1.btn_todo')
  await tap(world, 'btn_buy')
  expect(screen.shown.at(-1)).toBe('ReceiveRewardsComp')
  // The spy only watches. Logging out while the reward window is open must not set off the jump
  // that would follow it.
  const jump = vi.spyOn(UrlJumper, 'jump')
  await world.logout()
  await world.run(1000)
  expect(jump.mock.calls).toEqual([])
})
