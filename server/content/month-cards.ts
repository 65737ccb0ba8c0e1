import { card, coins, type Grant, item } from './grant'
import { ITEM } from './items'
import { type MallSeed, worth } from './mall-seed'

export interface CardSeed {
  id: number
  days: number
  /** What the player can claim on each day. */
  daily: Grant[]
  /** When the player claims the daily reward, he also gets this VIP level for the rest of the day. */
  vip?: number
}

const day = {
  week: [coins(200000), item(ITEM.cardCounter)],
  month: [coins(300000), item(ITEM.superDouble, 2)],
  half: [coins(400000), item(ITEM.cardCounter, 3)],
  year: [coins(600000), item(ITEM.superDouble, 5)],
}

const sold: [mallId: number, id: number, name: string, days: number, gold: number, daily: Grant[], vip?: number][] = [
  [185307, 154025, '超值周卡', 7, 30, day.week],
  [185308, 154026, '超值月卡', 30, 120, day.month],
  [155268, 154027, '超值半年卡', 182, 600, day.half],
  [155269, 154028, '超值年卡', 365, 1180, day.year],
  // The four month cards below also bring a VIP level.
  [91328, 92005, '周卡会员', 7, 30, [coins(200000)], 1],
  [91330, 92007, '月卡会员', 30, 120, [coins(300000)], 2],
  [91332, 91006, '半年卡会员', 180, 600, [coins(400000)], 4],
  [91334, 91008, '年卡会员', 365, 1180, [coins(600000)], 7],
]

/**
 * The id of a week card that players can't buy. The pack for a first recharge opens a daily check-in with rewards, and
 * this card is the reward of the third day.
 */
export const WEEK_CARD = 184027

const cards: CardSeed[] = [
  ...sold.map(([, id, , days, , daily, vip]) => ({ id, days, daily, vip })),
  { id: WEEK_CARD, days: 7, daily: [coins(300000)] },
]

export const cardOf = (id: number): CardSeed | undefined => cards.find((card) => card.id === id)

export const cardPacks: MallSeed[] = sold.map(([id, cardId, name, , gold]) => ({
  id,
  name,
  price: ['gold', gold],
  gives: [worth(gold), card(cardId)],
  limit: [99, 'day'],
}))
