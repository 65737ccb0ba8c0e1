/*
 * Claims rewards of many kinds while the answer of the server is late, and checks what the player
 * is told about them. The table of claims holds each case as data: how to get there, what to
 * press, which request to delay and what should be shown. One function plays a case up to the
 * claim and records toasts and rewards instead of showing them. Two tests run over the table from
 * there, one staying with the same player and one logging in another. The last test stands apart
 * and presses a single button again and again.
 */
import { expect, test, vi } from 'vitest'
import { card } from '../server/content/grant'
import { ITEM } from '../server/content/items'
import { WEEK_CARD } from '../server/content/month-cards'
import { give } from '../server/http/gifts'
import { dayStart, HOUR } from '../src/sdk/http/calendar'
import { takeRewards } from './support/buyer'
import { inHall, tap } from './support/steps'
import type { World } from './support/world'

const UNKNOWN = '网络异常，结果请以实际到账为准'
const [MONTH_CARD, OLD_CARD] = [154026, 92005]
const STAR_MARKS = [21801006, 21801007]

async function show(world: World, name: string): Promise<void> {
  world.app.ServiceCenter.instance.getService('ActivityService')!.getActivity(name)!.show()
  await world.run()
}

/**
 * Puts the card straight into the account on the server. The app doesn't hear of that, so the
 * player logs in again to load it.
 */
async function hold(world: World, id: number): Promise<void> {
  give(world.server.backend.accounts.get(world.user.id)!, [card(id)], world.clock.now(), () => 0)
  await world.logout()
  await world.login()
  await world.run(1500)
}

/**
 * Counts hours from the next midnight and may go beyond one day: 9 + 10 * 24 is nine in the
 * morning, eleven days from today.
 */
const tomorrowAt = ({ clock }: World, hour: number) => dayStart(clock.now(), 1) + hour * HOUR

interface Claim {
  /**
   * Matches the request whose answer is delayed. A GET to the same address is let through, so the
   * pattern needn't tell loading from claiming.
   */
  request: RegExp
  /** Leads the player to where he can claim. */
  prepare?(world: World): Promise<unknown>
  activity?: string
  /** The button that claims; missing if the activity claims as soon as it is opened. */
  button?: string
  /** The rewards in the reward window; '' for none. */
  shown: string
  /** The toasts that the player sees besides the reward window. */
  said?: string[]
}

/**
 * The anchor at the end keeps these patterns to addresses that end in a number, so signin/award
 * doesn't match here.
 */
const sign = /signin\/\d+$/
const mallItem = /mall_item\/\d+$/
const cards = /user_month_cards\/\d+$/

const claims: Record<string, Claim> = {
  "a newcomer's day": {
    request: /signin\/award/,
    prepare: (world) => tap(world, 'list.ComerWelfare.btn'),
    button: 'signin_item_1.btn_recive',
    shown: '50000金币',
  },
  'a task': {
    request: /quest/,
    prepare: async ({ user }) => user.happened('hand', undefined, 3),
    activity: 'Task',
    button: 'btn_recive',
    shown: '20000金币',
  },
  'all star quests': {
    request: /quest/,
    prepare: async ({ user }) => user.happened('second', undefined, 15 * 60),
    activity: 'ActiveStar',
    button: 'btn_recive_all',
    shown: '30000金币',
  },
  'star marks': {
    request: mallItem,
    prepare: async ({ user }) => STAR_MARKS.map((mark) => user.give(mark, 2)),
    activity: 'ActiveStar',
    shown: '10000金币',
  },
  'a perk of the update': {
    request: sign,
    prepare: (world) => world.sleepUntil(tomorrowAt(world, 9 + 10 * 24)),
    activity: 'NewVersionPerks',
    button: 'comp_reward_1.button_get',
    shown: '50000金币',
  },
  'a lucky sign-in': { request: sign, activity: 'LuckSign', button: 'btn_sign', shown: '5奖券' },
  'all lucky sign-ins': {
    request: sign,
    // The same steps as in the next case but one difference: here the answer of a sign-in is late,
    // there that of the mall item that uses up the card. The player must be told the same in both.
    prepare: async ({ user }) => user.give(ITEM.allSign),
    activity: 'LuckSign',
    button: 'btn_all_tools',
    shown: '20000金币 1记牌器 5奖券',
    said: ['全签卡道具使用成功!'],
  },
  'the card for all lucky sign-ins': {
    request: mallItem,
    prepare: async ({ user }) => user.give(ITEM.allSign),
    activity: 'LuckSign',
    button: 'btn_all_tools',
    shown: '20000金币 1记牌器 5奖券',
    said: ['全签卡道具使用成功!'],
  },
  'a letter': {
    request: /mail\/\d+\/attachment/,
    async prepare(world) {
      await show(world, 'Message')
      await world.screen.pick('mail_list')
      await world.run()
    },
    button: 'receive_btn',
    shown: '20000金币',
  },
  'all letters': {
    request: /mail\/attachment/,
    activity: 'Message',
    button: 'receive_btn',
    shown: '20000金币',
    said: ['奖励领取成功！'],
  },
  // Only the lost answer tells what the gift card was worth.
  'a gift card': {
    request: /giftcard/,
    // Takes the code from the server's own list, so it is one that can be redeemed.
    async prepare(world) {
      const [code = ''] = world.server.backend.world.giftCards
      await tap(world, 'list.Activity.btn')
      await world.screen.pick('list_activity_tab', 1)
      await world.screen.type('input_id', code)
    },
    button: 'btn_exchange',
    shown: '',
    said: [expect.stringContaining('操作过于频繁'), UNKNOWN],
  },
  'a month card': {
    request: cards,
    prepare: (world) => hold(world, MONTH_CARD),
    activity: 'MonthCard',
    shown: '300000金币 2超级加倍卡',
  },
  'an old month card': {
    request: cards,
    prepare: (world) => hold(world, OLD_CARD),
    activity: 'LimitTimeAristocrat',
    shown: '200000金币',
  },
  'the week card': {
    request: cards,
    prepare: (world) => hold(world, WEEK_CARD),
    activity: 'NewFirstRechargeWeekCard',
    button: 'btn_reward',
    shown: '300000金币',
  },
  'a day of the first recharge': {
    request: sign,
    // Buys the offer today, which brings the rewards of the first day, and moves on to the next
    // morning, when the second day can be claimed.
    async prepare(world) {
      world.user.change({ gold: 60 })
      await show(world, 'NewFirstRecharge')
      await tap(world, 'btn_buy', 'btn_agree')
      await takeRewards(world)
      await world.sleepUntil(tomorrowAt(world, 9))
    },
    activity: 'NewFirstRecharge',
    button: 'btn_claim',
    shown: '600000金币 5记牌器 1超级加倍卡',
  },
  'coins for a video': {
    request: mallItem,
    activity: 'AdSilverEgg',
    button: 'btn_receive',
    shown: '200000金币',
  },
  // The reward is random, and only the lost answer tells it.
  'a video of the welfare': {
    request: mallItem,
    activity: 'AdWelfare',
    button: 'btn_video',
    shown: '',
    said: ['看广告领福利已到账'],
  },
  'a reward at noon': {
    request: mallItem,
    prepare: (world) => world.sleepUntil(tomorrowAt(world, 11)),
    activity: 'HourlyBenefits',
    button: 'compt_noon.btn_reward',
    shown: '50000金币',
  },
  relief: {
    request: /relief/,
    async prepare(world) {
      world.user.change({ beans: 300 })
      await world.run(500)
      world.app.AppEmbedModule.instance.showRelief({ fromScene: '测试' })
      await world.run()
    },
    button: 'relife_buy',
    shown: '200000金币',
  },
}

/** Claims a reward. The server grants it, but its answer comes only after the app's request has timed out. */
async function claimWithLateAnswer({ request, prepare, activity, button }: Claim) {
  const world = await inHall(2000)
  const { screen, app } = world
  const told = { said: [] as string[], shown: [] as string[], gained: 0 }
  await prepare?.(world)
  await world.run()
  // An activity with a button is opened before the trouble starts. One without a button claims on
  // opening, so it is opened only at the end of this function.
  if (activity && button) await show(world, activity)
  // The spies come after the preparation. A purchase made there still shows its own reward window
  // and leaves nothing in the record.
  vi.spyOn(app.AppEmbedModule.instance, 'showToast').mockImplementation((text: string) => void told.said.push(text))
  vi.spyOn(app.AppEmbedModule.instance, 'showReciveRewardsComp').mockImplementation((rewards) => {
    told.shown.push(...rewards.map(({ itemNum, itemName }) => `${itemNum}${itemName}`))
    return true
  })
  // This array keeps growing, so its last entry is the latest request that the server has taken
  // when a reply is on its way.
  const asked = vi.spyOn(world.server.backend, 'request').mock.calls
  world.trouble = ({ kind, url }) => {
    if (kind !== 'reply' || !request.test(url) || asked.at(-1)?.[0].method === 'GET') return undefined
    // Only one answer is delayed. If the app or the player asks again, that answer arrives in
    // time.
    world.trouble = null
    return 15000
  }
  if (button) await screen.press(button)
  else if (activity) await show(world, activity)
  return { world, told }
}

test.each(Object.entries(claims))('%s is shown, or called unknown, when its answer is lost', async (_, claim) => {
  const { world, told } = await claimWithLateAnswer(claim)
  const { screen } = world
  await world.run(3500)
  if (screen.find('btn_cancle')) await screen.press('btn_cancle')
  // After giving up the wait, the player presses again if the button is still there and nothing
  // lies over it. The reward must still be shown no more than once.
  if (claim.button && !screen.isCovered && screen.find(claim.button)) await screen.press(claim.button)
  // Together with the 3.5 seconds above this outlasts the delay of 15 seconds, so the late answer
  // has come in before the record is checked.
  await world.run(20000)
  expect([told.shown.join(' '), told.said]).toEqual([claim.shown, claim.said ?? []])
})

test.each(Object.entries(claims))('%s is neither shown nor mentioned to the next player', async (_, claim) => {
  const { world, told } = await claimWithLateAnswer(claim)
  await world.logout()
  // The next player is in the hall before the request of the last one times out.
  await world.login({ phone: '13800000002' })
  // Clears the record only after the second login, since what was said up to then was not said to
  // this player. The fields are replaced and not the object, because the spies write through it.
  told.said = []
  told.shown = []
  await world.run(20000)
  expect([told.shown, told.said]).toEqual([[], []])
})

test('when all answers come too late, a lucky sign-in is paid once, however often the button is pressed', async () => {
  const world = await inHall(2000)
  const { screen, user } = world
  const signins = () => [...world.server.backend.accounts.get(user.id)!.goods.signins.values()]
  const signed = () => signins().filter(({ days }) => days.length > 0).length
  await show(world, 'LuckSign')
  // Unlike in the table, this delays each answer about sign-ins, including that to a repeated
  // question, until the trouble is lifted after six presses.
  world.trouble = ({ kind, url }) => (kind === 'reply' && url.includes('signin') ? 7000 : undefined)
  for (let press = 0; press < 6; press++) {
    await screen.press('btn_sign')
    await world.run(30000)
    // The first press already signs on the server, and the others must not sign again. No reward
    // window opens, as the app has heard nothing it could show.
    expect([signed(), screen.shown.at(-1)]).toEqual([1, 'LuckSignMainComp'])
  }
  world.trouble = null
  await screen.press('btn_sign')
  await world.run(3000)
  expect([signed(), screen.shown.at(-1)]).toEqual([1, 'ReceiveRewardsComp'])
})
