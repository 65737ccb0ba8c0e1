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
  /** When the daily reward was taken last; nothing before the first time. */
  last_return_time?: string | null
  returned_times?: number
  givepkg?: { givepkg_items?: GrantedItem[] }
}

/** On the bus: the list has come, or a reward was taken. */
export const MONTH_CARDS_CHANGED = 'month_cards_changed'

declare module '../../net/core/mvc' {
  interface BusEvents extends Record<typeof MONTH_CARDS_CHANGED, undefined> {}
}

const DAY = 86400

/** Seconds; 0 for a text that is no time. */
export const cardTime = (text?: string | null): number => timeOf(text ?? '') / 1000 || 0

export const startOfToday = (now: number): number => dayStart(now * 1000) / 1000

export type CardState = 'none' | 'claimable' | 'claimed'

/** A card that has expired is none, also while it is still listed. */
export function cardState(card: MonthCard | null, now: number): CardState {
  if (!card || cardTime(card.expire_time) <= now) return 'none'
  return cardTime(card.last_return_time) < startOfToday(now) ? 'claimable' : 'claimed'
}

/** The player's month cards and their daily rewards. */
export class MonthCardManager {
  /** Answers that come after a logout find their own box, not the next player's. */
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

  /** Takes today's reward. Rejects with the server's words, or with the ending that isn't known. */
  async requestMonthCardReward(id: number): Promise<MonthCard[]> {
    const { box } = this
    // An answer that comes after midnight doesn't use the new day up.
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

  /** Whole days, today's among them as long as its reward waits. */
  getMonthCardLeftDays(id: number): number {
    const card = this.getUserMonthCardInfo(id)
    const expire = cardTime(card?.expire_time)
    if (expire <= serverTime) return 0
    const today = startOfToday(serverTime)
    const last = cardTime(card?.last_return_time)
    // A reward that was taken in the day's first second has used the day up, too.
    const from = today <= last && last < today + DAY ? Math.max(last, today + 1) : today
    return Math.floor((expire - from) / DAY)
  }

  isCanGetMonthCardReward(id: number): boolean {
    return cardState(this.getUserMonthCardInfo(id), serverTime) === 'claimable'
  }
}

export const monthCardMgr = new MonthCardManager()
