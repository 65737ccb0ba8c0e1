/*
 * Plays the client against a test server and checks what packs, gifts and offers show, cost and
 * bring. A test opens its own world, sets coins, tags or network trouble there, lets the world's
 * clock run, and then compares texts, logged events, sales and balances. Popups must be switched
 * on before the login that is to open them, and the clock has to move after an action before its
 * result can be read. `withPopups` and `loseHand` lead to the two states that more than one test
 * starts from: an uncovered hall, and a hand just lost.
 */
import { expect, test } from 'vitest'
import { ITEM } from '../server/content/items'
import { MallPriceType } from '../src/framework/services/mall-enums'
import type { UiText } from '../src/platform/ui/text'
import { dayStart } from '../src/sdk/http/calendar'
import { buy, offered, payFor, salesTo, takeRewards } from './support/buyer'
import { playUntil, ROOM } from './support/seated'
import { StagedHand } from './support/staged-hand'
import { heardEvents, tap } from './support/steps'
import { openWorld, type World } from './support/world'

const { ZB } = MallPriceType
const DAY = 86400000
/**
 * Coins that a hand at `ROOM.doubling` takes besides its result. Both tests that lose a hand there
 * subtract it together with the loss to arrive at the exact balance.
 */
const FEE = 100

const top = ({ screen }: World) => screen.shown.at(-1)
const texts = ({ screen }: World, ...names: string[]) => names.map(screen.text)

/** Logs in with popups on, and closes the one that the login has opened. */
async function withPopups(): Promise<World> {
  const world = await openWorld()
  world.offerPopups()
  await world.login()
  await world.run(1000)
  // The hall itself must not be disposed, hence the check. A single window is closed, so a test
  // that needs an uncovered hall relies on the login opening no more than one.
  if (top(world) !== 'HallMainComp') world.screen.top!.dispose()
  return world
}

test('the daily surprise sells packs singly or together, anew each day, and dearer ones to who pays more', async () => {
  const world = await openWorld()
  await world.login()
  const { screen, user } = world
  const last = await heardEvents()
  // A function, because the labels are read again after each purchase. The brackets in the results
  // come from `offered` and mark a button that can't be used; they are not part of the label.
  const buttons = () => ['btn_buy_1', 'btn_buy_2', 'btn_total_buy'].map((name) => offered(world, name))
  // Just enough for both purchases below: 12元 takes 120 and 38元 takes 380, so 500 - 120 - 380
  // leaves the 0 that is checked after them.
  user.change({ gold: 500 })
  await tap(world, 'DailySurprise')
  expect(texts(world, 'txt_count_2', 'txt_rate_2', 'txt_price_2', 'reward_item_2_1')).toEqual([
    '420万金币',
    '超值175%',
    '价值21元',
    'x4',
  ])
  expect(last('c_popup_daily_surprise_dialog')).toEqual({
    gift_price_list: '60+120+300+380',
    open_scenes: '大厅轮播广告页',
  })
  await tap(world, 'btn_rule')
  expect(screen.message).toContain('每天限制购买1次')
  await tap(world, 'bg.btn_close')

  await buy(world, 'btn_buy_2')
  expect(buttons()).toEqual(['6元', '(已购买)', '(38元购买所有礼包)'])
  expect(last('c_click_mall_item')).toMatchObject({
    buy_scenes: '每日惊喜',
    cost_item_id: 155284,
    mall_item_price: 120,
  })

  // The server also refuses all packs together after a single one.
  const all = world.app.ServiceCenter.instance.getService('MallService')!.exchange({ mallId: 185323, priceType: ZB })
  // The promise is awaited only after the world has run, which gives the request time to be
  // answered. The refusal arrives as a resolved value with a message, not as an exception.
  await world.run(500)
  expect((await all).message).toBe('今日已购买其它礼包')

  // Midnight comes while he is logged in.
  await world.sleepUntil(dayStart(world.clock.now(), 1) - 30000)
  await world.run(40000)
  expect(buttons()).toEqual(['6元', '12元', '38元购买所有礼包'])
  await buy(world, 'btn_total_buy')
  expect(buttons()).toEqual(['(已购买)', '(已购买)', '(已打包购买所有礼包)'])
  // The sum lists the coins by origin: 60000 that the player has besides, 420万 from the pack
  // bought alone, and 18000000 from the purchase of all packs.
  expect([user.profile.gold, user.profile.beans]).toEqual([0, 60000 + 4200000 + 18000000])

  await tap(world, 'btn_close')
  // The tag moves the offer up a step: 6元, 12元 and 38元 give way to 12元, 30元 and 80元 when the popup
  // is opened anew.
  Object.assign(world.app.mySelf.tag, { PT_USER_MAXPAY_YT_O: 60 })
  const surprise = world.app.ServiceCenter.instance.getService('ActivityService')!.getActivity('DailySurprise')!
  surprise.triggerPopup('supplement', { roomId: ROOM.plain })
  await world.run()
  expect(buttons()).toEqual(['12元', '30元', '80元购买所有礼包'])
  await tap(world, 'btn_buy_2')
  expect(last('c_click_mall_item')).toMatchObject({ mall_item_price: 300, room_id: 0, room_name: '' })
})

test('a new player is shown his gifts and sent to a table, and gets coins there when he is short', async () => {
  const world = await openWorld()
  world.offerPopups()
  world.welcomeNewcomers()
  await world.login()
  await world.run(500)
  const { screen, user } = world
  expect([top(world), screen.text('txt_count')]).toEqual(['NewUserSupplementRegistComp', '3局'])
  expect(user.itemCount(ITEM.superDouble)).toBe(2)
  expect(screen.text('btn_goto')).toMatch(/^马上开局（[78]s）$/)
  // Nothing is tapped here. The eight seconds let the countdown run out, and that alone has to
  // bring the player to the table.
  await world.run(8000)
  await world.player.reach('table')

  const { beans } = user.profile
  const popups = world.app.ServiceCenter.instance.getService('PopupService')!
  popups.startPopup('supplement', { minScore: 360000 })
  await world.run(1500)
  expect(texts(world, 'card.count', 'btn_ok')).toEqual(['360000金币', '确定(5s)'])
  expect((screen.find('txt_left_times') as UiText).shownText).toBe('还可补充2次')
  await world.run(5000)
  expect([screen.shown.join(), world.place]).toEqual([expect.not.stringContaining('NewUser'), 'table'])
  expect(user.profile.beans).toBeGreaterThan(beans + 350000)

  // A claim that fails uses up no supplement, and its window closes all the same.
  world.trouble = ({ url, toServer }) => (toServer && url.includes('mall_item/155366') ? 'cut' : undefined)
  // The claim is cut on its way to the server, so the mall never gets it. Other traffic passes,
  // because the function returns undefined for it.
  popups.startPopup('supplement', { minScore: 360000 })
  await world.run(3500)
  expect([top(world), screen.toast]).toEqual(['NewUserSupplementMainComp', '网络异常，结果请以实际到账为准'])
  await world.run(6000)
  expect(screen.shown.join()).not.toContain('NewUser')
  popups.startPopup('supplement', { minScore: 360001 })
  await world.run(500)
  expect(user.itemCount(ITEM.supplement)).toEqual(2)
})

test('a player too poor for a room is offered a supplement, then the special price, then a larger pack', async () => {
  const world = await withPopups()
  const { user, app } = world
  const last = await heardEvents()
  const knock = async (room: number) => {
    user.change({ beans: 5000 })
    await world.run(500)
    await world.screen.pick('list_room_type', room)
    await world.run(1500)
  }
  await tap(world, 'btn_game_1')

  // The player presses OK before the lobby has answered.
  user.change({ beans: 5000 })
  await world.run(500)
  // Only messages from the lobby are held, for 1800 ms. OK is pressed after 1000 ms, about 800 ms
  // before the answer can arrive.
  world.trouble = ({ url, toServer }) => (!toServer && url.includes(':6004') ? 1800 : undefined)
  await world.screen.pick('list_room_type', 2)
  await world.run(1000)
  world.trouble = null
  await world.screen.press('btn_ok')
  await world.player.reach('table')
  expect([user.itemCount(ITEM.supplement), app.roomCtrl.scoreMin]).toEqual([2, 200000])
  // With the remaining two supplements gone, the next visit to a room has to lead to the special
  // price instead.
  user.take(ITEM.supplement, 2)
  app.roomCtrl.exit()
  await world.player.reach('hall')
  await world.run(1500)
  while (top(world) !== 'HallMainComp') await tap(world, 'btn_close')

  await knock(2)
  expect(texts(world, 'card.text_getnum', 'txt_discount', 'btn_buy')).toEqual(['60万', '超值300%', '1元购买'])
  ;(await payFor(world, 'btn_buy'))()
  await takeRewards(world)
  // 5000 from `knock` plus 60万 make 605000. Premium coin is 0 because what the payment brought was
  // spent on the pack.
  expect([top(world), user.profile.beans, user.profile.gold]).toEqual(['HallMainComp', 605000, 0])

  await knock(3)
  expect(texts(world, 'txt_num', 'item_1.txt_count', 'item_1.txt_rate')).toEqual(['200万', '350.40万金币', '超值146%'])
  expect(last('c_popup_entrance_gift_dialog')).toMatchObject({ gift_price_list: '12+30+60', room_id: 2180014 })
  user.change({ gold: 300 })
  await world.run(500)
  await buy(world, 'item_2.btn_buy')
  expect([top(world), salesTo(world, user.id).at(-1)]).toEqual(['HallMainComp', 155262])
})

test('after a supplement that fails the player stays in the hall, and can try again', async () => {
  const world = await withPopups()
  const { user, screen } = world
  await tap(world, 'btn_game_1')
  user.change({ beans: 5000 })
  await world.run(500)
  world.trouble = ({ url, toServer }) => (toServer && url.includes('mall_item/155366') ? 'cut' : undefined)
  await screen.pick('list_room_type', 2)
  // The window must be seen open first. The next wait is for its absence, which would be true at
  // once if it had not appeared yet.
  await world.clock.until(() => top(world) === 'NewUserSupplementMainComp')
  await world.clock.until(() => !screen.shown.includes('NewUserSupplementMainComp'), 20000)
  await world.run(2000)
  expect(top(world)).toBe('HallMainComp')
  world.trouble = null
  await screen.pick('list_room_type', 2)
  await world.player.reach('table')
  expect(user.itemCount(ITEM.supplement)).toBe(2)
})

test('the special price is in the hall for as long as the player has no premium coin', async () => {
  const world = await openWorld()
  await world.login()
  await world.sleepUntil(world.clock.now() + 4 * DAY)
  await world.logout()
  await world.login()
  await tap(world, 'list.SuperSaverHpBean.btn')
  expect(top(world)).toBe('SuperSaverHpBeanMainComp')
  await tap(world, 'btn_close')

  // Shown as a page inside another window, the offer stays visible after it was bought.
  const activity = world.app.ServiceCenter.instance.getService('ActivityService')!.getActivity('SuperSaverHpBean')!
  const page = activity.createActivityComp({})
  await world.run(500)
  world.app.uiRoot()!.addChild((await page)!)
  await world.run(1000)
  ;(await payFor(world, 'btn_buy'))()
  await takeRewards(world)
  expect([offered(world, 'btn_buy'), world.screen.find('btn_close')]).toEqual(['(已购买)', null])
  await world.sleepUntil(dayStart(world.clock.now(), 1) - 30000)
  // Stops exactly at midnight, 30 seconds after the sleep has ended, so the offer must return with
  // the new day and not some time later.
  await world.run(30000)
  expect(offered(world, 'btn_buy')).toBe('1元购买')

  world.user.change({ gold: 1 })
  await world.run(500)
  expect(world.screen.find('list.SuperSaverHpBean.btn')).toBeNull()
})

/** The player loses a hand in which both opponents finish first. Gives the coins that he has lost. */
async function loseHand(world: World, beans: number): Promise<number> {
  const hand = await StagedHand.sitDown(world, ROOM.doubling, beans)
  // The first hand is the player's. Chairs 1 and 3 hold one card each and are out after a single
  // play, while ♠3 ♠4 can't leave the player's hand in one turn.
  hand.deal({ hands: ['♠3 ♠4', '♠5', '♦3 ♦4', '♠A'], leader: 1 })
  const table = world.tableOf(world.user.id)!
  table.pace.think = 300
  // Four bombs are entered in the hand rather than played: they make the loss heavy without
  // needing the cards.
  table.current!.bombs = 4
  await playUntil(world, () => world.table.ends.length)
  await world.run(6000)
  const { playerData, myChairId } = world.table.ends[0]!
  // A loss is negative in the server's result, so the sign is turned: a score of -36000 gives
  // 36000.
  return -playerData[myChairId]!.score
}

test('a heavy loss brings the offer of a rebate, once', async () => {
  const world = await withPopups()
  world.user.change({ gold: 30 })
  const lost = await loseHand(world, 100000)
  // Both texts follow from the loss. With 36000 lost, for instance, they read 3.6万 and 返利25.0倍,
  // since 900000 / 36000 is 25.
  expect(texts(world, 'text_losingnum', 'text_multiple', 'btn_buy')).toEqual([
    `${lost / 10000}万`,
    `返利${(900000 / lost).toFixed(1)}倍`,
    '3元购买',
  ])
  await buy(world, 'btn_buy')
  expect(world.user.profile.beans).toBe(100000 - FEE - lost + 900000)
  world.app.ServiceCenter.instance.getService('PopupService')!.startPopup('playLose')
  await world.run(500)
  expect(world.screen.shown.join()).toEqual(expect.not.stringContaining('GreatRebate'))
})

test('a pass is bought, counts down, and tops up the coins when a loss has left too few for the room', async () => {
  const world = await withPopups()
  const { screen, user } = world
  user.change({ gold: 60 })
  await tap(world, 'list.InfinitePlay.btn')
  expect(texts(world, 'replenish_count_1', 'limit_1', 'left_time_1', 'btn_buy_1.price_1')).toEqual([
    '16万',
    '0/3',
    '',
    '原价:12元',
  ])
  await buy(world, 'btn_buy_1')
  expect(texts(world, 'limit_1', 'left_time_1')).toEqual(['1/3', expect.stringMatching(/^剩余(1天0时|23时:59分)$/)])
  await tap(world, 'btn_close')

  const lost = await loseHand(world, 19000)
  expect([top(world), screen.text('card.count')]).toEqual(['InfinitePlayReplenishComp', '160000金币'])
  // The pass adds its 160000 to what the loss has left. With 10000 lost, that is 19000 - 100 -
  // 10000 + 160000 = 168900.
  expect(user.profile.beans).toBe(19000 - FEE - lost + 160000)
  await tap(world, 'btn_ok')
  expect(screen.shown.join()).toEqual(expect.not.stringMatching(/Infinite|Rebate/))
})
