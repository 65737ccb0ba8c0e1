import { dayStart } from '../../src/sdk/http/calendar'
import type { Account } from '../accounts'
import { GIVE, type Grant } from '../content/grant'
import { giveItem, itemOf } from '../content/items'
import { cardOf } from '../content/month-cards'
import type { Balance } from '../users'
import type { MonthCard } from './goods'

const balances: { readonly [type: number]: Balance } = {
  [GIVE.GIVE_ITEM_TYPE_WEALTH]: 'wealth',
  [GIVE.GIVE_ITEM_TYPE_HB]: 'beans',
  [GIVE.GIVE_ITEM_TYPE_AWDTICKET]: 'tickets',
}
const names: { readonly [type: number]: string } = {
  [GIVE.GIVE_ITEM_TYPE_WEALTH]: '金蛋',
  [GIVE.GIVE_ITEM_TYPE_HB]: '金币',
  [GIVE.GIVE_ITEM_TYPE_RANDOM_HB]: '金币',
  [GIVE.GIVE_ITEM_TYPE_AWDTICKET]: '奖券',
}

/** A gift as replies describe it. */
export function tellGift({ type, amount, id = 0 }: Grant) {
  const isItem = type === GIVE.GIVE_ITEM_TYPE_ITEM
  const name = isItem ? (itemOf(id)?.name ?? '') : (names[type] ?? '')
  const count = { give_item_param4: amount, give_item_count: amount, give_count: amount }
  // Leaves out `give_item_param1` for a random amount of coins. Otherwise the app would show this parameter instead of
  // the amount.
  const params = type === GIVE.GIVE_ITEM_TYPE_RANDOM_HB ? {} : { give_item_param1: isItem ? id : amount }
  return { give_item_name: name, give_item_type: type, ...params, give_item_param2: isItem ? amount : 0, ...count }
}

/** Gifts as replies list them. Month cards are left out, because the app gets them in a list of their own. */
export const tellGifts = (gifts: readonly Grant[]) => ({
  givepkg_items: gifts.filter(({ type }) => type !== GIVE.GIVE_ITEM_TYPE_MONTHCARD).map(tellGift),
})

/**
 * The time at which a month card ends. The card lasts one day longer if the player didn't claim the reward of the
 * card's first day, because he may have got the card just before midnight.
 */
export const endOf = ({ since = 0, until, lastReturn }: MonthCard, now: number): number =>
  lastReturn < since && now >= dayStart(since, 1) ? dayStart(until, 1) : until

/** Gives a player each of the grants `times` times. Returns the grants with the amounts that he got. */
export function give(
  account: Account,
  grants: readonly Grant[],
  now: number,
  random: () => number,
  times = 1,
): Grant[] {
  const { user, goods } = account
  return grants.map((grant) => {
    const { type, id = 0 } = grant
    let amount = grant.amount * times
    if (type === GIVE.GIVE_ITEM_TYPE_ITEM) giveItem(user, id, amount, Math.floor(now / 1000))
    else if (type === GIVE.GIVE_ITEM_TYPE_MONTHCARD) {
      const held = goods.cards.get(id)
      // A month card lasts for whole calendar days, today included, because it gives a reward once a day.
      const until = dayStart(Math.max(now, held?.until ?? 0), (cardOf(id)?.days ?? 0) * times)
      const since = held && endOf(held, now) > now ? held.since : now
      goods.cards.set(id, { lastReturn: 0, returns: 0, ...held, since, until })
    } else if (type === GIVE.GIVE_ITEM_TYPE_RANDOM_HB) {
      amount = id + Math.floor(random() * (grant.amount - id + 1))
      user.add('beans', amount)
    } else if (balances[type]) user.add(balances[type], amount)
    return { ...grant, amount }
  })
}
