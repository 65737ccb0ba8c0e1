import type { Grant } from '../content/grant'

export interface Sale {
  itemId: number
  count: number
  time: number
}

export interface MonthCard {
  /** When it came. A renewal doesn't change it. */
  since?: number
  until: number
  /** 0 before the first. */
  lastReturn: number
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
  /** Midnight of its first day. */
  start: number
  /** By day since then, whether he has signed in. */
  days: boolean[]
  last: number
  /** Ids of rewards. */
  taken: Set<number>
}

export interface Order {
  number: string
  rechargeId: number
  time: number
  isPaid: boolean
  /** What the premium coin is for. */
  mallItemId: number
}

/** What a player has on the web side. All times are milliseconds. */
export interface Goods {
  sales: Sale[]
  cards: Map<number, MonthCard>
  mails: Mail[]
  signins: Map<number, SigninRecord>
  /** Coins in his piggy banks, by box. */
  savings: Map<number, number>
  /** Times of relief. */
  reliefs: number[]
  /** Rewards for visits to a recommended app, by its referral. */
  referrals: Map<number, number>
  storage: Map<string, string>
  orders: Order[]
  /** The day on which he was last seen. */
  day: number
}

export const newGoods = (): Goods => ({
  ...{ sales: [], cards: new Map(), mails: [], signins: new Map(), savings: new Map() },
  ...{ reliefs: [], referrals: new Map(), storage: new Map(), orders: [], day: 0 },
})
