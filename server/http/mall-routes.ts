/*
 * Lets a player look up and buy mall items, see his past purchases and savings, and claim the
 * daily gifts of his month cards. Buying is left to `purchase`, which records the sale in
 * `account.goods.sales`; the counters and the sale log both work from that list. Month cards are
 * kept in `account.goods.cards`, and a claim updates the card before it hands out the gifts.
 */
import { DAY, dateText, dayStart } from '../../src/sdk/http/calendar'
import type { Account } from '../accounts'
import { instanceOf, mallItem, mallItems, mallRecord } from '../content/mall'
import type { MallSeed } from '../content/mall-seed'
import { cardOf } from '../content/month-cards'
import { idsOf, type PlayerCall, type Routes, textOf, wholeOf } from './call'
import { endOf, give, tellGift, tellGifts } from './gifts'
import { bonusLeft, purchase, timesLeft } from './mall'
import { CODE, Refusal } from './refusal'
import { updateVipLevel } from './vip-level'

const SHIPPED = 2

/**
 * An item without a limit reports 9999 in both purchasable fields. With a limit of 3 a day and 2
 * bought today, both say 1.
 */
function countersOf(account: Account, item: MallSeed, now: number) {
  const left = timesLeft(account, item, now)
  return {
    mall_item_id: item.id,
    mall_inst_id: instanceOf(item.id),
    purchasable_times: left,
    purchasable_total_times: left,
    discountable_times: bonusLeft(account, item),
    limit_free_times: 0,
    daily_limit_qty: 0,
    daily_limit_qty_balance: 0,
  }
}

/**
 * Leaves out ids that `mallItem` doesn't know, so a reply can be shorter than the list that was
 * asked for.
 */
const knownItems = (ids: number[]): MallSeed[] => ids.flatMap((id) => mallItem(id) ?? [])

function tellCard({ goods }: Account, id: number, now: number) {
  const card = goods.cards.get(id)
  if (!card) throw new Refusal(CODE.notFound, '没有这张月卡')
  return {
    month_card_id: id,
    expire_time: dateText(endOf(card, now)),
    returned_times: card.returns,
    last_return_time: card.lastReturn ? dateText(card.lastReturn) : '',
    today_receive_flag: card.lastReturn >= dayStart(now),
    givepkg: tellGifts(cardOf(id)?.daily ?? []),
  }
}

export const mallRoutes: Routes<PlayerCall> = {
  'POST /mall/mall_item/{id}': ({ world, account, path, body }) => {
    const id = wholeOf(path.id)
    const isForUse = Boolean(body.fast_use_flag)
    const { gifts, extra, voucher } = purchase(world, account, {
      id,
      count: wholeOf(body.exchange_count, 1, 9999),
      isForUse,
      paidIn: textOf(body.price_type),
    })
    return { mall_item_id: id, ...tellGifts(gifts), aristocrat_extra_pkg_infos: extra.map(tellGift), voucher }
  },
  'POST /mall/mall_item/batch': ({ body }) => knownItems(idsOf(body.id_list)).map((item) => mallRecord(item)),
  'POST /mall/mall_item/batch/basic': ({ account, body, now }) =>
    knownItems(idsOf(body.id_list)).map((item) => countersOf(account, item, now)),
  'GET /mall/mall_inst/batch': ({ account, query, now }) =>
    idsOf(query.mall_inst_ids).map((id) => ({
      mall_inst_id: id,
      mall_item_vos: mallItems(id).map((item) => ({ ...mallRecord(item), ...countersOf(account, item, now) })),
    })),
  'GET /mall/mall_item/mall_sale_log': ({ account, query, now }) => {
    const since = now - wholeOf(query.days, 1, 365) * DAY
    const instance = Number(query.mall_inst_id ?? 0)
    // `filter` makes a new array, so the `reverse` below doesn't disturb `goods.sales`. An
    // instance of 0, or one that isn't a number, lets the sales of every instance through.
    const sales = account.goods.sales.filter(
      ({ itemId, time }) => time >= since && (!instance || instanceOf(itemId) === instance),
    )
    const size = wholeOf(query.page_size, 1, 200)
    // Pages count from 1: page 3 with 20 a page starts at index 40, after the newest 40 sales.
    const first = (wholeOf(query.page_index, 1) - 1) * size
    const records = sales.reverse().slice(first, first + size)
    return {
      total: sales.length,
      records: records.map(({ itemId, count, time }) => ({
        mall_item_id: itemId,
        exchange_count: count,
        sale_time: dateText(time),
        exchange_status: SHIPPED,
      })),
    }
  },
  'POST /mall/saving_box/batch': ({ account, body }) =>
    idsOf(body.saving_box_ids).map((id) => ({ saving_box_id: id, saving_value: account.goods.savings.get(id) ?? 0 })),
  'GET /mall/user_month_cards': ({ account, now }) => {
    const valid = [...account.goods.cards].filter(([, card]) => endOf(card, now) > now)
    return valid.map(([id]) => tellCard(account, id, now))
  },
  'PUT /mall/user_month_cards/{id}': ({ world, account, path, now }) => {
    const id = wholeOf(path.id)
    const card = account.goods.cards.get(id)
    if (!card || endOf(card, now) <= now) throw new Refusal(CODE.notFound, '没有这张月卡')
    // Compares with the start of the day, not with 24 hours ago, so a claim late one evening
    // doesn't block one early the next morning.
    if (card.lastReturn >= dayStart(now)) throw new Refusal(CODE.refused, '今日已领取')
    // `endOf` runs before `assign` writes anything, so `until` comes from the card as it was
    // before this claim.
    Object.assign(card, { until: endOf(card, now), lastReturn: now, returns: card.returns + 1 })
    give(account, cardOf(id)?.daily ?? [], now, world.around.random)
    updateVipLevel(account, now)
    return tellCard(account, id, now)
  },
}
