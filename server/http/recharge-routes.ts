import { PAID_LINK } from '../../src/sdk/core/sdk-defs'
import { dateText } from '../../src/sdk/http/calendar'
import type { Account } from '../accounts'
import { type RechargeSeed, rechargeOf } from '../content/recharges'
import { POINTS_A_YUAN } from '../content/vip'
import { type ApiWorld, type PlayerCall, type Routes, textOf, wholeOf } from './call'
import type { Order } from './goods'
import { purchase } from './mall'
import { secretText } from './passes'
import { CODE, Refusal } from './refusal'
import { updateVipLevel } from './vip-level'

/** The payment type for which the app opens the operator's own pay page. */
const WEB_PAYMENT = 108
/**
 * The status of an order in the payment list. An unpaid order is doubtful, because nobody tells this back end whether
 * its money will still come.
 */
const STATUS = { paid: 1, doubtful: 4 }

/** How many unpaid orders of a player are kept. */
const UNPAID_KEPT = 50

/** Path of the local pay page, the till. */
export const TILL = '/recharge/till'

function createOrder({ world, account, body, now }: PlayerCall) {
  const recharge = rechargeOf(wholeOf(body.recharge_id))
  if (!recharge) throw new Refusal(CODE.notFound, '充值项不存在')
  const order: Order = {
    // The number is hard to guess, because anybody who knows it can mark the order as paid.
    number: `${account.user.id}-${secretText(world.around.random)}`,
    rechargeId: recharge.id,
    time: now,
    isPaid: false,
    mallItemId: body.mall_auto_exchange ? wholeOf(body.mall_item_id) : 0,
  }
  const { goods } = account
  const stale = goods.orders.filter(({ isPaid }) => !isPaid).slice(UNPAID_KEPT - 1)
  goods.orders = [order, ...goods.orders.filter((each) => !stale.includes(each))]
  return {
    recharge_order_no: order.number,
    third_order_id: order.number,
    product_id: String(recharge.id),
    product_name: `${recharge.gold}Z币`,
    price: recharge.price,
    msg: '',
  }
}

const createLink = (call: PlayerCall) => {
  const order = createOrder(call)
  return { ...order, url: `http://${call.world.host}${TILL}?order_no=${order.recharge_order_no}` }
}

/** Seconds after a payment until a VIP level expires. */
const VIP_LASTS = 30 * 86400

function reward(account: Account, { price, gold }: RechargeSeed, now: number): void {
  const { user } = account
  user.add('gold', gold)
  const point = user.vip.point + price * POINTS_A_YUAN
  user.changeVip({ point, frozen: false, expiry: Math.floor(now / 1000) + VIP_LASTS })
  updateVipLevel(account, now)
  user.happened('pay')
}

function findOrder({ accounts }: ApiWorld, number: string) {
  const account = accounts.get(Number.parseInt(number, 10))
  const order = account?.goods.orders.find((each) => each.number === number)
  const recharge = rechargeOf(order?.rechargeId ?? 0)
  if (!account || !order || !recharge) throw new Refusal(CODE.notFound, '订单不存在')
  return { account, order, recharge }
}

/**
 * Marks an order as paid and gives the player the premium coin that he has ordered. If the order names a mall item that
 * the player can still have, also buys this item for him.
 */
export function settle(world: ApiWorld, number: string): void {
  const { account, order, recharge } = findOrder(world, number)
  if (order.isPaid) return
  order.isPaid = true
  reward(account, recharge, world.around.clock.now())
  try {
    if (order.mallItemId) purchase(world, account, { id: order.mallItemId, count: 1 })
  } catch (error) {
    // The player can't have the mall item any more, so he keeps the premium coin.
    if (!(error instanceof Refusal)) throw error
  }
}

export const rechargeRoutes: Routes<PlayerCall> = {
  'GET /afd/payment/usable': () => ({ payment_type: WEB_PAYMENT }),
  'POST /recharge/web/order': createOrder,
  'POST /recharge/app/pay/{platform}': createOrder,
  'POST /recharge/mini/pay/{platform}': createOrder,
  'POST /recharge/agg/pay/{platform}': createLink,
  'GET /recharge/app/order_list': ({ account, query }) =>
    account.goods.orders
      .filter(({ isPaid }) => textOf(query.recharge_status) !== '0' || !isPaid)
      .map(({ number, rechargeId, time, isPaid }) => ({
        order_no: number,
        recharge_time: dateText(time),
        deal_price: `${rechargeOf(rechargeId)?.price}元`,
        recharge_status_enum: isPaid ? STATUS.paid : STATUS.doubtful,
      })),
}

const page = (content: string) => `<!doctype html><meta charset="utf-8"><title>收银台</title>
<style>body{margin:0;height:100vh;display:grid;place-content:center;gap:24px;text-align:center;font:24px sans-serif;color:#f8eed6;background:#071b20}button{font:inherit;padding:12px 48px;border:0;border-radius:16px;background:#f3c05c}</style>
${content}`

const DONE = `支付成功<script>parent.postMessage('${PAID_LINK}','*')</script>`

/**
 * The local pay page for an order, with a button that confirms the payment. `isConfirmed`: the player has pressed the
 * button. The order then counts as paid, although no money moves.
 */
export function tillPage(world: ApiWorld, number: string, isConfirmed: boolean): string {
  const { order, recharge } = findOrder(world, number)
  if (isConfirmed) settle(world, number)
  if (order.isPaid) return page(DONE)
  return page(`${recharge.gold}Z币　${recharge.price}元<form method="post"><button>确认支付</button></form>`)
}
