import type { TableRules } from '../room/game-table'

/** Items that can be used at the table, and the mall items that show their prices. */
export const tools = {
  cardCounter: { itemId: 2003, mallId: 60404, /** In beans, for who has none. */ price: 2000 },
  superDouble: { itemId: 34, mallId: 60405, price: 20000 },
  wildCard: { itemId: 21804091, /** The setting by which a client asks for it. */ wish: 'auto_use_8_hongtao_item' },
} as const

/** The coins that one needs to double: the worst that can come of it. */
export const minToDouble = ({ baseScore }: TableRules): number => baseScore * 16

/** The same for a super double whose card he must buy first. No purchase may take him below the room's minimum. */
export const minToBuy = ({ baseScore, minBeans }: TableRules): number =>
  tools.superDouble.price + Math.max(baseScore * 32, minBeans)
