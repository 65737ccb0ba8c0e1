import { mvc } from '../../net/core/mvc'
import { dateText, dayStart, timeOf } from '../../sdk/http/calendar'
import { getMonthCardAward, getUserMonthCards } from '../../sdk/http/endpoints'
import { ask } from '../core/ask'
import { EVT } from '../core/evt'
import { serverTime } from '../core/server-time'
import { claim, granted } from '../services/claim'
import type { GrantedItem } from '../services/give-items'

/** Times are texts as in "2026-01-31 08:00:00", in the operator's zone. */
export interface MonthCard {
  month_card_id: number
  expire_time: string
  /** When the daily reward was last taken; null or missing if never. */
  last_return_time?: string | null
  returned_times?: number
  givepkg?: { givepkg_items?: GrantedItem[] }
}

/** Sent on the bus when the list of the player's month cards has arrived, or when he has taken a reward. */
export const MONTH_CARDS_CHANGED = 'month_cards_changed'

declare module '../../net/core/mvc' {
  interface BusEvents extends Record<typeof MONTH_CARDS_CHANGED, undefined> {}
}

const DAY = 86400

/** The time in seconds; 0 for a text that isn't a time. */
export const cardTime = (text?: string | null): number => timeOf(text ?? '') / 1000 || 0

export const startOfToday = (now: number): number => dayStart(now * 1000) / 1000

export type CardState = 'none' | 'claimable' | 'claimed'

/** An expired card counts as 'none', even while the server still lists it. */
export function cardState(card: MonthCard | null, now: number): CardState {
  if (!card || cardTime(card.expire_time) <= now) return 'none'
  return cardTime(card.last_return_time) < startOfToday(now) ? 'claimable' : 'claimed'
}

/** The player's month cards and their daily rewards. */
export class MonthCardManager {
  /**
   * The player's month cards. A logout replaces this object, so that a late answer doesn't change the cards of the next
   * player.
   */
  private box = { cards: [] as MonthCard[] }

  constructor() {
    mvc.on(EVT.LoginOut, () => (this.box = { cards: [] }), this)
  }

  private get cards(): MonthCard[] {
    return this.box.cards
  }

  getUserAllMonthCardsInfo(): MonthCard[] {
    return this.cards
  }

  getUserMonthCardInfo(id: number): MonthCard | null {
    return this.cards.find((card) => card.month_card_id === id) ?? null
  }

  async requestUserMonthCards(): Promise<MonthCard[]> {
    const { box } = this
    box.cards = (await ask<MonthCard[] | null>(getUserMonthCards)) ?? []
    mvc.send(MONTH_CARDS_CHANGED)
    return box.cards
  }

  /**
   * Takes today's reward. If the server refuses the reward, rejects with the server's text. If nobody knows whether the
   * player got the reward, rejects with an `Ending`.
   */
  async requestMonthCardReward(id: number): Promise<MonthCard[]> {
    const { box } = this
    // The reward counts for the day on which it was asked for, even if the answer comes after midnight.
    const asked = serverTime
    const today = startOfToday(asked)
    const look = async () => {
      await this.requestUserMonthCards()
      return cardTime(this.getUserMonthCardInfo(id)?.last_return_time) >= today ? {} : null
    }
    granted(await claim(`month card ${id} ${today}`, (hear) => getMonthCardAward({ monthCardId: id }, hear), look))
    for (const card of box.cards) if (card.month_card_id === id) card.last_return_time = dateText(asked * 1000)
    mvc.send(MONTH_CARDS_CHANGED)
    return box.cards
  }

  /**
   * How many whole days the card is still valid. The days are counted from the start of today or, if the player has
   * already taken today's reward, from the moment when he took it.
   */
  getMonthCardLeftDays(id: number): number {
    const card = this.getUserMonthCardInfo(id)
    const expire = cardTime(card?.expire_time)
    if (expire <= serverTime) return 0
    const today = startOfToday(serverTime)
    const last = cardTime(card?.last_return_time)
    // After today's reward was taken, today doesn't count as a remaining day. Without the `+ 1`, today would still
    // count if the reward was taken exactly at midnight.
    const from = today <= last && last < today + DAY ? Math.max(last, today + 1) : today
    return Math.floor((expire - from) / DAY)
  }

  isCanGetMonthCardReward(id: number): boolean {
    return cardState(this.getUserMonthCardInfo(id), serverTime) === 'claimable'
  }
}

export const monthCardMgr = new MonthCardManager()
