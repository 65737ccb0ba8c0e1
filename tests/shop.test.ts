/*
 * Buys in the shop as a player does and compares what the app shows with what the back end has
 * booked. Most tests start with `inShop`, find a card by its name and press its button with
 * `tapBuy`; the payment then goes through `agree` when the balance suffices, or through
 * `payAtTill`. Time passes only as the world's clock is run, so each step is followed by a run
 * before anything is checked. Network failures are set through `world.trouble`, at the moment from
 * which they should count.
 */
import { expect, test } from 'vitest'
import itemIcons from '../assets/hall/fui/items'
import { GIVE } from '../server/content/grant'
import { ITEM, items } from '../server/content/items'
import { mallItem } from '../server/content/mall'
import type { UiList } from '../src/platform/ui/list'
import type { UiLoader } from '../src/platform/ui/loader'
import { loseAnswer, payAtTill, rewardsShown, takeRewards } from './support/buyer'
import { ROOM } from './support/seated'
import { openWorld, type World } from './support/world'

/**
 * The balance is set after the login and before the shop opens, so the shop starts with the right
 * amount. The last run gives the window time to appear.
 */
async function inShop(gold: number, tab = 'hpbean'): Promise<World> {
  const world = await openWorld()
  await world.login()
  world.user.change({ gold })
  world.app.AppEmbedModule.instance.openShop(tab)
  await world.run()
  return world
}

/**
 * Reads the list anew at each call, because the cards can change after a purchase or a change of
 * tab.
 */
const cards = ({ screen }: World) => (screen.find('listview_content') as UiList).items
/**
 * Takes the last card of that name if there are several. A name that isn't found gives undefined,
 * and the caller fails on it.
 */
const card = (world: World, name: string) => cards(world).findLast((each) => each.getChild('txt_name')?.text === name)!
const ribbonOf = (world: World, name: string) => card(world, name).getChild('txt_extra')?.text

async function tapBuy(world: World, name: string, taps = 1): Promise<void> {
  const button = card(world, name).getChild('btn_buy')
  world.app.driver.press(button)
  // The second tap goes to the button directly, because the first one may have opened something above it.
  if (taps > 1) button?.emit('click')
  await world.run(500)
}

async function agree(world: World): Promise<void> {
  await world.screen.press('btn_agree')
  await world.run()
}

/** The player's purchases, without the free items that the app claims by itself after a login. */
const salesOf = ({ server, user }: World) =>
  server.backend.accounts.get(user.id)!.goods.sales.filter(({ itemId }) => mallItem(itemId)?.price[0] !== 'free')

test('every item of the back end has its icon', () => {
  // Icons are filed under at least three digits: id 7 is looked up as "007", while an id of four
  // digits stays as it is. Comparing the filtered list with an empty one makes a failure name the
  // items without an icon.
  expect(items.filter(({ id }) => !itemIcons.items[String(id).padStart(3, '0')])).toEqual([])
})

test('coins for premium coin or for money, and premium coin: the player gets what the shop shows', async () => {
  const world = await inShop(60, 'wealth')
  const { screen, user } = world
  const before = user.profile.beans
  expect(ribbonOf(world, '120万金币')).toBe('首充双倍')
  await tapBuy(world, '120万金币', 2)
  await agree(world)
  expect([screen.message, rewardsShown(world)]).toEqual(['', ['120万 金币', '120万 加送金币']])
  // 1,200,000 coins and the same again as first-charge bonus make 2,400,000. The 60 premium coins
  // are used up and there is one sale, although the button was tapped twice.
  expect([user.profile.beans - before, user.profile.gold, salesOf(world).length]).toEqual([2400000, 0, 1])
  await screen.press('btn_ok')
  // The first-charge ribbon must go as soon as the bonus is used.
  expect(ribbonOf(world, '120万金币')).toBe('')

  await screen.pick('listview_category', 1)
  await tapBuy(world, '2880Z币', 2)
  await payAtTill(world)
  expect([rewardsShown(world), user.profile.gold]).toEqual([['2880 Z币'], 2880])
  await screen.press('btn_ok')

  // With no premium coin the next purchase has to go to the till, and with no coins the later
  // balance equals exactly what that purchase brought.
  user.change({ gold: 0, beans: 0 })
  user.changeVip({ level: 8, point: 100000 })
  await world.run(6000)
  await screen.pick('listview_category', 0)
  await tapBuy(world, '120万金币')
  await payAtTill(world)
  const [, forVip = ''] = rewardsShown(world)
  expect(rewardsShown(world)).toEqual(['120万 金币', expect.stringMatching(/万 贵族加送金币/)])
  // The extra for the player's level is read from the window, not fixed here. `parseFloat` takes
  // the leading number: a line starting with "12万" would give 12, times 10000, so 120,000 coins on
  // top of the 1,200,000.
  expect(user.profile.beans).toBe(1200000 + Number.parseFloat(forVip) * 10000)
  await screen.press('btn_ok')

  // Of three packs bought at once, only the first brings the first-charge bonus.
  user.change({ gold: 360 })
  await world.run(1000)
  const { buyMallItem } = await import('../src/hall/common/purchase')
  // Calls the purchase directly because of the count of three. The price is 3 * 120 = 360 premium
  // coins, the whole balance.
  buyMallItem({ mallId: 185102, exchangeCount: 3, showRewards: {} })
  await world.run(500)
  await agree(world)
  // 3 * 240万 gives the 720万, and the bonus is that of one pack, 240万. The slice leaves out what
  // may follow, since the player still has the level set above.
  expect(rewardsShown(world).slice(0, 2)).toEqual(['720万 金币', '240万 金币'])
  await screen.press('btn_ok')
  await screen.press('btn_back')
  expect(screen.shown.includes('ShopMainComp')).toEqual(false)
})

test('the cards fill the shop in a window of any width', async () => {
  const world = await inShop(0)
  // Returns the number of cards in the top row, and checks on the way that the right edge of the
  // last one meets the edge of the list, so no gap is left.
  const columns = () => {
    const row = cards(world).filter(({ y }) => y === 0)
    expect(row.at(-1)!.x + row.at(-1)!.width).toBeCloseTo(world.screen.find('listview_content')!.width)
    return row.length
  }
  // The second size is nearly as wide as the first but lower, and must still give four columns;
  // only the much wider window gives six.
  for (const [width, height, count] of [
    [1364, 768, 4],
    [1366, 650, 4],
    [2048, 768, 6],
  ] as const) {
    world.app.stage.setWindow(width, height)
    await world.run(50)
    expect(columns()).toBe(count)
  }
  // The hall's button names no tab.
  await world.screen.press('btn_back')
  await world.screen.press('btn_shop')
  // The window is still 2048 wide from the last round of the loop, so the reopened shop must have
  // six columns too.
  expect(columns()).toBe(6)
})

// Covers three ways to pay in one visit: money at the till, coins, and a video. The dialog for one
// item stays open after the rewards, which is why `leave` presses two buttons.
test('items are sold up to their limit, several by one payment, and one for a video', async () => {
  const world = await inShop(0, 'zbitem')
  const { screen, user } = world
  const more = async (times: number) => {
    for (let i = 0; i < times; i++) await screen.press('btn_add')
  }
  const leave = async () => {
    await screen.press('btn_ok')
    await screen.press('btn_close')
  }
  const before = user.itemCount(ITEM.superDouble)
  await tapBuy(world, '超级加倍卡')
  await more(2)
  // The dialog starts with one piece, so two presses make three, at 10 each.
  expect(screen.text('txt_price')).toBe('30')
  await screen.press('btn_buy')
  await payAtTill(world)
  expect(rewardsShown(world)).toEqual(['3 超级加倍卡'])
  // The player had no premium coin, so the till covers the whole price and nothing is left over.
  expect([user.itemCount(ITEM.superDouble) - before, user.profile.gold]).toEqual([3, 0])
  await leave()

  // Exactly enough for three pieces at 100,000 coins, so the balance must end at 0.
  user.change({ beans: 300000 })
  await tapBuy(world, '积分x2(时)')
  await more(2)
  // Three is the limit, so the button for more must be disabled at that count.
  expect(screen.find('btn_add')).toMatchObject({ enabled: false })
  await screen.press('btn_buy')
  await world.run()
  expect([rewardsShown(world), user.profile.beans]).toEqual([['3 积分x2(时)'], 0])
  await screen.press('btn_ok')
  // The dialog is still open after the purchase. Another try must be refused with a message, since
  // the limit is used up.
  await screen.press('btn_buy')
  expect(screen.toast).toBe('已达购买上限')
  await screen.press('btn_close')

  await tapBuy(world, '春生桃花（7天）')
  expect((screen.find('loader_item') as UiLoader).content).not.toBeNull()
  await screen.press('btn_close')

  // The first card is taken by its position, not by its name.
  world.app.driver.press(cards(world)[0]!.getChild('btn_buy'))
  await world.run(500)
  await screen.press('btn_buy')
  // Pressing the button only starts the video. The sale must not be booked yet; the reward comes
  // after the 8 seconds below.
  expect(salesOf(world).at(-1)?.itemId).not.toBe(185130)
  await world.run(8000)
  expect(rewardsShown(world)).toEqual(['1 记牌器'])
})

// Two failures in a row in the same world: first the purchase goes through but its answer is lost,
// then the lobby can't be reached when the order is given. The balance of 180 is just enough for
// one charge of 60 and one of 120, so a double charge would show.
test('a lost answer, and an order while the lobby is away, both end clearly and are charged once', async () => {
  const world = await inShop(180)
  const { screen, user, clock } = world
  await tapBuy(world, '120万金币')
  // Set after the dialog has opened and before the player agrees, so that it is the answer to the
  // purchase that gets lost.
  loseAnswer(world, /mall_item\/\d/)
  await agree(world)
  expect(screen.shown).toContain('WaitingComp')
  await clock.until(() => rewardsShown(world).length > 0, 60000)
  expect([rewardsShown(world), screen.toast]).toEqual([['120万 金币', '120万 加送金币'], ''])
  await takeRewards(world)
  // 180 - 60 = 120: charged once, although the app had to find out the result without the first
  // answer.
  expect([screen.isCovered, ribbonOf(world, '120万金币'), world.app.mySelf.zb]).toEqual([false, '', 120])

  await tapBuy(world, '240万金币')
  // For 8 seconds each new connection to the lobby's port fails too; without this the app could
  // reconnect at once after the cut below.
  const until = clock.now() + 8000
  world.trouble = ({ url }) => (url.includes(':6004') && clock.now() < until ? 'cut' : undefined)
  world.network.cut()
  await world.run(50)
  await screen.press('btn_agree')
  // The player must be told that the goods will come later, not be left waiting without a word.
  await clock.until(() => /延迟到账/.test(screen.toast), 10000)
  await world.player.reach('hall')
  await clock.until(() => rewardsShown(world).length > 0, 20000)
  expect(rewardsShown(world)).toEqual(['240万 金币', '240万 金币'])
  // Leaves time for a repeated order or a second reward window to show up before the sales are
  // counted.
  await world.run(20000)
  world.app.stage.emit('key', 'Escape')
  await world.run(500)
  // Two sales, and 180 - 60 - 120 = 0 premium coins.
  expect([salesOf(world).length, user.profile.gold, screen.isCovered]).toEqual([2, 0, false])
  expect(ribbonOf(world, '240万金币')).toBe('')

  // The lobby is back, but the mall doesn't answer yet.
  world.trouble = ({ url }) => (url.includes('mall') ? 5000 : undefined)
  world.network.cut()
  await world.run(2000)
  // Only 2 seconds have passed while the mall takes 5, so the card must show the extra without a
  // new answer from the mall.
  expect(card(world, '240万金币').getChild('txt_aristocrat_extra')?.visible).toBe(true)
})

test('the shop closes with the hall, and a small window sells coins at the table', async () => {
  const world = await inShop(60)
  await world.enterRoom(ROOM.doubling)
  expect(world.screen.shown).not.toContain('ShopMainComp')
  // The same call that opens the large shop in the hall must open the small window at a table.
  world.app.AppEmbedModule.instance.openShop('zb')
  await world.run()
  expect(world.screen.shown).toContain('ShopWinComp')
  await tapBuy(world, '120万金币')
  await agree(world)
  expect(rewardsShown(world)).toEqual(['120万 金币', '120万 加送金币'])

  // Only the lobby tells the balance of premium coin. It must be shown also if the room's news came before.
  await world.screen.press('btn_ok')
  await world.run(5000)
  // Holds back what the lobby sends by half a second and leaves the other direction alone, so the
  // room's news arrives first.
  world.trouble = ({ url, toServer }) => (url.includes(':6004') && !toServer ? 500 : undefined)
  world.user.change({ gold: 7 })
  await world.run()
  expect(world.screen.text('resources_list.zb')).toBe('7')
})

// Follows one chain of reward windows from an empty call to a last item. `closings` counts the
// event over the whole test, so the number at the end also covers the windows in between.
test('the reward window shows the last rewards, offers a second claim, and sends its closing event once', async () => {
  const world = await openWorld()
  await world.login()
  const { screen, app, user } = world
  const { TOVI } = await import('../src/sdk/core/service')
  const { createReward } = await import('../src/shell/common/rewards')
  const shell = app.AppEmbedModule.instance
  let closings = 0
  app.mvc.on('receive_reward_btn_click', () => closings++, world)
  // An amount of 0 stands for a call without rewards.
  const show = async (amount: number, options: object) => {
    shell.showReciveRewardsComp(amount ? [createReward(GIVE.GIVE_ITEM_TYPE_HB, 0, amount)] : [], {
      fromScene: '测试',
      ...options,
    })
    await world.run(300)
  }
  await show(0, {})
  // Without rewards no window opens, but the closing event must still be sent, so that whoever
  // waits for it can go on.
  expect([screen.find('btn_ok'), closings]).toEqual([null, 1])

  app.mySelf.tag.PT_USER_REGISTER_TIME_I = world.clock.now() / 1000 - 30 * 86400
  await show(100, { isFreeRewards: true })
  // Free rewards offer no second claim, even to a player registered 30 days ago.
  expect(screen.find('btn_recive')).toBeNull()
  // An empty call while a window is open must not disturb the next one, which replaces the 100
  // coins by 200.
  await show(0, {})
  await show(200, { isAds: true })
  expect(rewardsShown(world)).toEqual(['200 金币'])

  // The video can't be loaded.
  const service = TOVI.Service.instance()
  // Kept so that the real method can be put back after the failure.
  const { preloadAd } = service
  const { BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD_ERROR } = await import('../src/sdk/core/bridge-events')
  service.preloadAd = () => app.mvc.send(BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD_ERROR, { message: '无填充' } as never)
  await screen.press('btn_recive')
  await world.run(300)
  // The cover must be gone again, because the same button is pressed a second time below.
  expect([screen.toast, screen.isCovered]).toEqual(['广告播放出错：无填充', false])

  service.preloadAd = preloadAd
  const before = user.profile.beans
  await screen.press('btn_recive')
  await world.run(8000)
  expect([rewardsShown(world), user.profile.beans - before]).toEqual([['1万 金币'], 10000])
  shell.showRewards([createReward(GIVE.GIVE_ITEM_TYPE_ITEM, 2230, 1)], {}, '测试')
  await world.run(300)
  await screen.press('btn_ok')
  // One more closing than after the empty call at the start: the windows since then count as one.
  // The last item can be worn, so closing its window leads to the question whether to put it on.
  expect([closings, screen.message]).toEqual([2, expect.stringContaining('是否立即穿戴')])
})
