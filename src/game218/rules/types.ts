import type { CardGroup, CardVO, GROUP_TYPE } from './card-def'
import type { HandCardVO, OutCardType } from './out-card-type'

/** What depends on one table's level rank and wild cards. Everything else in this folder is plain functions. */
export interface CardRules {
  /** The one shared object of each card byte. */
  readonly CARD_VOS: Map<number, CardVO>
  /** Card objects of bytes, in order: the first copy of a card is the shared object, later copies are fresh. */
  idToCards(cards: number | readonly (number | CardVO)[] | null | undefined): CardVO[]
  /** Calls `change` on the shared object of every card: the one way to change powers and wild flags. */
  initCardsVO(change: (card: CardVO) => void): void

  /** Gives every card the power that it has without a level rank. */
  gameHelperInit(): void
  /** Declares the wild cards of a hand and, with them, its level rank. */
  setGameWild(...bytes: number[]): void
  /** Wild cards among the 108; undefined before the first hand. */
  numWilds(): number | undefined

  /**
   * The play that cards (objects or bytes) form, with copies of the cards, or null. Where they could be a double or a
   * triple link, the type of the play to answer, PAIR or TRIPLE, decides.
   */
  check(cards: readonly CardVO[] | readonly number[] | null | undefined, answered?: GROUP_TYPE): CardGroup | null
  getHandCardTagFromVos(cards: readonly CardVO[] | null | undefined): OutCardType
  getHandCardTagFromHands(cards: readonly HandCardVO[] | null | undefined): OutCardType
}
