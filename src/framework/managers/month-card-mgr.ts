import { mvc } from '../../net/core/mvc'
import { getMonthCardAward, getUserMonthCards } from '../../sdk/http/endpoints'
import { EVT } from '../core/evt'
import { late } from '../core/late'
import { serverTime } from '../core/server-time'
import { formatDate } from '../core/texts'
import type { GrantedItem } from '../services/give-items'
import { ask } from './ask'

/** Times are texts as in "2026-01-31 08:00:00", in the device's zone. */
export interface MonthCard {
  month_card_id: number
  expire_time: string
  /** When the daily reward was taken last; nothing before the first time. */
  last_return_time?: string | null
  returned_times?: number
  givepkg?: { givepkg_items?: GrantedItem[] }
}

const DAY = 86400

const secondsOf = (text?: string | null): number => Date.parse((text ?? '').replace(' ', 'T')) / 1000 || 0

const textOf = (seconds: number): string => formatDate(new Date(seconds * 1000), 'yyyy-mm-dd hh:ii:ss')

const startOfToday = (): number => new Date(serverTime * 1000).setHours(0, 0, 0, 0) / 1000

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
    return box.cards
  }

  /** Takes today's reward. */
  async requestMonthCardReward(id: number): Promise<MonthCard[]> {
    const { box } = this
    await ask((hear) => getMonthCardAward({ monthCardId: id }, hear))
    for (const card of box.cards) if (card.month_card_id === id) card.last_return_time = textOf(serverTime)
    return box.cards
  }

  /** Whole days, today's among them as long as its reward waits. */
  getMonthCardLeftDays(id: number): number {
    const card = this.getUserMonthCardInfo(id)
    const expire = secondsOf(card?.expire_time)
    if (expire <= serverTime) return 0
    const today = startOfToday()
    const last = secondsOf(card?.last_return_time)
    const from = today < last && last < today + DAY ? last : today
    return Math.floor((expire - from) / DAY)
  }

  isCanGetMonthCardReward(id: number): boolean {
    const card = this.getUserMonthCardInfo(id)
    return card !== null && secondsOf(card.last_return_time) < startOfToday()
  }
}

export const monthCardMgr = new MonthCardManager()
late.monthCardMgr = monthCardMgr
