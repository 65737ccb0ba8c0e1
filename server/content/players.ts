import { DAY, dayStart, daysBetween } from '../../src/sdk/http/calendar'
import type { Account } from '../accounts'
import { sendMail } from '../http/mail-routes'
import { updateVipLevel } from '../http/vip-level'
import { QUEST_ACCEPTED, type QuestState, type User } from '../users'
import { isLongAbsence } from './conditions'
import { coins } from './grant'
import { giveItem, ITEM, SLOT } from './items'
import { afterHand, banks } from './piggy-banks'
import { quests, returnerQuests } from './quests'
import { rechargeOf } from './recharges'
import { levelOf } from './vip'

const unbegun = (): QuestState => ({ status: QUEST_ACCEPTED, rewarded: false, counts: [0] })

/**
 * Gives an account the quests and the slots for decorations that the account doesn't have yet. Also makes its piggy
 * banks gain coins after every hand.
 */
export function equip({ user, goods }: Account): void {
  for (const slot of Object.values(SLOT)) if (!user.slots.has(slot)) user.slots.set(slot, 0)
  for (const { id, event, goal } of quests) user.quests.set(id, { ...unbegun(), ...user.quests.get(id), event, goal })
  user.watch({
    played: (grade) => {
      for (const bank of banks) goods.savings.set(bank.id, afterHand(bank, goods.savings.get(bank.id) ?? 0, grade))
    },
  })
}

/**
 * Gives a new player his first coins and items. The welcome letter holds only further coins and no items, because the
 * app's welcome window says that the player has the items already. `now` is in milliseconds.
 */
export function welcome(account: Account, now: number): void {
  const { user } = account
  const seconds = Math.floor(now / 1000)
  Object.assign(user.profile, { beans: 60000, faceId: user.id % 8, gender: 1 + (user.id % 2) })
  user.labels.PT_USER_REGISTER_TIME_I = seconds
  giveItem(user, ITEM.newcomer, 1, seconds)
  giveItem(user, ITEM.supplement, 3, seconds)
  giveItem(user, ITEM.cardCounter, 3, seconds)
  giveItem(user, ITEM.superDouble, 2, seconds)
  const body = '感谢您加入翻簇！\n这是为您准备的见面礼，祝您游戏愉快。'
  sendMail(account, { title: '欢迎来到翻簇', body, gives: [coins(20000)], time: now })
}

/** How many star marks (items with the id `mark`) the user got from star quests on the day of his last visit. */
const marksEarned = (user: User, mark: number): number =>
  quests
    .flatMap(({ id, gives }) => (user.quests.get(id)?.rewarded ? gives : []))
    .reduce((sum, { id, amount }) => sum + (id === mark ? amount : 0), 0)

/**
 * What a player gets when he returns after a long absence: a free mall item (`mallId`), and a daily check-in with
 * rewards (`signinId`), which is open to players who hold this item.
 */
const RETURN = { mallId: 155375, signinId: 2108197427 }

/** Resets the rewards for returning players, so that the player gets them at every return. */
function welcomeBack({ user, goods }: Account): void {
  goods.sales = goods.sales.filter(({ itemId }) => itemId !== RETURN.mallId)
  goods.signins.delete(RETURN.signinId)
  for (const { id } of returnerQuests) user.changeQuest(id, unbegun())
}

const paidPrices = ({ goods }: Account): number[] =>
  goods.orders.filter(({ isPaid }) => isPaid).map(({ rechargeId }) => rechargeOf(rechargeId)?.price ?? 0)

/**
 * Called whenever a player logs in, sends a request or plays a hand. On a new day his daily quests begin anew, and he
 * loses a VIP level that a month card lent him. The marks that he got from star quests before yesterday expire.
 */
export function greet(account: Account, now: number): void {
  const { user, goods } = account
  const [last, today] = [goods.day, dayStart(now)]
  if (today <= last) return
  goods.day = today
  if (last === 0) return
  updateVipLevel(account, now)
  const daysAway = daysBetween(last, today)
  user.labels.PT_USER_LAST_LOGIN_TIME_1D_1D_D_O = daysAway
  // Updates this label only once a day, because the app chooses its offers by the label. If a purchase changed the
  // label at once, the app would show the day's offers again, at other prices.
  user.labels.PT_USER_MAXPAY_YT_O = Math.max(user.labels.PT_USER_MAXPAY_YT_O ?? 0, ...paidPrices(account))
  if (isLongAbsence(daysAway)) welcomeBack(account)
  for (const mark of [ITEM.oddStar, ITEM.evenStar])
    user.take(mark, user.itemCount(mark) - (daysAway === 1 ? marksEarned(user, mark) : 0))
  for (const { id } of quests.filter(({ isDaily }) => isDaily)) user.changeQuest(id, unbegun())
}

/**
 * Turns a new account into that of a regular player, with items, letters and purchases, so that every screen has
 * something to show.
 */
export function makeRegular(account: Account, now: number): void {
  const { user, goods } = account
  const seconds = Math.floor(now / 1000)
  const points = 1200
  Object.assign(user.profile, { nickname: '山月', beans: 1285000, gold: 1280, wealth: 300, tickets: 260, charm: 12 })
  Object.assign(user.record, { score: 1250, win: 168, lost: 140, draw: 4, flee: 2 })
  Object.assign(user.vip, { point: points, level: levelOf(points), expiry: seconds + 30 * 86400 })
  user.profile.vipGrade = user.vip.level
  user.isFirstLogin = false
  user.lastLogin = seconds - 86400
  Object.assign(user.labels, { PT_USER_REGISTER_TIME_I: seconds - 200 * 86400, PT_USER_MAXPAY_YT_O: 30 })

  user.items.clear()
  const things = [ITEM.cardCounter, ITEM.superDouble, ITEM.allSign, ITEM.wildCard, ITEM.clearScore]
  for (const id of [...things, ...things, ...[2301, 2230, 2503, 2701]]) giveItem(user, id, 1, seconds)
  user.slots.set(SLOT.headFrame, 2301)

  for (const { id, most } of banks) goods.savings.set(id, most * 0.85)
  goods.cards.set(154026, { until: dayStart(now, 20), lastReturn: now - DAY, returns: 10 })
  goods.orders.push({ number: `${user.id}-1`, rechargeId: 218, time: now - 10 * DAY, isPaid: true, mallItemId: 0 })
  goods.sales.push({ itemId: 185203, count: 1, time: now - 2 * DAY })
  sendMail(account, { title: '维护公告', body: '服务器将于周四凌晨维护，请提前结束对局。', gives: [], time: now - DAY })
  sendMail(account, {
    title: '活动奖励',
    body: '恭喜您在周末活动中获奖！',
    gives: [coins(100000)],
    time: now - 3600000,
  })
}
