import { dayStart, hourOf } from '../../src/sdk/http/calendar'
import type { Account } from '../accounts'
import { coins, coinsIn, type Grant } from '../content/grant'
import { props } from '../content/items'
import { mallItem } from '../content/mall'
import type { MallSeed, PriceKind } from '../content/mall-seed'
import { banks } from '../content/piggy-banks'
import { shopBonusOf } from '../content/vip'
import { activeLevel, type Balance } from '../users'
import type { ApiWorld } from './call'
import { give } from './gifts'
import { secretText } from './passes'
import { CODE, Refusal } from './refusal'

/**
 * Milliseconds for which an offer stays open after the end of its hours, for players who have begun to watch the
 * offer's video before the end.
 */
const VIDEO_LASTS = 5 * 60 * 1000

/** For an item without a limit, the app is told that the player can buy the item this many more times. */
const PLENTY = 9999

const balanceOf: { readonly [kind in PriceKind]?: Balance } = {
  gold: 'gold',
  wealth: 'wealth',
  happyBeans: 'beans',
  ticket: 'tickets',
}

function timesBought({ goods }: Account, itemIds: number[], since = 0): number {
  const sales = goods.sales.filter((sale) => itemIds.includes(sale.itemId) && sale.time >= since)
  return sales.reduce((sum, sale) => sum + sale.count, 0)
}

/** How often the player may still buy an item. */
export function timesLeft(account: Account, { id, limit, alike = [id] }: MallSeed, now: number): number {
  if (!limit) return PLENTY
  const [times, period] = limit
  return Math.max(0, times - timesBought(account, alike, period === 'day' ? dayStart(now) : 0))
}

export const bonusLeft = (account: Account, { id, bonus }: MallSeed): number =>
  bonus ? Math.max(0, bonus.times - timesBought(account, [id])) : 0

function refuseUnfit(account: Account, item: MallSeed, count: number, now: number): void {
  const [from, to] = item.hours ?? [0, 24]
  const [earlier, times] = item.after ?? [0, 0]
  if (count > timesLeft(account, item, now)) throw new Refusal(CODE.refused, '已达购买上限')
  if (item.unless && timesBought(account, item.unless, dayStart(now)) > 0)
    throw new Refusal(CODE.refused, '今日已购买其它礼包')
  const gained = coinsIn(item.gives) * (count - 1)
  if (item.only && !item.only(account.user, now, gained)) throw new Refusal(CODE.refused, '不满足领取条件')
  if (activeLevel(account.user, now) < (item.vip ?? 0)) throw new Refusal(CODE.refused, '贵族等级不足')
  if (hourOf(now) < from || hourOf(now - VIDEO_LASTS) >= to || timesBought(account, [earlier], dayStart(now)) < times)
    throw new Refusal(CODE.refused, '还不能领取')
}

const isProp = ({ id }: MallSeed): boolean => props.some(({ mallId }) => mallId === id)

function pay(world: ApiWorld, { user }: Account, item: MallSeed, count: number): void {
  const [kind, price] = item.price
  const balance = balanceOf[kind]
  const total = price * count
  const held = balance === 'beans' ? world.heldCoins(user.id, isProp(item)) : 0
  if (held > 0 && user.profile.beans - total < held) throw new Refusal(CODE.cantAfford, '游戏中请保留足够的财富！')
  const isPaid = balance ? user.spend(balance, total) : !item.paidWith || user.take(item.paidWith, total)
  if (!isPaid) throw new Refusal(CODE.cantAfford, '余额不足')
}

/** The coins in a piggy bank. Throws when the bank holds too few coins to be broken open. */
function savedIn({ goods }: Account, box: number): number {
  const saved = goods.savings.get(box) ?? 0
  if (saved < (banks.find(({ id }) => id === box)?.least ?? 0)) throw new Refusal(CODE.refused, '储蓄罐还不能取出')
  return saved
}

export interface PurchaseRequest {
  id: number
  count: number
  /**
   * The kind of price that the buyer was shown. If the item's price is of another kind by now, the purchase is refused.
   */
  paidIn?: string
  /**
   * True if the buyer throws the items at another player right away. Instead of the items, he then gets a voucher: a
   * text that his app sends when he throws them. Has no effect on items that can't be thrown.
   */
  isForUse?: boolean
}

export interface Purchase {
  gifts: Grant[]
  /** What the buyer gets in addition because of his VIP level. */
  extra: Grant[]
  voucher?: string
}

/**
 * Takes the price of an item from the player, and gives him what the item brings. If the purchase is refused, changes
 * nothing.
 */
export function purchase(
  world: ApiWorld,
  account: Account,
  { id, count, paidIn, isForUse }: PurchaseRequest,
): Purchase {
  const { around } = world
  const now = around.clock.now()
  const item = mallItem(id)
  if (!item) throw new Refusal(CODE.notFound, '商品不存在')
  if (paidIn && paidIn !== item.price[0]) throw new Refusal(CODE.badRequest, '价格已变化，请重试')
  refuseUnfit(account, item, count, now)
  const saved = item.box ? savedIn(account, item.box) : 0
  const more = Math.min(count, bonusLeft(account, item))
  pay(world, account, item, count)

  account.goods.sales.push({ itemId: id, count, time: now })
  const handOut = (grants: readonly Grant[], times: number) => give(account, grants, now, around.random, times)
  const thing = item.gives[0]
  if (isForUse && isProp(item) && thing?.id) {
    const voucher = secretText(around.random)
    const amount = thing.amount * count
    account.user.vouchers.set(voucher, { itemId: thing.id, count: amount })
    return { gifts: [{ ...thing, amount }], extra: [], voucher }
  }
  const gifts = handOut(item.gives, count)
  if (more > 0 && item.bonus) gifts.push(...handOut(item.bonus.gives, more))
  if (item.box) {
    gifts.push(...handOut([coins(saved)], 1))
    account.goods.savings.set(item.box, 0)
  }
  const bonus = item.tags?.includes('hpbean3') ? shopBonusOf(activeLevel(account.user, now)) : 0
  const extra = item.gives.map((grant) => ({ ...grant, amount: Math.floor((grant.amount * bonus) / 100) }))
  return { gifts, extra: bonus > 0 ? handOut(extra, count) : [] }
}
