/*
 * Answers the app's requests for free rewards and keeps account of what a player has already
 * taken. The quest, relief and referral routes run their checks first, then record the reward as
 * taken, and only then call `give`, so a refused request changes nothing. What `give` returns goes
 * through `tellGifts` into the reply, except for relief, which answers with its new state.
 * Check-ins are left to the functions of `./signins`.
 */
import { dayStart } from '../../src/sdk/http/calendar'
import type { Account } from '../accounts'
import { coins } from '../content/grant'
import { questOf } from '../content/quests'
import { BROKEN_LINE } from '../content/rooms'
import { reliefOf } from '../content/vip'
import { activeLevel, QUEST_DONE } from '../users'
import { type PlayerCall, type Routes, textOf, wholeOf } from './call'
import { give, tellGifts } from './gifts'
import { CODE, Refusal } from './refusal'
import { signIn, signinState, takeAward } from './signins'

const RELIEFS_A_DAY = 3
const GIFT_CARD = [coins(200000)]

/** The only other app that is recommended to players. A player is rewarded for his first visits to it. */
const REFERRAL = { id: 1, times: 3, gives: [coins(10000)] }

/**
 * Counts only the reliefs taken since the day began; older times stay in the list but no longer
 * matter. After two reliefs today, `last_times` is 3 - 2 = 1, the number still left. The gift
 * shown follows the player's active VIP level at this moment.
 */
function reliefState(account: Account, now: number) {
  const today = account.goods.reliefs.filter((time) => time >= dayStart(now)).length
  return {
    last_times: RELIEFS_A_DAY - today,
    daily_relieve_times: RELIEFS_A_DAY,
    today_relieve_times: today,
    assets_relief_cond: BROKEN_LINE,
    givepkg: tellGifts([coins(reliefOf(activeLevel(account.user, now)))]),
  }
}

/**
 * Throws at the first condition that fails. Savings are looked at before the purse, so a player
 * with coins in the bank gets the bank's own code and not the plain `refused`. With exactly
 * `BROKEN_LINE` coins in the purse there is no relief.
 */
function refuseRelief(account: Account, now: number): void {
  const { profile, bank } = account.user
  if (bank.beans > 0) throw new Refusal(CODE.reliefBankCoins, '保险箱有可使用金币')
  if (bank.wealth > 0) throw new Refusal(CODE.reliefBankEggs, '保险箱有可使用金蛋')
  if (profile.beans >= BROKEN_LINE) throw new Refusal(CODE.refused, '不满足领取救济金条件')
  if (reliefState(account, now).last_times <= 0) throw new Refusal(CODE.refused, '今日救济金已领完')
}

/** Routes for rewards that cost nothing: for quests, daily check-ins, relief, visits to another app, and gift cards. */
export const rewardRoutes: Routes<PlayerCall> = {
  'PUT /quest/{id}': ({ world, account, path, now }) => {
    const id = wholeOf(path.id)
    const seed = questOf(id)
    const quest = account.user.quests.get(id)
    if (!seed || !quest) throw new Refusal(CODE.notFound, '任务不存在')
    if (quest.rewarded) throw new Refusal(CODE.refused, '任务奖励已领取')
    if (quest.status !== QUEST_DONE) throw new Refusal(CODE.questNotDone, '任务尚未完成')
    if (seed.list === 'vip' && activeLevel(account.user, now) === 0)
      throw new Refusal(CODE.refused, '激活贵族后可领取任务')
    if (seed.only && !seed.only(account.user, now)) throw new Refusal(CODE.refused, '不满足领取条件')
    // Marked before the gift is given, so a second request stops at the `rewarded` check above.
    account.user.changeQuest(id, { rewarded: true })
    return tellGifts(give(account, seed.gives, now, world.around.random))
  },

  'GET /activity/signin/{id}': ({ account, path, now }) => signinState(account, wholeOf(path.id), now),
  'POST /activity/signin/{id}': ({ world, account, path }) => signIn(world, account, wholeOf(path.id)),
  'PUT /activity/signin/award': ({ world, account, body }) =>
    takeAward(world, account, wholeOf(body.signin_class_id), wholeOf(body.signin_reward_id)),

  'GET /activity/relief/{id}': ({ account, now }) => reliefState(account, now),
  'PUT /activity/relief/{id}': ({ world, account, now }) => {
    refuseRelief(account, now)
    // Must come before the reply is built, so that its counts include this relief.
    account.goods.reliefs.push(now)
    give(account, [coins(reliefOf(activeLevel(account.user, now)))], now, world.around.random)
    return reliefState(account, now)
  },

  'GET /activity/referral/reward_times': ({ account }) => {
    const taken = account.goods.referrals.get(REFERRAL.id) ?? 0
    return [{ referral_id: REFERRAL.id, remaining_times: REFERRAL.times - taken, reward_times: taken }]
  },
  'POST /activity/referral/reward': ({ world, account, body, now }) => {
    const taken = account.goods.referrals.get(REFERRAL.id) ?? 0
    // With `times` at 3, requests that find 0, 1 or 2 taken are paid, and the next one is refused.
    if (body.referral_id !== REFERRAL.id || taken >= REFERRAL.times) throw new Refusal(CODE.refused, '没有可领取的奖励')
    account.goods.referrals.set(REFERRAL.id, taken + 1)
    return { givepkg: tellGifts(give(account, REFERRAL.gives, now, world.around.random)) }
  },

  'POST /activity/giftcard/exchange': ({ world, account, body, now }) => {
    // `delete` is true only for a code that was still there, so one call both checks the card and
    // uses it up.
    if (!world.giftCards.delete(textOf(body.gift_card_code))) throw new Refusal(CODE.refused, '卡号错误或已被使用')
    return { givepkg_info_vo: tellGifts(give(account, GIFT_CARD, now, world.around.random)) }
  },
}
