import { ITEM } from '../content/items'
import type { TableRules } from '../room/game-table'

/**
 * Items that can be used at the table. A player without such an item can buy one for `price` coins. The app reads this
 * price from the mall item `mallId`. The item `wildCard` is used up at the deal if the client has sent the setting
 * `wish`.
 */
export const tools = {
  cardCounter: { itemId: ITEM.cardCounter, mallId: 60404, price: 2000 },
  superDouble: { itemId: ITEM.superDouble, mallId: 60405, price: 20000 },
  wildCard: { itemId: ITEM.wildCard, wish: 'auto_use_8_hongtao_item' },
} as const

/** The coins that a player needs to double: his worst loss when both sides have doubled. */
export const minToDouble = ({ baseScore }: TableRules): number => baseScore * 16

/**
 * The coins that a player needs to buy the item for a super double. After he has paid its price, he must still have
 * enough for his worst loss and for the room's minimum.
 */
export const minToBuy = ({ baseScore, minBeans }: TableRules): number =>
  tools.superDouble.price + Math.max(baseScore * 32, minBeans)
