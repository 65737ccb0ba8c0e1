import { CardDef } from '../../net/defs/card-def'

/** One card as the rules and the views see it. */
export class CardVO {
  /** The card byte as a decimal number. Both copies of a card have the same id. */
  id = ''
  /** 1 ace ... 13 king, 14 black joker, 15 red joker. */
  value = 1
  /** 1 diamonds, 2 clubs, 3 hearts, 4 spades, 5 jokers. */
  color = 0
  /**
   * The strength of the card: 2 to 14 for the ranks from two to ace, 15 for the level rank, 16 and 17 for the jokers; 0
   * until the rules have set it.
   */
  power = 0
  isWild = false
  /** A mark for searches that note which cards they have taken. No search of this app sets this mark. */
  used?: boolean
}

export function copyCard(card: CardVO): CardVO {
  const copy = new CardVO()
  copy.id = card.id
  copy.value = card.value
  copy.color = card.color
  copy.power = card.power
  copy.isWild = card.isWild
  copy.used = card.used
  return copy
}

export enum GROUP_TYPE {
  ONE = 0,
  PAIR = 1,
  TRIPLE = 2,
  TRIPLE_ADD1 = 3,
  TRIPLE_ADD2 = 4,
  QUATARY_ADD1 = 5,
  QUATARY_ADD2 = 6,
  QUATARY_ADD3 = 7,
  PLANE = 8,
  BOMBER = 9,
  FLUSH_STRAIGHT = 10,
  INVALID = 99,
}

const { ONE, PAIR, TRIPLE, BOMBER } = GROUP_TYPE

/**
 * The type of a play by its number of cards, if all cards have the same rank. For a run, the index is the number of
 * cards in each rank.
 */
export const TYPE_NUM: readonly GROUP_TYPE[] = [0, ONE, PAIR, TRIPLE, ...Array<GROUP_TYPE>(12).fill(BOMBER)]

/** A recognised play or a candidate for one. */
export class CardGroup {
  constructor(
    public type: GROUP_TYPE = GROUP_TYPE.ONE,
    public cards: CardVO[] = [],
    public power = 0,
    /** How many consecutive ranks a run has; 1 for every other play. */
    public straight = 1,
    public keyCard = 0,
  ) {}
}

const SUITS = '♦♣♥♠'
const RANKS = 'A23456789TJQKBR'

const rankOf = (card: CardVO) => RANKS.charAt(card.value - 1)

export const logCards = (...cards: CardVO[]): string =>
  cards.map((card) => (card.value > 13 ? '●' : SUITS.charAt(card.color - 1)) + rankOf(card)).join('')

const CARD_CONF_KEYS = ['A', '2', '3', '4', '5', '6', '7', '8', '9', 'T', 'J', 'Q', 'K', 'B', 'R'] as const

type RankKey = (typeof CARD_CONF_KEYS)[number]

/** The bytes of the cards of one deck. Each rank lists its cards as diamonds, clubs, hearts, spades. */
export const CARD_CONF: Readonly<Record<RankKey, readonly number[]>> = Object.fromEntries(
  CARD_CONF_KEYS.map((key, index) => [
    key,
    index < 13 ? [1, 2, 3, 4].map((suit) => suit * 16 + index + 1) : [CardDef.CARD_COLOR_JOKER + index + 1],
  ]),
) as Record<RankKey, number[]>
