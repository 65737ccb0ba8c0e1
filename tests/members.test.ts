/*
 * Checks what players buy and claim over several days: the first recharge with its three days, the
 * week card that follows it, and the month cards. begin() logs a player in and returns helpers
 * that share one world. A test moves the clock, presses buttons and compares the rewards shown
 * with what the account has gained. gained() measures from its last call, so the order of the
 * calls counts. Many tests let midnight come or an answer fail, because the payments hang on the
 * day and on the server's replies.
 */
import { expect, test, vi } from 'vitest'
import { card, item } from '../server/content/grant'
import { ITEM } from '../server/content/items'
import { WEEK_CARD } from '../server/content/month-cards'
import { give } from '../server/http/gifts'
import type { UiButton } from '../src/platform/ui/button'
import type { UiComponent } from '../src/platform/ui/component'
import type { UiList } from '../src/platform/ui/list'
import type { UiText } from '../src/platform/ui/text'
import { dayStart } from '../src/sdk/http/calendar'
import { answerOtherwise, heardEvents, troubleOnce } from './support/steps'
import { openWorld, type World } from './support/world'

const [BUYER, OTHER] = [{ phone: '13800000001' }, { phone: '13800000002' }]
const FIRST_RECHARGE = 'list.NewFirstRecharge.btn'
const MONTH_CARDS = 'list.MonthCard.btn'
const HOUR = 3600000
const [WEEKLY, MONTH_CARD] = [154025, 154026]
const FIRST_RECHARGE_DAYS = 2108227422

/** Opens a world with a player in the hall who has premium coin. */
async function begin({ popups = false } = {}) {
  const world = await openWorld()
  if (popups) world.offerPopups()
  await world.login(BUYER)
  const { user, clock } = world
  // Prices are paid from these 1000, ten for each yuan: 940 are left after the 6元 offer, 880 after
  // the one for 12元.
  user.add('gold', 1000)
  await world.run(500)
  // The service is asked for at each call, so the helper still finds the right activity after
  // world.open().
  const activity = (name: string) => world.app.ServiceCenter.instance.getService('ActivityService')!.getActivity(name)!
  const press = async (...names: string[]) => {
    for (const name of names) {
      await world.screen.press(name)
      await world.run(1200)
    }
  }
  let counted = [user.profile.beans, user.itemCount(ITEM.cardCounter), user.itemCount(ITEM.superDouble)]
  return {
    world,
    user,
    press,
    activity,
    top: () => world.screen.shown.at(-1),
    hasBadge: (name: string) => !!activity(name).getRedTip()?.get().type,
    hold: (id: number) => give(world.server.backend.accounts.get(user.id)!, [card(id)], clock.now(), () => 0),
    // Counts from the current day: morning(2) on the second day wakes the player at 9:00 on the
    // fourth.
    morning: (later = 1) => world.sleepUntil(dayStart(clock.now(), later) + 9 * HOUR),
    /** The coins, card counters and doubling cards that the player has gained since the last call. */
    gained() {
      const before = counted
      counted = [user.profile.beans, user.itemCount(ITEM.cardCounter), user.itemCount(ITEM.superDouble)]
      return counted.map((count, index) => count - before[index]!)
    },
    async takeRewards() {
      // The rows are read before btn_ok closes the window. Without an open window there is no list
      // and the call throws, so each use also proves that a reward was shown.
      const cards = (world.screen.find('list_normal') as UiList).items
      const shown = cards.map((each) => `${each.getChild('count')?.text}${each.getChild('name')?.text}`)
      await press('btn_ok')
      return shown.join(' ')
    },
  }
}

/**
 * A missing button gives undefined, so a check for false also fails when the button isn't there.
 */
const canPress = ({ screen }: World, name: string) => (screen.find(name) as UiButton | null)?.enabled

/** Lets the device sleep until 30 seconds before midnight. Then the player returns to the hall. */
const lateEvening = (world: World) => world.sleepUntil(dayStart(world.clock.now(), 1) - 30000)

test('the first recharge pays its three days and leads to the week card', async () => {
  const { world, user, press, top, hasBadge, morning, gained, takeRewards, activity } = await begin()
  expect(hasBadge('NewFirstRecharge')).toBe(true)
  await press(FIRST_RECHARGE)
  expect([world.screen.text('btn_buy'), world.screen.text('txt_time')]).toEqual(['6元购买', '2天 23:59:59'])
  await press('btn_buy', 'btn_agree')
  expect(await takeRewards()).toBe('120万金币 300奖券 2超级加倍卡')
  expect([gained(), user.profile.gold]).toEqual([[1200000, 0, 2], 940])
  // The purchase has paid the first day as well, so nothing is left to claim until midnight.
  expect([canPress(world, 'btn_claim'), hasBadge('NewFirstRecharge')]).toEqual([false, false])
  await press('btn_close')

  // Another player on the same device has an offer of his own.
  await world.logout()
  await world.login(OTHER)
  await press(FIRST_RECHARGE)
  expect(world.screen.text('btn_buy')).toBe('6元购买')
  await world.logout()
  await world.login(BUYER)

  // Midnight comes while the window is open. The first claim after it is lost on its way.
  await lateEvening(world)
  await press(FIRST_RECHARGE)
  expect(canPress(world, 'btn_claim')).toBe(false)
  // lateEvening left 30 seconds and the press took 1.2, so this ends 1.2 seconds after midnight.
  await world.run(30000)
  expect(hasBadge('NewFirstRecharge')).toBe(true)
  world.trouble = ({ url }) => (url.includes('/activity/signin') ? 'cut' : undefined)
  await press('btn_claim')
  expect(world.screen.toast).toBe('获取领奖信息失败')
  world.trouble = null
  // The cut claim has paid nothing and used nothing up: the second press brings the day's reward,
  // once.
  await press('btn_claim')
  expect(await takeRewards()).toBe('60万金币 5记牌器 1超级加倍卡')
  expect(gained()).toEqual([600000, 5, 1])
  await press('btn_close')

  // The player can still claim the day that he has missed. The first recharge is a popup here and leads to the week
  // card's window. The chain of popups goes on only when both windows are closed.
  await morning(2)
  await world.open()
  await world.login()
  const closed = vi.spyOn(world.app.ServiceCenter.instance.getService('PopupService')!, 'onPopupClose')
  expect(activity('NewFirstRecharge').checkPopUp('signInPlaza')).toBe(true)
  activity('NewFirstRecharge').triggerPopup('signInPlaza')
  await world.run(1000)
  await press('btn_claim', 'btn_reward')
  // slice(1) leaves out the hall at the bottom. The week card's window has replaced that of the
  // first recharge, yet the popup service hasn't been told of a closing, so the chain still waits.
  expect([world.screen.shown.slice(1), closed.mock.calls]).toEqual([['NewFirstRechargeWeekCardMainComp'], []])
  await press('btn_reward')
  expect([await takeRewards(), gained()]).toEqual(['30万金币', [300000, 0, 0]])
  // One call ends the wait, under the name of the popup that began it, although the week card's
  // window was the last to go.
  expect([top(), closed.mock.calls]).toEqual(['HallMainComp', [['NewFirstRecharge', false]]])

  await lateEvening(world)
  // The two offers change over at midnight. Until then the first recharge keeps its button and the
  // week card stays back, though all three days are claimed.
  const isOffered = () => [
    !!world.screen.find(FIRST_RECHARGE),
    activity('NewFirstRechargeWeekCard').checkPopUp('backPlaza'),
  ]
  expect(isOffered()).toEqual([true, false])
  await world.run(30000)
  expect(isOffered()).toEqual([false, true])
}, 60000)

test('the week card pops up on seven days, and pays what the first recharge has promised', async () => {
  const { world, press, top, morning, gained, takeRewards, hold } = await begin({ popups: true })
  await morning()
  hold(WEEK_CARD)
  // The popups wait for the answer about the card.
  world.trouble = ({ kind, url }) => (kind === 'reply' && url.endsWith('month_cards') ? 1500 : undefined)
  // Seven days pay 300000 each, 2100000 in all. The eighth round only opens the app to see that
  // the window stays away.
  for (let day = 1; day <= 8; day++) {
    await world.open()
    await world.login()
    // 3 seconds outlast the 1.5 by which the list of cards is late. Claims aren't delayed, as
    // their URLs end in the id of a card.
    await world.run(3000)
    if (day === 8) break
    expect([top(), world.screen.text('txt_day')]).toEqual(['NewFirstRechargeWeekCardMainComp', `第${day}天`])
    await press('btn_reward')
    expect(await takeRewards()).toBe('30万金币')
    await morning()
  }
  expect(world.screen.shown).not.toContain('NewFirstRechargeWeekCardMainComp')
  expect(gained()).toEqual([2100000, 0, 0])
}, 60000)

test('the discount ends after three days, and a claim that fails after a purchase can be repeated', async () => {
  const { world, user, press, hasBadge, morning, gained } = await begin()
  // The three days run from the first look at the offer: five days after the login the full 72
  // hours still begin with this press.
  await morning(5)
  await press(FIRST_RECHARGE, 'btn_close')
  // Opening and closing took 2.4 seconds and the next press takes 1.2, so about 26 are left when
  // the time is read. The 30 seconds that follow pass the end.
  await world.sleepUntil(world.clock.now() + 72 * HOUR - 30000)
  await press(FIRST_RECHARGE)
  expect(world.screen.text('txt_time')).toMatch(/^00:00:/)
  await world.run(30000)
  expect([world.screen.text('txt_time'), world.screen.text('btn_buy_normal')]).toEqual(['', '12元购买'])
  expect(hasBadge('NewFirstRecharge')).toBe(false)

  world.trouble = ({ url }) => (url.includes('/activity/signin') ? 'cut' : undefined)
  await press('btn_buy_normal', 'btn_agree')
  world.trouble = null
  // The 120 coins are spent although the claim was cut, since purchase and claim are separate
  // requests. btn_claim must then give all that the purchase would have brought.
  expect([user.profile.gold, gained()]).toEqual([880, [0, 0, 0]])
  await press('btn_claim')
  expect(gained()).toEqual([1200000, 0, 2])
})

test('a month card pays at once and on each of its days, and several are claimed in turn', async () => {
  const { world, user, press, top, hasBadge, morning, gained, takeRewards } = await begin()
  await press(MONTH_CARDS)
  expect([world.screen.text('item_1.btn_buy'), world.screen.text('btn_new_card')]).toEqual(['3元购买', ''])

  // The server lists the card only 3 seconds after the purchase, while the player sees the coins that came with it.
  const last = await heardEvents()
  answerOtherwise(world, /user_month_cards$/, () => [])
  await press('item_1.btn_buy', 'btn_agree')
  await world.run(3000)
  world.trouble = null
  expect(last('c_click_mall_item')).toMatchObject({ mall_item_name: '超值月卡-3元周卡', mall_item_price: 30 })
  // Two windows follow each other: 600000 coins that come with the purchase, then 200000 and a
  // card counter for the first day, 800000 in all.
  expect(await takeRewards()).toBe('60万金币')
  expect(await takeRewards()).toBe('20万金币 1记牌器')
  expect([gained(), user.profile.gold, world.screen.text('item_1.btn_buy')]).toEqual([[800000, 1, 0], 970, '3元续费'])

  // The list of month cards can't be loaded after the second purchase.
  world.trouble = ({ url }) => (url.endsWith('/user_month_cards') ? 'cut' : undefined)
  await press('item_2.btn_buy', 'btn_agree', 'btn_ok')
  await world.clock.until(() => world.screen.toast !== '', 5000)
  expect([world.screen.toast, gained()]).toEqual(['月卡到账中，请稍后领取', [2400000, 0, 0]])
  world.trouble = null
  await press('btn_close', MONTH_CARDS)
  expect([await takeRewards(), gained()]).toEqual(['30万金币 2超级加倍卡', [300000, 0, 2]])
  await press('btn_close')

  await lateEvening(world)
  expect(hasBadge('MonthCard')).toBe(false)
  await world.run(30000)
  expect(hasBadge('MonthCard')).toBe(true)
  await world.logout()
  await world.login(OTHER)
  await press(MONTH_CARDS)
  expect([top(), hasBadge('MonthCard')]).toEqual(['NewMonthCardMainComp', false])
  await world.open()
  await world.login(OTHER)
  await world.logout()
  await world.login(BUYER)

  // The week card pays up to day 7 and the month card goes on, so day 8 brings a single window. On
  // day 2 the month card has 30 - 2 = 28 days left. Each round ends with morning(), so the loop
  // leaves the player on day 9.
  for (let day = 2; day <= 8; day++) {
    await press(MONTH_CARDS)
    if (day <= 7) expect(await takeRewards()).toBe('20万金币 1记牌器')
    expect(await takeRewards()).toBe('30万金币 2超级加倍卡')
    expect([gained(), hasBadge('MonthCard')]).toEqual([day <= 7 ? [500000, 1, 2] : [300000, 0, 2], false])
    expect((world.screen.find('item_2.txt_left_time') as UiText).shownText).toBe(`剩余${30 - day}天`)
    await press('btn_close')
    await morning()
  }

  // Midnight comes while the window is open.
  await lateEvening(world)
  await press(MONTH_CARDS)
  await takeRewards()
  await world.run(30000)
  // gained() wasn't called after the first takeRewards(), so it covers both sides of midnight:
  // twice 300000 coins and twice 2 doubling cards.
  expect([await takeRewards(), gained()]).toEqual(['30万金币 2超级加倍卡', [600000, 0, 4]])
}, 60000)

test('an old month card still pays and lends its VIP level for a day, but only the new cards are sold', async () => {
  const { world, user, press, top, hasBadge, gained, takeRewards, hold, morning } = await begin()
  hold(92005)
  await world.logout()
  await world.login()
  await world.run(1500)
  expect([hasBadge('MonthCard'), hasBadge('LimitTimeAristocrat')]).toEqual([true, true])

  // The slash at the end matters: the list still loads, and only the claim for a single card
  // fails. The button must then still offer that claim.
  world.trouble = ({ url }) => (url.includes('/user_month_cards/') ? 'cut' : undefined)
  await press(MONTH_CARDS)
  expect([top(), world.screen.toast, world.screen.text('item_1.btn_buy')]).toEqual([
    'OldMonthCardMainComp',
    '网络异常，结果请以实际到账为准',
    '领取',
  ])
  world.trouble = null
  await press('item_1.btn_buy')
  expect([await takeRewards(), gained()]).toEqual(['20万金币', [200000, 0, 0]])
  expect(world.screen.message).toMatch(/^大会员月卡现已全面升级/)
  await press('bg.btn_close')
  expect(['item_1.btn_buy', 'item_2.btn_buy', 'item_2.reward_1.txt_time'].map(world.screen.text)).toEqual([
    '3元续费',
    '12元',
    '30天',
  ])

  // Buying here leads to the window of the new cards, and the coins stay at 1000, so the old card
  // isn't renewed.
  await press('item_1.btn_buy', 'btn_agree')
  expect([world.screen.shown.slice(1), user.profile.gold]).toEqual([['NewMonthCardMainComp'], 1000])
  await press('btn_new_card')
  expect(top()).toBe('OldMonthCardMainComp')

  expect(user.vip.level).toBe(1)
  await world.logout()
  await morning()
  expect(user.vip.level).toBe(0)
})

test('a first recharge that arrives after a reload, before the counters, can be claimed', async () => {
  const { world, user, press, hasBadge, activity } = await begin()
  // This stays cut to the end of the test, so the claim has to rest on the item alone.
  world.trouble = ({ url }) => (url.includes('batch/basic') ? 'cut' : undefined)
  await world.open()
  await world.login(BUYER)
  await press(FIRST_RECHARGE)
  give(world.server.backend.accounts.get(user.id)!, [item(ITEM.firstRecharge)], world.clock.now(), () => 0)
  await world.run(1000)
  expect([world.screen.text('btn_claim'), canPress(world, 'btn_claim'), hasBadge('NewFirstRecharge')]).toEqual([
    '领取',
    true,
    true,
  ])
  expect(activity('NewFirstRecharge').checkPopUp('signInPlaza')).toBe(true)
})

test('the first recharge knows its day when the server has told it, and keeps its button while its item comes', async () => {
  const { world, user, press, activity } = await begin()
  const { goods } = world.server.backend.accounts.get(user.id)!
  const now = world.clock.now()
  // The server's record says that day 1 is claimed. After the sleep it is day 2, but the app can't
  // know that before the late answer: 500 ms after show() it marks day 1, and day 2 once the delay
  // of 3 seconds is over.
  goods.signins.set(FIRST_RECHARGE_DAYS, { start: dayStart(now), days: [true], last: now, taken: new Set() })
  await world.sleepUntil(dayStart(now, 1) + 9 * HOUR)
  world.trouble = ({ kind, url }) => (kind === 'reply' && url.includes('/activity/signin') ? 3000 : undefined)
  await world.open()
  await world.login()
  activity('NewFirstRecharge').show()
  const today = () =>
    [1, 2].map((day) => (world.screen.find(`item_${day}`) as UiComponent).getController('c_today')?.selectedIndex)
  await world.run(500)
  expect(today()).toEqual([1, 0])
  await world.run(5000)
  expect(today()).toEqual([0, 1])
  await press('btn_close')

  // The mall has counted the sale, and another activity lets the hall fill its row anew, before the item comes.
  world.app.ServiceCenter.instance.getService('MallService')!.decreaseAllLimitTimes(155364)
  world.app.mvc.send('activity_entry_refresh', '')
  give(world.server.backend.accounts.get(user.id)!, [item(ITEM.firstRecharge)], world.clock.now(), () => 0)
  await world.run(1000)
  expect(world.screen.find(FIRST_RECHARGE)).not.toBeNull()
})

test.each([
  ['the week card', WEEK_CARD, 'NewFirstRechargeWeekCard'],
  ['a month card', MONTH_CARD, 'MonthCard'],
])('%s whose answer comes after midnight pays on the new day, too', async (_, id, name) => {
  const { world, hold, gained, takeRewards, activity } = await begin()
  const midnight = dayStart(world.clock.now(), 1)
  const open = async () => {
    activity(name).show()
    await world.run(400)
    // The week card waits for this press, while a month card has no such button here and is
    // claimed as its window opens.
    if (world.screen.find('btn_reward')) await world.screen.press('btn_reward')
  }
  hold(id)
  await lateEvening(world)
  // Goes to 1.5 seconds before midnight. The claim leaves before midnight, and its reply, held
  // back for 2.5 seconds, comes after it.
  await world.run(midnight - 1500 - world.clock.now())
  troubleOnce(world, ({ kind, url }) => kind === 'reply' && /user_month_cards\/\d+$/.test(url), 2500)
  await open()
  await world.run(5000)
  const evening = await takeRewards()
  // The month card's window pays the new day by itself, but the week card has to be opened again.
  // Two payments of 300000 make the 600000 below.
  if (name === 'NewFirstRechargeWeekCard') await open()
  await world.run(1000)
  expect([await takeRewards(), gained()[0]]).toEqual([evening, 600000])
})

test('a month card that the server refuses leaves the other cards payable, and pays the next day', async () => {
  const { world, hold, gained, takeRewards, activity, user } = await begin()
  await lateEvening(world)
  for (const id of [WEEKLY, MONTH_CARD]) hold(id)
  const { cards } = world.server.backend.accounts.get(user.id)!.goods
  // For the server the week card is paid today, but the altered list hides that, so the app tries
  // to claim it and is refused. The month card must be paid all the same.
  cards.get(WEEKLY)!.lastReturn = world.clock.now()
  answerOtherwise(world, /user_month_cards$/, (list: object[]) =>
    list.map((each) => ({ ...each, last_return_time: null })),
  )
  activity('MonthCard').show()
  await world.run(2000)
  expect([await takeRewards(), gained()]).toEqual(['30万金币 2超级加倍卡', [300000, 0, 2]])
  await world.run(30000)
  expect([await takeRewards(), await takeRewards()]).toEqual(['20万金币 1记牌器', '30万金币 2超级加倍卡'])
})

test('a player who cancels the wait for the week card, or for a day of the first recharge, can go on', async () => {
  const { world, user, press, top, takeRewards, activity } = await begin()
  const { screen, clock } = world
  await press(FIRST_RECHARGE)
  // A dropped request brings no answer, so the app waits until the player cancels. The second
  // claim is dropped at first as well, but once the trouble is gone it must get through without
  // another press.
  world.trouble = ({ url, toServer }) => (toServer && url.includes('/activity/signin') ? 'drop' : undefined)
  await press('btn_buy', 'btn_agree')
  await world.run(4000)
  await press('btn_cancle')
  await press('btn_claim')
  expect(screen.isCovered).toBe(true)
  world.trouble = null
  await clock.until(() => top() === 'ReceiveRewardsComp', 30000)
  await takeRewards()
  await press('btn_close')

  const days = world.server.backend.accounts.get(user.id)!.goods.signins.get(FIRST_RECHARGE_DAYS)!.days
  // Enters day 2 as claimed, so the morning of day 3 brings the last claim, which leads on to the
  // week card. Cancelling the wait for that card has to bring back the first recharge's window,
  // and closing this the hall.
  days.push(true)
  await world.sleepUntil(dayStart(clock.now(), 2) + 9 * HOUR)
  world.trouble = ({ url }) => (url.includes('/user_month_cards') ? 'drop' : undefined)
  activity('NewFirstRecharge').show()
  await world.run()
  await press('btn_claim')
  await world.run(4000)
  await press('btn_cancle')
  expect(top()).toBe('NewFirstRechargeMainComp')
  await press('btn_close')
  expect(top()).toBe('HallMainComp')
})
