import type { Condition } from './conditions'
import { coins, type Grant } from './grant'

/** Kinds of prices by the words that purchases use, with their numbers in the content files. */
export const PRICE = { free: 0, gold: 1, wealth: 2, happyBeans: 3, ticket: 4, item: 5, advise: 9 } as const
export type PriceKind = keyof typeof PRICE

/** Limits begin anew on each day, or never. */
export type Period = 'day' | 'ever'

export interface MallSeed {
  id: number
  name: string
  price: [kind: PriceKind, amount: number]
  gives: Grant[]
  /** On top, the first so many times. */
  bonus?: { gives: Grant[]; times: number }
  limit?: [times: number, period: Period]
  /** The items that share its limit, itself among them. */
  alike?: number[]
  /** Where the shop lists it. */
  tags?: string[]
  /** Of the package "common". */
  picture?: string

  // The rest stays on the server.

  /** The item that is its price. */
  paidWith?: number
  /** The lowest VIP level that may have it. */
  vip?: number
  only?: Condition
  /** Hours of the day between which it is given. */
  hours?: [from: number, to: number]
  /** Another item that must have been had so often today. */
  after?: [id: number, times: number]
  /** Other items, none of which may have been had today. */
  unless?: number[]
  /** Also gives what has been saved in that box, and begins a new one. */
  box?: number
}

/** Coins for so much premium coin, at the rate of the shop or so many times better. */
export const worth = (gold: number, times = 1): Grant => coins(Math.round(gold * 20000 * times))

/** Coins for premium coin. */
export const pack = (id: number, name: string, gold: number, times: number, ...more: Grant[]): MallSeed => ({
  ...{ id, name, price: ['gold', gold], gives: [worth(gold, times), ...more], limit: [1, 'day'] },
})

export const free = (id: number, name: string, limit: MallSeed['limit'], ...gives: Grant[]): MallSeed => ({
  ...{ id, name, price: ['free', 0], gives, limit },
})

/** For having watched a video. */
export const watched = (id: number, name: string, times: number, ...gives: Grant[]): MallSeed => ({
  ...{ id, name, price: ['advise', 0], gives, limit: [times, 'day'] },
})

/** For an item that the player holds. */
export const traded = (id: number, name: string, paidWith: number, ...gives: Grant[]): MallSeed => ({
  ...{ id, name, price: ['item', 1], gives, limit: [999, 'day'], paidWith },
})
