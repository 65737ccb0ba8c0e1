/** Items that can be used at the table, and the mall items that show their prices. */
export const tools = {
  cardCounter: { itemId: 2003, mallId: 60404, /** In beans, for who has none. */ price: 2000 },
  superDouble: { itemId: 34, mallId: 60405 },
  wildCard: { itemId: 21804091, /** The setting by which a client asks for it. */ wish: 'auto_use_8_hongtao_item' },
} as const

/** What one needs to double, or to buy a card for the super double, in base scores: the worst that can come of it. */
export const MIN_TO_DOUBLE = 16
export const MIN_TO_BUY = 32
