/*
 * Goes through the gifts of the hall: rewarded videos, relief, hourly benefits, sign-ins, popups
 * and the activity centre. The tests press buttons, let the world's clock run, past midnight if
 * need be, and compare texts, dots and windows with the goods and coins that the server has
 * booked. The helpers at the top read whole columns of a list and wait for rewards, so that a test
 * can state a list's contents in one line. Several tests share a single day on purpose: what one
 * step has taken must be missing in the next.
 */
import { expect, test, vi } from 'vitest'
import { PopupSceneType } from '../src/framework/services/app-content-types'
import type { UiList } from '../src/platform/ui/list'
import type { UiText } from '../src/platform/ui/text'
import { dayStart, HOUR } from '../src/sdk/http/calendar'
import { offered, rewardsShown, salesTo, takeRewards } from './support/buyer'
import { answerOtherwise, inHall, tap } from './support/steps'
import type { World } from './support/world'

/**
 * Milliseconds on the world's clock that are enough for a video to end, so that take finds the
 * window of rewards.
 */
const VIDEO = 5000

const top = ({ screen }: World) => screen.shown.at(-1)
const rows = ({ screen }: World, list: string) => (screen.find(list) as UiList).items
/**
 * One entry for each row in the order of the list. A row without that child gives undefined
 * instead of throwing.
 */
const column = (world: World, list: string, name: string) => rows(world, list).map((row) => row.getChild(name)?.text)
const marks = (world: World, list: string, name: string) => rows(world, list).map((row) => row.getChild(name)?.visible)
const activity = ({ app }: World, name: string) =>
  app.ServiceCenter.instance.getService('ActivityService')!.getActivity(name)!
const badge = (world: World, name: string) => activity(world, name).getRedTip()?.get()
/**
 * Counts from the day after the present one, so calling it again after a sleep leads to yet
 * another day. With 9 and 59 it gives the start of tomorrow plus nine hours and 3,540,000 ms.
 */
const tomorrowAt = ({ clock }: World, hour: number, minute = 0) =>
  dayStart(clock.now(), 1) + hour * HOUR + minute * 60000

async function pressRow(world: World, list: string, index: number, name: string): Promise<void> {
  world.app.driver.press(rows(world, list)[index]!.getChild(name))
  await world.run()
}

/** Waits for the video and for the window of rewards, and closes it. Returns what the window showed. */
async function take(world: World): Promise<string[]> {
  await world.run(VIDEO)
  const shown = rewardsShown(world)
  await takeRewards(world)
  return shown
}

test('a video is rewarded once, when it was watched; one that is closed or fails can be tried again', async () => {
  const world = await inHall()
  const { screen, user, app } = world
  const { TOVI } = await import('../src/sdk/core/service')
  const events = await import('../src/sdk/core/bridge-events')
  const preload = vi.spyOn(TOVI.Service.instance(), 'preloadAd')
  // The toast, the window on top and the sales of the video's reward at the server. The sales show
  // whether a reward was really booked, whatever the window says.
  const outcome = () => [screen.toast, top(world), salesTo(world, user.id).filter((id) => id === 185320)]
  await tap(world, 'list.AdWelfare.btn')

  await tap(world, 'btn_video')
  await tap(world, 'close_btn')
  expect(outcome()).toEqual(['广告被关闭，未获得奖励', 'ADWelfareMainComp', []])

  // Replaces the next preload alone: it reports an error at once, and the player hears of it when
  // he asks for a video.
  preload.mockImplementationOnce(() =>
    app.mvc.send(events.BRIDGE_EVENT_PLATFORM_VIDEO_ERROR, { code: 1, message: '无填充' }),
  )
  await world.run(VIDEO)
  await tap(world, 'btn_video')
  expect(outcome()).toEqual(['广告播放出错：无填充', 'ADWelfareMainComp', []])

  // This time the preload says nothing at all. The player gives up after 20 seconds, and the load
  // event that comes too late must not start a video or bring a reward.
  preload.mockImplementationOnce(() => {})
  await tap(world, 'btn_video')
  await world.run(20000)
  await tap(world, 'btn_cancle')
  app.mvc.send(events.BRIDGE_EVENT_PLATFORM_VIDEO_LOAD)
  await world.run(300)
  expect(outcome()).toEqual(['广告被关闭，未获得奖励', 'ADWelfareMainComp', []])

  await world.run(VIDEO)
  const before = user.profile.beans
  const button = screen.find('btn_video')
  // Two clicks with no wait between them must end in one video and one sale.
  for (let i = 0; i < 2; i++) button?.emit('click')
  await world.run(2000)
  expect(outcome()).toEqual(['', 'LocalAdComp', []])
  await world.run(1500)
  // The load event comes a second time while the video is on. The list below must still hold a
  // single sale.
  app.mvc.send(events.BRIDGE_EVENT_PLATFORM_VIDEO_LOAD)
  await world.run()
  expect(outcome()).toEqual(['', 'ReceiveRewardsComp', [185320]])
  // The window gives coins in units of 10000, so a text like 5万 is read as 5 and compared with
  // 50000 coins. A precision of 1 allows a difference of less than 0.05 units.
  expect(Number.parseFloat(rewardsShown(world)[0]!)).toBeCloseTo((user.profile.beans - before) / 10000, 1)
  await takeRewards(world)
  expect([screen.text('txt_count'), screen.text('tipCount'), badge(world, 'AdWelfare')?.text]).toEqual([
    '剩余5次',
    '2次后领取',
    '5',
  ])

  // Extra rewards can be taken after the third video and after the sixth.
  for (const [videos, extra] of [
    [2, '记牌器'],
    [3, '超级加倍'],
  ] as const) {
    for (let i = 0; i < videos; i++) {
      expect(offered(world, 'btn_reward')).toBe('(领取)')
      await tap(world, 'btn_video')
      await take(world)
    }
    expect(activity(world, 'AdWelfare').getBaseActivityData()?.rewardsTime).toBe(videos === 2 ? 3 : 1)
    await tap(world, 'btn_reward')
    expect(await take(world)).toEqual([expect.stringContaining(extra)])
  }
  expect([offered(world, 'btn_video'), offered(world, 'btn_reward')]).toEqual(['(看视频)', '(已领取)'])
  expect(badge(world, 'AdWelfare')?.text).toEqual('')
})

test('a video counts even if its reward had to wait for the lobby', async () => {
  const world = await inHall()
  await tap(world, 'list.AdWelfare.btn', 'btn_video')
  const back = world.clock.now() + 12000
  // Connections to the lobby fail for 12 seconds, so the video ends while its reward cannot be
  // fetched.
  world.trouble = ({ url }) => (url.includes(':6004') && world.clock.now() < back ? 'cut' : undefined)
  world.network.cut()
  // The update clause does the waiting: the player acts, then half a second passes, until 20
  // seconds after the lobby can be reached again.
  for (; world.clock.now() < back + 20000; await world.run(500)) await world.player.act()
  expect(salesTo(world, world.user.id)).toContain(185320)
  expect([world.screen.text('txt_count'), badge(world, 'AdWelfare')?.text]).toEqual(['剩余5次', '5'])
})

test('the coins for a video are offered until they are taken on any device, and again after midnight', async () => {
  const world = await inHall()
  await world.sleepUntil(tomorrowAt(world, 0) - 60000)
  activity(world, 'AdSilverEgg').show()
  await world.run(VIDEO)
  const { sales } = world.server.backend.accounts.get(world.user.id)!.goods
  // Writes the sale straight into the server's books, as if another device had taken the coins.
  // The app is not told, and has to learn it when the player presses the button.
  sales.push({ itemId: 155371, count: 9, time: world.clock.now() })
  await tap(world, 'btn_receive')
  await world.run(VIDEO)
  const taken = world.screen.text('btn_received')
  // The world slept until a minute before midnight, so this minute surely leads into the new day.
  await world.run(60000)
  expect([taken, world.screen.text('btn_receive')]).toEqual(['已领取', '看视频领取'])
})

test('each row of the welfare centre shows how often its gift is left, and leads to it', async () => {
  const world = await inHall()
  const { screen, user, app } = world
  const counts = () => column(world, 'list_item', 'btn_welfare')
  // Returns the name of the window that the button opened and closes it again, so that the next
  // row can be pressed. The window must have a btn_close.
  const opens = async (list: string, index: number, button: string) => {
    await pressRow(world, list, index, button)
    const window = top(world)
    await tap(world, 'btn_close')
    return window
  }
  await tap(world, 'list.WelfareCenter.btn')
  expect(marks(world, 'list_item', 'tip_flag').slice(0, 3)).toEqual([false, true, true])
  // Row 0 is left out here, because it opens no window while the player has plenty of coins. It is
  // tested below.
  for (const [index, name] of ['ADWelfare', 'LuckSign', 'HourlyBenefits', 'ActiveStar'].entries())
    expect(await opens('list_item', index + 1, 'btn_welfare')).toBe(`${name}MainComp`)

  await pressRow(world, 'list_item', 0, 'btn_welfare')
  expect(screen.message).toBe('您携带的金币还很充足，赶紧前往游戏吧')
  await tap(world, 'btn_refuse')
  for (const left of ['剩余3次', '剩余2次', '剩余1次', '明日再来']) {
    expect(counts()[0]).toBe(left)
    // Each relief raises the coins, so they are put down to 300 again before every attempt. In the
    // last round the press is refused and the loop ends before anything is bought.
    user.change({ beans: 300 })
    await world.run()
    await pressRow(world, 'list_item', 0, 'btn_welfare')
    if (left === '明日再来') break
    await tap(world, 'relife_buy')
    await takeRewards(world)
  }
  expect(screen.toast).toBe('今日领取次数已用完，请明日再来~')

  // Both windows are open at midnight, and must show the new day.
  await world.sleepUntil(tomorrowAt(world, 0) - 30000)
  app.AppEmbedModule.instance.showRelief({})
  await world.run(30000)
  expect([screen.text('FreeComp.tip'), counts()[0]]).toEqual(['今日剩余3次', '剩余3次'])
  await tap(world, 'btn_close')

  const { UrlJumper } = await import('../src/shell/start/url-jumper')
  UrlJumper.jump('qzgame://goto_freewelfare?welfareType=prize')
  await world.run()
  expect(screen.shown).toEqual(['HallMainComp', 'WelfareCenterMainComp'])
  expect(await opens('list_ticket', 0, 'btn_go')).toBe('TaskMainComp')
  expect(await opens('list_ticket', 1, 'btn_go')).toBe('NewFirstRechargeMainComp')
  // Two videos at 30 tickets each make the 60 expected below, after which the row's video button
  // is gone.
  for (let i = 0; i < 2; i++) {
    await pressRow(world, 'list_ticket', 2, 'btn_video')
    expect(await take(world)).toEqual(['30 奖券'])
  }
  expect([user.profile.tickets, screen.find('btn_video')]).toEqual([60, null])
  await tap(world, 'btn_click')
  expect(top(world)).toBe('ExchangeMainComp')
  await tap(world, 'btn_close')
  await tap(world, 'btn_close')

  // Without ads the rows for videos are gone. A player who has enough coins is sent to play.
  const { configMgr } = await import('../src/framework/managers/config-mgr')
  configMgr.appSwitch.ad = false
  user.change({ beans: 60000 })
  await tap(world, 'list.WelfareCenter.btn')
  // Five rows were there before; the one for rewarded videos is missing now, and so is the video
  // row among the tickets.
  expect(counts()).toHaveLength(4)
  await tap(world, 'btn_prize')
  expect(column(world, 'list_ticket', 'txt_title')).toEqual(['任务', '首充礼包'])
  await tap(world, 'btn_welfare')
  await pressRow(world, 'list_item', 0, 'btn_welfare')
  await tap(world, 'btn_agree')
  await world.clock.until(() => world.place === 'table', 20000)
  expect([screen.shown.includes('WelfareCenterMainComp'), app.logic.holdsRoom, world.errors]).toEqual([false, true, []])
})

test('the hourly benefits begin while their window is open, can be taken twice, and expire', async () => {
  const world = await inHall()
  const { screen } = world
  const hourly = () => activity(world, 'HourlyBenefits')
  // One minute before the noon gift begins. The wait is rounded up to hours: one minute reads as 1
  // hour, and the 9 hours and 1 minute until the evening gift at 19:00 read as 10.
  await world.sleepUntil(tomorrowAt(world, 9, 59))
  hourly().show()
  await world.run()
  expect([screen.text('compt_noon.btn_wait'), screen.text('compt_night.btn_wait')]).toEqual([
    '1小时后领取',
    '10小时后领取',
  ])
  await tap(world, 'compt_noon.btn_wait')
  expect([screen.toast, hourly().checkPopUp('backPlaza')]).toEqual(['还未到领取时间', false])

  await world.run(60000)
  // Four gifts a day, two at noon and two in the evening. The window was open the whole time and
  // has to notice the hour by itself.
  expect(hourly().getBaseActivityData()).toEqual({ rewardsTime: 4, customData: { canGetReward: true } })
  await tap(world, 'compt_noon.btn_reward')
  expect(await take(world)).toEqual(['5万 金币'])
  await tap(world, 'compt_noon.btn_video')
  expect(await take(world)).toEqual(['10万 金币'])
  expect(screen.text('compt_noon.btn_received')).toBe('已领取')
  expect(hourly().getBaseActivityData()).toEqual({ rewardsTime: 2, customData: { canGetReward: false } })
  await tap(world, 'btn_close')

  // This is the day after, so the noon gift has not been taken yet and its time has run out by
  // 14:00.
  await world.sleepUntil(tomorrowAt(world, 14))
  hourly().show()
  await world.run()
  expect(screen.text('compt_noon.btn_expired')).toEqual('已过期')
})

test('the welfare centre says "tomorrow" only when all is taken, and its dot keeps up with the hours', async () => {
  const world = await inHall()
  const { configMgr } = await import('../src/framework/managers/config-mgr')
  const hasDot = () => !!badge(world, 'WelfareCenter')?.type
  // Counted from the end, the rows are the sign-in and the hourly benefits. So rows that come or
  // go at the top of the list do not matter.
  const counts = () => column(world, 'list_item', 'btn_welfare').slice(-3, -1)
  const claim = async (name: string, button: string) => {
    activity(world, name).show()
    await world.run()
    await tap(world, button)
    await take(world)
    await tap(world, 'btn_close')
  }
  await world.sleepUntil(tomorrowAt(world, 18, 59))
  configMgr.appSwitch.ad = false
  await claim('LuckSign', 'btn_sign')
  expect(hasDot()).toBe(false)
  // Leads from 18:59 to 19:00. Nothing was left to take after the sign-in, so the dot can come
  // from the evening gift alone.
  await world.run(60000)
  expect(hasDot()).toBe(true)

  configMgr.appSwitch.ad = true
  await claim('HourlyBenefits', 'compt_night.btn_reward')
  await tap(world, 'list.WelfareCenter.btn')
  expect(counts()).toEqual(['剩余2次', '剩余1次'])
  await tap(world, 'btn_close')
  await claim('HourlyBenefits', 'compt_night.btn_video')
  await claim('LuckSign', 'btn_all_video')
  await tap(world, 'list.WelfareCenter.btn')
  expect(counts()).toEqual(['明日再来', '明日再来'])

  // The sign-ins are loaded only a while after the login.
  world.trouble = ({ url, toServer }) => (toServer && url.includes('activity/signin') ? 4000 : undefined)
  await world.open()
  await world.login()
  await tap(world, 'list.WelfareCenter.btn')
  // The hourly benefits are known already, while the sign-ins still look untouched. When their
  // answer arrives, the open window has to correct the row.
  expect(counts()).toEqual(['剩余3次', '明日再来'])
  await world.run(4000)
  expect(counts()).toEqual(['明日再来', '明日再来'])
})

test('the welfare windows open in a chain of popups, which ends when the coins for a video are taken', async () => {
  const world = await inHall()
  const { screen, app } = world
  await world.sleepUntil(tomorrowAt(world, 20))
  const popups = app.ServiceCenter.instance.getService('PopupService')!
  // Groups rise while the sorting numbers fall, from 1 and 9 to 4 and 6, and the windows open in
  // the order of this array. isRewardsBreak lets a reward that is taken end the chain.
  for (const [i, popupName] of ['WelfareCenter', 'HourlyBenefits', 'AdSilverEgg', 'AdWelfare'].entries())
    popups.addPopup({
      popupName,
      popScene: PopupSceneType.PlayLose,
      popGroupId: i + 1,
      sortId: 9 - i,
      isRewardsBreak: true,
    })
  // Closes one window after another and notes their names until the wanted one is on top, which is
  // not noted itself. With the hall as the default it runs to the end of the chain.
  const closeAll = async (until = 'HallMainComp') => {
    const seen = []
    popups.startPopup('playLose')
    await world.run()
    while (top(world) !== until) {
      seen.push(top(world))
      await tap(world, 'btn_close')
    }
    return seen
  }

  expect(await closeAll('ADSilverEggMainComp')).toEqual(['WelfareCenterMainComp', 'HourlyBenefitsMainComp'])
  expect(screen.text('card.price')).toBe('20万')
  await tap(world, 'btn_receive')
  // The hall is bare after the reward, although AdWelfare was still to come.
  expect([await take(world), screen.shown]).toEqual([['20万 金币'], ['HallMainComp']])
  // In the second chain the window for the coins is skipped, since they are taken, and the last
  // popup gets its turn.
  expect(await closeAll()).toEqual(['WelfareCenterMainComp', 'HourlyBenefitsMainComp', 'ADWelfareMainComp'])
})

test('the activity centre shows its pages, remembers what was read, and redeems a gift card', async () => {
  const world = await inHall()
  const LIST = 'list_activity_tab'
  // Names the pages by their class, so a page that was left behind by a quick change would show up
  // as a second entry.
  const pages = () => world.screen.find('page_plugin')?.children.map((page) => page.constructor.name)
  const notice = () => rows(world, 'rich_text_compt').map((row) => row.getChild<UiText>('rich_txt')!)
  // Not a constant, because the world is reopened further down and the screen has to be read from
  // it again.
  let { screen } = world

  // A new player doesn't get the pages about the old currency and the special price.
  await tap(world, 'list.Activity.btn')
  expect([column(world, LIST, 'title'), marks(world, LIST, 'img_tip')]).toEqual([
    ['活跃之星', '礼品兑换'],
    [false, true],
  ])
  expect(pages()).toEqual(['ActiveStarMainComp'])
  // Change pages faster than they can load.
  for (const index of [1, 0, 1, 0]) rows(world, LIST)[index]!.emit('click')
  await world.run()
  expect(pages()).toEqual(['ActiveStarMainComp'])

  await screen.pick(LIST, 1)
  const [card = ''] = world.server.backend.world.giftCards
  await screen.type('input_id', '12-34')
  await tap(world, 'btn_exchange')
  expect(screen.toast).toBe('请输入正确的卡号')
  await screen.type('input_id', card)
  await tap(world, 'btn_exchange')
  expect(await take(world)).toEqual(['20万 金币'])
  await tap(world, 'btn_exchange')
  expect(screen.toast).toMatch(/^操作过于频繁，请\d+秒后尝试$/)
  // Half a minute is enough for the app to accept another try. The card is used up by then, and
  // the server's refusal must not leave the screen covered.
  await world.run(30000)
  await tap(world, 'btn_exchange')
  expect([screen.toast, screen.isCovered]).toEqual(['卡号错误或已被使用', false])
  await world.run(30000)
  // The answer to the exchange is replaced by null, so the app gets no description of the reward
  // and has to report success all the same.
  answerOtherwise(world, /giftcard/, () => null)
  world.server.backend.world.giftCards.add('another')
  await screen.type('input_id', 'another')
  await tap(world, 'btn_exchange')
  world.trouble = null
  expect(screen.toast).toBe('兑换成功')

  await tap(world, 'btn_notice')
  await screen.pick(LIST, 3)
  // The pattern allows no opening bracket in the shown text, so markup that was left unparsed
  // would fail here.
  expect([screen.text('rich_title'), ...notice().map(({ shownText, style }) => [shownText, style.align])]).toEqual([
    '防沉迷公告',
    [expect.stringMatching(/^根据国家[^[]+$/), 'left'],
    ['—— 翻簇运营团队', 'right'],
  ])
  await world.run(2000)

  await world.open()
  await world.login()
  screen = world.screen
  await tap(world, 'list.Activity.btn')
  expect([screen.find('btn_acts.img_tip'), !!screen.find('btn_notice.img_tip')]).toEqual([null, true])
  await tap(world, 'btn_notice')
  // The first and the last notice have been opened, so their dots are gone even after the reload.
  // The two in the middle keep the badge of the hall alive until they are read below.
  expect([marks(world, LIST, 'img_tip'), badge(world, 'Activity')?.type]).toEqual([[false, true, true, false], 1])
  for (const index of [1, 2]) await screen.pick(LIST, index)
  await tap(world, 'btn_close')
  expect([screen.shown, badge(world, 'Activity')?.type]).toEqual([['HallMainComp'], 0])

  const { CLOUD_KV_KEYS } = await import('../src/shell/start/app-manager')
  // Makes an old player of him: the skip mark is taken away and his registration is put back by 30
  // days, 2,592,000 seconds. The clock counts in milliseconds and is divided first.
  world.app.ServiceCenter.instance.getService('CloudKVService')!.setValue(CLOUD_KV_KEYS.actCurrencyUpdateSkip, false)
  world.app.mySelf.tag.PT_USER_REGISTER_TIME_I = world.clock.now() / 1000 - 30 * 86400
  await tap(world, 'list.Activity.btn')
  // The page about the currency now stands first and moves the other two down by one.
  for (const [index, name] of ['CurrencyUpdate', 'ActiveStar', 'SuperSaverHpBean'].entries()) {
    await screen.pick(LIST, index)
    await world.run()
    expect(pages()).toEqual([`${name}MainComp`])
  }
})
