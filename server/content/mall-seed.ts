import type { Condition } from './conditions'
import { coins, type Grant } from './grant'

/**
 * The kinds of price. The keys are the names in the app's purchase requests, the values are the numbers in the content
 * files.
 */
export const PRICE = { free: 0, gold: 1, wealth: 2, happyBeans: 3, ticket: 4, item: 5, advise: 9 } as const
export type PriceKind = keyof typeof PRICE

/** When a purchase limit starts again: every day, or never. */
export type Period = 'day' | 'ever'

export interface MallSeed {
  id: number
  name: string
  price: [kind: PriceKind, amount: number]
  gives: Grant[]
  /** What each of the first `times` purchases gives in addition to the item's own `gives`. */
  bonus?: { gives: Grant[]; times: number }
  /** How often a player can buy the item, in a day or ever. */
  limit?: [times: number, period: Period]
  /** The ids of all items that share one limit, this item among them. */
  alike?: number[]
  /** The shop's lists that show the item. */
  tags?: string[]
  /** The name of a picture in the package "common". */
  picture?: string

  // Of the fields below, the app is told only `paidWith`.

  /** The id of the item with which the price is paid. */
  paidWith?: number
  /** The lowest VIP level at which a player can have the item. */
  vip?: number
  only?: Condition
  /** The player can have the item only between these hours of the day. */
  hours?: [from: number, to: number]
  /** `id` is another item. The player can have this item only after he has had that other item `times` times today. */
  after?: [id: number, times: number]
  /** The ids of other items. A player who has had one of those items today can't have this item. */
  unless?: number[]
  /** The id of a piggy bank. The purchase gives the player the coins in this bank, and leaves the bank empty. */
  box?: number
}

/** How many coins the shop sells for an amount of premium coin (`gold`), multiplied by `times`. */
export const worth = (gold: number, times = 1): Grant => coins(Math.round(gold * 20000 * times))

/** A pack of coins, sold for premium coin once a day. */
export const pack = (id: number, name: string, gold: number, times: number, ...more: Grant[]): MallSeed => ({
  id,
  name,
  price: ['gold', gold],
  gives: [worth(gold, times), ...more],
  limit: [1, 'day'],
})

export const free = (id: number, name: string, limit: MallSeed['limit'], ...gives: Grant[]): MallSeed => ({
  id,
  name,
  price: ['free', 0],
  gives,
  limit,
})

/** An item that a player gets for watching a video, up to `times` times a day. */
export const forVideo = (id: number, name: string, times: number, ...gives: Grant[]): MallSeed => ({
  id,
  name,
  price: ['advise', 0],
  gives,
  limit: [times, 'day'],
})

/** An item that is paid with another item. */
export const traded = (id: number, name: string, paidWith: number, ...gives: Grant[]): MallSeed => ({
  id,
  name,
  price: ['item', 1],
  gives,
  limit: [999, 'day'],
  paidWith,
})
