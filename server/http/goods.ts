import type { Grant } from '../content/grant'

export interface Sale {
  itemId: number
  count: number
  time: number
}

export interface MonthCard {
  /** When the player got the card. A renewal of the card doesn't change this time. */
  since?: number
  until: number
  /** When the player last claimed the card's daily reward; 0 before the first time. */
  lastReturn: number
  /** How often the player has claimed the daily reward. */
  returns: number
}

export interface Mail {
  id: number
  title: string
  body: string
  time: number
  isRead: boolean
  gives: Grant[]
  isTaken: boolean
}

export interface SigninRecord {
  /** Midnight at the beginning of the record's first day. */
  start: number
  /** For each day since `start`, whether the player did his daily check-in. */
  days: boolean[]
  /** When the player last did his daily check-in; 0 for never. */
  last: number
  /** Ids of the rewards that the player has had. */
  taken: Set<number>
}

/** An order of premium coin. */
export interface Order {
  number: string
  rechargeId: number
  time: number
  isPaid: boolean
  /** The mall item that is bought with the premium coin as soon as the order is paid; 0 for none. */
  mallItemId: number
}

/** What the web side of the back end knows of a player. All times are in milliseconds. */
export interface Goods {
  sales: Sale[]
  cards: Map<number, MonthCard>
  mails: Mail[]
  signins: Map<number, SigninRecord>
  /** The coins in each piggy bank, by the bank's id. */
  savings: Map<number, number>
  /** The times at which the player received relief, the free coins for players who have run out. */
  reliefs: number[]
  /** How many rewards the player has had for visits to each recommended app, by the app's id. */
  referrals: Map<number, number>
  storage: Map<string, string>
  orders: Order[]
  /** Midnight at the beginning of the day on which the player was last seen; 0 for never. */
  day: number
}

export const newGoods = (): Goods => ({
  sales: [],
  cards: new Map(),
  mails: [],
  signins: new Map(),
  savings: new Map(),
  reliefs: [],
  referrals: new Map(),
  storage: new Map(),
  orders: [],
  day: 0,
})
