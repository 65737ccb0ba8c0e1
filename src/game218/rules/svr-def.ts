/** The card byte: suit in the high nibble, value in the low one. */
export const SVR_DEF = {
  PACK_CELL_COUNT: 54,
  CARD_COLOR_MASK: 240,
  CARD_VALUE_MASK: 15,
  // `suit` must already sit in the high nibble, like the `CARD_COLOR_` constants: 48 and 7 give
  // 55, but a bare suit number 3 would be lost in the low nibble, as 3 | 7 is 7.
  MAKE_CARD: (suit: number, value: number): number => (suit | value) & 255,
  // The result stays in the high nibble, so 55 gives 48, not 3, and can go back into `MAKE_CARD`
  // unchanged.
  CARD_COLOR: (byte: number): number => byte & 240,
  CARD_VALUE: (byte: number): number => byte & 15,
  CARD_COLOR_NULL: 0,
  CARD_COLOR_FANG_KUAI: 16,
  CARD_COLOR_MEI_HUA: 32,
  CARD_COLOR_HONG_TAO: 48,
  CARD_COLOR_HEI_TAO: 64,
  CARD_COLOR_JOKER: 80,
  CARD_VALUE_NULL: 0,
  CARD_VALUE_A: 1,
  CARD_VALUE_2: 2,
  CARD_VALUE_3: 3,
  CARD_VALUE_4: 4,
  CARD_VALUE_5: 5,
  CARD_VALUE_6: 6,
  CARD_VALUE_7: 7,
  CARD_VALUE_8: 8,
  CARD_VALUE_9: 9,
  CARD_VALUE_10: 10,
  CARD_VALUE_J: 11,
  CARD_VALUE_Q: 12,
  CARD_VALUE_K: 13,
  CARD_VALUE_BJOKER: 14,
  CARD_VALUE_RJOKER: 15,
  CARD_NULL: 0,
  CARD_BACK: 0,
  CARD_BJOKER: 94,
  CARD_RJOKER: 95,
} as const

/**
 * The order matters, because `CARD_CONF` derives each value from the index plus 1. B at index 13
 * gives 80 + 14 = 94, the same byte as `CARD_BJOKER`.
 */
const CARD_CONF_KEYS = ['A', '2', '3', '4', '5', '6', '7', '8', '9', 'T', 'J', 'Q', 'K', 'B', 'R'] as const

type RankKey = (typeof CARD_CONF_KEYS)[number]

/** The bytes of one deck by rank: diamonds, clubs, hearts, spades. */
export const CARD_CONF: Readonly<Record<RankKey, readonly number[]>> = Object.fromEntries(
  CARD_CONF_KEYS.map((key, index) => [
    key,
    index < 13 ? [1, 2, 3, 4].map((suit) => suit * 16 + index + 1) : [SVR_DEF.CARD_COLOR_JOKER + index + 1],
  ]),
) as Record<RankKey, number[]>
