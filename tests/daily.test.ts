/*
 * Plays through the daily rewards over days and weeks of simulated time: sign-ins, quests, welfare
 * for newcomers and returning players, and perks of a new version. The helpers open an activity,
 * press a button, then wait for the reward window and close it, which has to happen before the
 * next press can reach the window below. What the player owns is compared with the sign-in tables
 * of the server or with fixed amounts. Other tests shift the clock, lose or change answers, or
 * move the device to another time zone.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { GIVE, type Grant } from '../server/content/grant'
import { ITEM } from '../server/content/items'
import { signinOf } from '../server/content/signins'
import type { UiList } from '../src/platform/ui/list'
import { dayStart, HOUR, timeOf, weekday } from '../src/sdk/http/calendar'
import { UIEvents } from '../src/shell/common/ui-events'
import { unlist } from './support/buyer'
import { playUntil, ROOM, sitDown } from './support/seated'
import { answerOtherwise, inHall, troubleOnce } from './support/steps'
import { openWorld, type World } from './support/world'

const MONTH_CARD = 154026
/**
 * The three lucky sign-ins of one day. Each has its own record on the server, so some of them can
 * succeed while another fails.
 */
const LOTS = [2108197418, 2108227416, 2108197419]
const [NEWCOMER, RETURNER, PERKS] = [2108197426, 2108197427, 2108227423]

/**
 * Goes to nine in the morning, the given number of days from today. The tests find the player in
 * the hall afterwards, even if he had logged out before.
 */
const nextMorning = (world: World, days = 1) => world.sleepUntil(dayStart(world.clock.now(), days) + 9 * HOUR)

/**
 * An activity that doesn't exist is passed over silently here, so a wrong name shows only at the
 * next press or check.
 */
async function open({ app, run }: World, name: string): Promise<void> {
  app.ServiceCenter.instance.getService('ActivityService')?.getActivity(name)?.show()
  await run(600)
}

async function press({ screen, run }: World, button: string): Promise<void> {
  await screen.press(button)
  await run(500)
}

/** Waits for the window of rewards and closes it. Returns the words on each reward. */
async function collect(world: World): Promise<string[]> {
  const { screen, clock } = world
  // Waits up to ten seconds of simulated time. The error names the day and the state of the
  // screen, because in a run of forty days the place in the code alone says little.
  const isShown = await clock.reaches(() => screen.shown.at(-1) === 'ReceiveRewardsComp', 10000)
  if (!isShown) throw new Error(`no rewards on ${new Date(clock.now()).toDateString()}: ${world.describe()}`)
  const cards = (screen.find('list_normal') as UiList | null)?.items ?? []
  const words = cards.map((card) => card.children.map((child) => ('text' in child ? child.text : '')).join(''))
  await screen.press(screen.find('btn_ok') ? 'btn_ok' : 'btn_cancel')
  // Goes on only when the window is gone, so a following collect can't mistake this one for the
  // next.
  await clock.until(() => !screen.shown.includes('ReceiveRewardsComp'))
  return words
}

async function take(world: World, button: string): Promise<string[]> {
  await world.screen.press(button)
  return collect(world)
}

const rowOf = ({ screen }: World, list: string, title: string) =>
  (screen.find(list) as UiList).items.find((row) => row.getChild('txt_title')?.text === title)!

const USES_ALL_SIGN_CARD = 185313
const THINGS = [ITEM.cardCounter, ITEM.superDouble, ITEM.allSign, ITEM.wildCard]
/**
 * Maps what the player owns to numbers. Coins and tickets stand under their type and things under
 * their item id, the same keys that add() receives from a grant.
 */
const goodsOf = ({ user }: World): Record<string, number> => ({
  [GIVE.GIVE_ITEM_TYPE_HB]: user.profile.beans,
  [GIVE.GIVE_ITEM_TYPE_AWDTICKET]: user.profile.tickets,
  ...Object.fromEntries(THINGS.map((id) => [id, user.itemCount(id)])),
})

test('forty days of sign-ins, quests and welfare give exactly what is promised', { timeout: 300000 }, async () => {
  const world = await inHall(1000)
  const { screen, user, clock } = world
  // Wait for the wild card that every player gets a little later.
  await world.run(4000)
  const promised = goodsOf(world)
  const add = (key: number, amount: number) => {
    // Kinds that goodsOf doesn't follow, such as a head frame, are left out here, so they are not
    // compared either.
    if (key in promised) promised[key]! += amount
  }
  // A grant with the id 0 is booked under its type, as coins are. One with an id is booked under
  // that id.
  const promise = (grants: Grant[] = []) => grants.map(({ type, id, amount }) => add(id || type, amount))
  const coins = (amount: number) => add(GIVE.GIVE_ITEM_TYPE_HB, amount)
  /** The day on which the player doesn't look at the star quests. */
  const AWAY = 20
  let perksDays = 0

  for (let day = 1; day <= 40; day++) {
    // Log in anew, because a login can be renewed for thirty days only.
    if (day === 31) await world.logout()
    if (day > 1) await nextMorning(world)
    // Three hands complete the task of the day, and a quarter of an hour at the table completes
    // the star quests.
    user.happened('hand', undefined, 3)
    user.happened('second', undefined, 15 * 60)

    await open(world, 'LuckSign')
    await take(world, 'btn_sign')
    // The first lucky sign-in is made above. The other two follow by the card if he has one, by a
    // video on each tenth day, or else by two single presses. In each case the three LOTS are
    // signed once, so the sum below is the same.
    if (user.itemCount(ITEM.allSign) > 0) {
      await take(world, 'btn_all_tools')
      add(ITEM.allSign, -1)
    } else if (day % 10 === 0) await take(world, 'btn_all_video')
    else for (const _ of [2, 3]) await take(world, 'btn_sign')
    // Weekdays count from 1 and the rewards from 0, so weekday 1 reads rewards[0].
    for (const lot of LOTS) promise(signinOf(lot)?.rewards[weekday(clock.now()) - 1])
    expect(screen.find('btn_go')).not.toBeNull()
    await screen.press('btn_close')

    await press(world, 'listview.Task.btn')
    await take(world, 'btn_recive')
    coins(20000)
    expect(screen.find('btn_recive')).toBeNull()
    await screen.press('btn_close')

    // The star quests pay a second reward on the next day, in their window. What waits on the day `AWAY` is lost.
    if (day !== AWAY) {
      await open(world, 'ActiveStar')
      // Nothing is left over from yesterday on day 1, nor on day 21, because the window stayed
      // closed on day 20. On the other days 30000 coins come on opening and 30000 more by the
      // button.
      if (day !== 1 && day !== AWAY + 1) {
        await collect(world)
        coins(30000)
        expect(screen.find('txt_yesterday_tip')).toMatchObject({ shownText: '昨日奖励30000金币已到账' })
      }
      await take(world, 'btn_recive_all')
      coins(30000)
      expect(screen.text('txt_tomorrow_reward_count')).toBe('30000金币')
      await screen.press('btn_close')
    }

    if (day <= 7) {
      await press(world, 'list.ComerWelfare.btn')
      await take(world, `signin_item_${day}.btn_recive`)
      promise(signinOf(NEWCOMER)?.rewards[day - 1])
      // The last day gives a head frame, and the app asks whether to wear it.
      if (day === 7) await press(world, 'btn_agree')
      await screen.press('btn_close')
    } else if (screen.find('list.NewVersionPerks.btn') && perksDays < 3) {
      await press(world, 'list.NewVersionPerks.btn')
      // The number is raised before it is used: on the first day of the perks it becomes 1, which
      // presses comp_reward_1 and promises rewards[0]. As this branch comes second, the perks
      // can't begin before day 8.
      await take(world, `comp_reward_${++perksDays}.button_get`)
      promise(signinOf(PERKS)?.rewards[perksDays - 1])
      await screen.press('btn_close')
    }
    // Compares after each day and not just at the end, so a difference is reported with the day on
    // which it arose.
    expect(goodsOf(world), `day ${day}`).toEqual(promised)
  }
  expect([perksDays, screen.find('list.ComerWelfare.btn')]).toEqual([3, null])
})

test('a lucky sign-in that fails, is answered late or meets a wrong clock costs no card and no day', async () => {
  const world = await inHall(1000)
  const { screen, user, clock } = world
  // A sign-in without a record gives 0, which lies before any day and so never counts as today.
  const signed = () => LOTS.map((id) => world.server.backend.accounts.get(user.id)?.goods.signins.get(id)?.last ?? 0)
  const signedToday = () => signed().filter((time) => time >= dayStart(clock.now())).length
  user.give(ITEM.allSign)
  unlist(world, USES_ALL_SIGN_CARD)
  await open(world, 'LuckSign')

  // One of the three sign-ins of a day fails. The others give their rewards, and the card for signing all of them isn't
  // used up, not even by the next sign-in.
  troubleOnce(world, ({ kind, url }) => kind === 'request' && url.includes(`signin/${LOTS[1]}`), 'drop')
  await screen.press('btn_all_tools')
  await clock.until(() => screen.toast === '网络异常，结果请以实际到账为准', 7000)
  expect(await collect(world)).toHaveLength(2)
  await world.run(30000)
  // Both buttons are pressed without a wait in between. Only the sign-in that failed is still
  // open, so exactly one reward may come, and the card must remain.
  await screen.press('btn_sign')
  await screen.press('btn_all_tools')
  await screen.press('btn_close')
  expect(await collect(world)).toHaveLength(1)
  expect([signedToday(), user.itemCount(ITEM.allSign), screen.shown.at(-1)]).toEqual([3, 1, 'LuckSignMainComp'])

  // A sign-in just before midnight is answered after it.
  const midnight = dayStart(clock.now(), 2)
  await world.sleepUntil(midnight - 30000)
  await world.run(midnight - 1000 - clock.now())
  // The clock stands one second before midnight, so an answer that takes three seconds arrives on
  // the new day.
  troubleOnce(world, ({ kind, url }) => kind === 'reply' && url.includes('activity/signin'), 3000)
  await take(world, 'btn_sign')
  // The sign-in belongs to the day that has passed. The new day still has its three, which the
  // card signs at once, and now the card is used up.
  expect(signedToday()).toBe(0)
  expect(await take(world, 'btn_all_tools')).toHaveLength(3)
  expect([signedToday(), user.itemCount(ITEM.allSign)]).toEqual([3, 0])

  // The device's clock is two minutes behind, so the device is still on a day that is signed already.
  await screen.press('btn_close')
  await world.logout()
  // Jumps exactly to midnight. With its clock two minutes behind, the device then shows 23:58 of
  // the old day.
  clock.skip(dayStart(clock.now(), 1) - clock.now())
  world.app.useClock({
    // Only the time of day is shifted. Timers and frames go on with the world's clock, so waiting
    // takes as long as before.
    now: () => clock.now() - 120000,
    setTimeout: (run, ms) => clock.setTimeout(run, ms),
    clearTimeout: (id) => clock.clearTimeout(id),
    requestFrame: (run) => clock.requestFrame(run),
    hold: (work) => clock.hold(work),
  })
  await world.login()
  await open(world, 'LuckSign')
  await take(world, 'btn_sign')
  // The server must book the sign-in for its own new day, although the device still sees the one
  // that is signed.
  expect(signedToday()).toBe(1)
})

test('the countdown of the star quests stands still in a hand that does not count for them', async () => {
  const world = await inHall(1000)
  await sitDown(world, ROOM.eightWilds)
  await world.clock.until(() => !!world.app.roomCtrl.self?.inPlay())
  await world.run(3000)
  // Three seconds into the hand the full five minutes are still there. In a hand that counts, the
  // display would have begun to fall.
  expect(world.screen.text('left_time')).toBe('05:00')
})

test('quests progress at the table, and "claim all" goes on after one of them has failed', async () => {
  const world = await inHall(1000)
  const { screen, user, clock } = world
  await sitDown(world)
  await world.run(3000)
  const left = screen.text('left_time')
  expect(left).toMatch(/^04:5\d$/)
  world.network.cut()
  await world.run(1000)
  // Comparing the texts works because minutes and seconds have two digits each, so the order of
  // the strings is that of the times.
  expect(screen.text('left_time') <= left, 'after a lost line').toBe(true)
  await playUntil(world, () => world.table.ends.length)
  await world.run(1000)
  expect(user.quests.get(195649)?.counts[0]).toBeGreaterThan(5)
  const ring = screen.text('left_time')
  await world.run(3000)
  // The hand is over, so three more seconds at the table must not change the countdown.
  expect(screen.text('left_time'), 'between hands').toBe(ring)
  await open(world, 'Task')
  const task = rowOf(world, 'list_task', '完成3局游戏')
  expect(task.getChild('progress')).toMatchObject({ value: 1, max: 3 })
  world.app.driver.press(task.getChild('btn_go'))
  await world.run(100)
  expect([screen.toast, screen.shown.at(-1)]).toEqual(['已在游戏中', 'TaskMainComp'])

  user.happened('hand', undefined, 4)
  // Fills the count up to 22.9 minutes, less the seconds that the hand above has already brought.
  // The row must then show 22, as only whole minutes are displayed.
  user.playedFor(22.9 * 60 - user.quests.get(195651)!.counts[0]!)
  await world.run(500)
  expect(rowOf(world, 'list_task', '经典或不洗牌玩30分钟').getChild('progress')).toMatchObject({ value: 22, max: 30 })
  user.playedFor(30 * 60)
  await screen.pick('list_switch', 1)
  await world.run(2000)
  await press(world, 'btn_recive')
  expect([screen.message, screen.text('left_time')]).toEqual(['激活贵族后可领取任务，是否前往查看？', '可领取'])
  await press(world, 'btn_refuse')
  await press(world, 'btn_close')

  await open(world, 'ActiveStar')
  const before = user.profile.beans
  // Cuts the first quest request only. The other star quests must still be paid, with 50000 coins,
  // and the second press brings the 10000 that were left.
  troubleOnce(world, ({ kind, url }) => kind === 'request' && url.includes('/quest/'), 'cut')
  await screen.press('btn_recive_all')
  await clock.until(() => screen.toast === '网络异常，结果请以实际到账为准', 5000)
  expect([await collect(world), user.profile.beans - before]).toEqual([[expect.stringContaining('5万')], 50000])
  await take(world, 'btn_recive_all')
  expect(user.profile.beans - before).toBe(60000)
})

test('a newcomer gets popups and a welfare, and another welfare whenever he returns after weeks', async () => {
  const world = await openWorld()
  const { screen, clock } = world
  world.offerPopups()
  await world.login()
  const popups: string[] = []
  const closePopups = async () => {
    // The hall itself is always one entry in the list, so more than one means that a popup is
    // open. Each round closes the top one and gives the next a second to appear.
    for (await world.run(2000); world.screen.shown.length > 1; await world.run(1000)) {
      popups.push(world.screen.shown.at(-1)!)
      await world.screen.press('btn_close')
    }
  }
  await closePopups()
  expect(popups).toEqual(expect.arrayContaining(['ComerWelfareComp', 'LuckSignMainComp']))

  const { user } = world
  user.happened('hand', undefined, 10)
  // Just enough for the gift that is bought below, which leaves a balance of 0.
  user.change({ gold: 120 })
  await press(world, 'list.ComerWelfare.btn')
  await take(world, 'signin_item_1.btn_recive')
  await screen.press('btn_task')
  expect(await take(world, 'btn_recive')).toEqual([expect.stringContaining('5万')])
  await screen.press('btn_go')
  await press(world, 'btn_right')
  expect(screen.find('btn_right')).toBeNull()
  // This row is kept and read again after the purchase, so its label has to change in place.
  const fourth = (screen.find('item_gift.list') as UiList).items[3]!
  const before = user.profile.beans
  world.app.driver.press(fourth.getChild('btn_buy'))
  await world.run(500)
  await take(world, 'btn_agree')
  expect([user.profile.beans - before, user.profile.gold, fourth.getChild('btn_buy')?.text]).toEqual([
    3600000,
    0,
    '已购买',
  ])
  await screen.press('btn_close')

  for (const _ of ['once', 'and again']) {
    await world.logout()
    await nextMorning(world, 50)
    await closePopups()
    await press(world, 'list.ComerWelfare.btn')
    // A new week has just begun: seven days less the first minute.
    expect([screen.text('btn_gift'), screen.text('txt_left_time')]).toEqual(['回归礼包', '6天23小时59分'])
    await take(world, 'signin_item_1.btn_recive')
    const record = world.server.backend.accounts.get(user.id)?.goods.signins.get(RETURNER)
    // One day taken in each round shows that the record starts afresh with every return. If it
    // went on from the last one, the second round would find two.
    expect([record?.taken.size, record!.last >= dayStart(clock.now())]).toEqual([1, true])
    // Hands that he played before his return don't count for its quests.
    expect(user.quests.get(165666)?.counts).toEqual([0])
    await screen.press('btn_close')
  }
})

test('when the welfare of a newcomer ends, its open window closes and its entry disappears', async () => {
  const world = await inHall(1000)
  const { screen, clock, app } = world
  // The item holds its end in seconds, while the clock counts in milliseconds.
  const end = app.mySelf.getItem(ITEM.newcomer)!.timeExpired * 1000
  await world.sleepUntil(end - 60000)
  await press(world, 'list.ComerWelfare.btn')
  expect(screen.shown.at(-1)).toBe('ComerWelfareComp')
  // Runs three seconds past the end without a press, so the window has to close by itself.
  await world.run(end - clock.now() + 3000)
  expect([screen.shown, screen.find('list.ComerWelfare.btn')]).toEqual([['HallMainComp'], null])
})

test('new-version perks last as long as they say, also if the server names no days, and hide if not configured', async () => {
  const world = await inHall(1000)
  const { screen } = world
  // The player gets the item for the perks although the welfare for newcomers has their place in the hall.
  expect(world.user.itemCount(ITEM.newVersion)).toBe(1)
  await nextMorning(world, 10)
  // Takes the field flag out of each answer about a sign-in, so the app has to work out the length
  // of the perks by another way.
  answerOtherwise(world, /signin\/\d+$/, ({ flag, ...rest }: { flag?: string }) => rest)
  await press(world, 'list.NewVersionPerks.btn')
  expect(await take(world, 'comp_reward_1.button_get')).toEqual([expect.stringContaining('5万')])
  expect(screen.text('comp_reward_2.button_get')).toBe('明日可领')
  const [, end = ''] = screen.text('text_time').split(' ')
  await press(world, 'btn_close')
  await world.logout()
  // One hour before the end that the window itself has named. The second reward must still be
  // there, so the displayed time is one that holds.
  await world.sleepUntil(timeOf(end) - HOUR)
  await open(world, 'NewVersionPerks')
  expect(await take(world, 'comp_reward_2.button_get')).toEqual([expect.stringContaining('记牌器')])
  await press(world, 'btn_close')

  const { welfare } = world.app.configMgr.getConfig<{ welfare: object[] }>('newVersionPerks.newVersionPerksContent')!
  // Changes the configuration of the running app. Logging out and in doesn't restart it, so the
  // change is still there when the activity is opened again.
  for (const each of welfare) Object.assign(each, { signId: 0 })
  await world.logout()
  await world.login()
  await open(world, 'NewVersionPerks')
  expect([screen.shown.at(-1), screen.find('comp_reward_1')]).toEqual(['NewVersionPerksMainComp', null])
})

test('the new-version perks pop up although the lobby is late with their item', async () => {
  const world = await openWorld()
  world.offerPopups()
  let isOrdered = false
  world.trouble = ({ url, toServer }) => {
    // Once the order for this item has been seen, the flag stays set. Only answers from then on
    // are late, so the login before it runs at its usual speed.
    isOrdered ||= url.endsWith('/155370')
    return isOrdered && !toServer && url.includes(':6004') ? 3000 : undefined
  }
  await world.login()
  await world.run(1000)
  expect(world.screen.shown).toContain('NewVersionPerksMainComp')
})

test("the hall's bars don't load a sign-in again, and a reward that names no day is claimed for today", async () => {
  const world = await openWorld()
  await world.sleepUntil(timeOf('2026-01-10 09:00'))
  const asked = vi.spyOn(world.server.backend, 'request').mock
  const calls = (path: string) => asked.calls.map(([request]) => request).filter(({ url }) => url.includes(path))
  await world.run()
  const before = calls(`signin/${NEWCOMER}`).length
  world.app.mvc.send(UIEvents.ACTIVITY_ENTRY_REFRESH, '')
  await world.run()
  // The event refreshes the entries of the hall, and the number of requests for the sign-in must
  // stay as it was.
  expect(calls(`signin/${NEWCOMER}`)).toHaveLength(before)

  // Empties the day in each award, so that the app can't copy it from the answer and has to fill
  // it in by itself.
  answerOtherwise(world, /signin\/\d+$/, (info: { award_info_volist?: object[] }) => ({
    ...info,
    award_info_volist: info.award_info_volist?.map((award) => ({ ...award, day_index: null })),
  }))
  await nextMorning(world)
  await press(world, 'list.ComerWelfare.btn')
  await take(world, 'signin_item_1.btn_recive')
  // The world went to 10 January and then on to the next morning, so the day that is sent must be
  // 11.
  expect(JSON.parse(String(calls('signin/award')[0]?.body))).toMatchObject({ repair_day: 11 })
})

test('the app itself refuses a star quest whose time is over, and leaves a task to the server', async () => {
  const world = await inHall(1000)
  const { screen, user, app } = world
  user.happened('hand', undefined, 3)
  user.happened('second', undefined, 5 * 60)
  await world.run()
  // Both values are 1, so the time limit of the quest ran out long ago by the app's reckoning. The
  // server knows nothing of it and still pays the task.
  const expired = { updateTime: 1, timeLimitValue: 1 }
  for (const id of [218001, 195649])
    for (const [name, value] of Object.entries(expired))
      Object.defineProperty(app.questMgr.getQuest(id), name, { value })
  await open(world, 'Task')
  expect(await take(world, 'btn_recive')).toEqual([expect.stringContaining('2万')])
  await open(world, 'ActiveStar')
  await press(world, 'btn_recive_all')
  expect([screen.toast, screen.shown.at(-1)]).toEqual(['任务195649已过期', 'ActiveStarMainComp'])
})

test("in another zone days begin at the operator's midnight, and a login is renewed until its end", async () => {
  vi.stubEnv('TZ', 'America/Los_Angeles')
  // The zone belongs to the whole process, so it has to be put back even if the test fails.
  onTestFinished(() => void vi.unstubAllEnvs())
  const world = await inHall(1000)
  const { screen, user, clock, app } = world
  const { goods } = world.server.backend.accounts.get(user.id)!
  // The card is entered straight on the server and covers both rounds below. Its count of returns
  // starts at 0, so it shows at the end how many were paid.
  goods.cards.set(MONTH_CARD, { until: dayStart(clock.now(), 20), lastReturn: 0, returns: 0 })
  const claimAll = async () => {
    await open(world, 'LuckSign')
    await take(world, 'btn_all_video')
    await screen.press('btn_close')
    await open(world, 'HourlyBenefits')
    await take(world, 'btn_reward')
    await screen.press('btn_close')
    expect(app.monthCardMgr.isCanGetMonthCardReward(MONTH_CARD)).toBe(true)
    app.monthCardMgr.requestMonthCardReward(MONTH_CARD)
    await world.run(500)
  }
  // On the device both times lie in the same day.
  for (const time of ['2026-01-02 21:00', '2026-01-03 10:00']) {
    await world.logout()
    await world.sleepUntil(timeOf(time))
    await claimAll()
  }
  expect(goods.cards.get(MONTH_CARD)?.returns).toBe(2)

  const { quillo } = await import('../src/sdk/http')
  // Starts 150 seconds before the token ends and runs for 160, so the sign-in below works only
  // with a token that was renewed in time.
  await world.sleepUntil(quillo.tokenExpireTime - 150000)
  await world.run(160000)
  await open(world, 'LuckSign')
  await take(world, 'btn_sign')

  // The last token ends after the thirty days for which a login can be renewed, so it isn't renewed any more.
  await world.sleepUntil(timeOf('2026-01-30 10:00'))
  await world.sleepUntil(quillo.tokenExpireTime - 150000)
  expect(screen.message).toBe('')
  // Passes the end of the last token by 70 seconds. Up to then no message may appear, and
  // afterwards the player is asked to log in again.
  await world.run(220000)
  expect(screen.message).toBe('登录已过期，请重新登录')
  await screen.press('btn_agree')
  await clock.until(() => world.place === 'login')
})
