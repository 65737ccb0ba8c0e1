import type { CardGroup, CardVO, GROUP_TYPE } from './card-def'
import type { HandCardVO, OutCardType } from './out-card-type'

/** The functions whose results depend on one table's level rank and wild cards. */
export interface CardRules {
  /** One shared card object for each card byte. */
  readonly CARD_VOS: Map<number, CardVO>
  /**
   * Gives the card objects for the card bytes, in the same order. If a byte occurs twice, the first object is the
   * shared one, and the second is a copy.
   */
  idToCards(cards: number | readonly (number | CardVO)[] | null | undefined): CardVO[]
  /**
   * Calls `change` with the shared object of every card. All changes of `power` and `isWild` must be made through this
   * function.
   */
  initCardsVO(change: (card: CardVO) => void): void

  /** Gives every card the power that it has without a level rank. */
  gameHelperInit(): void
  /** Sets which cards are wild in a hand. Their rank becomes the level rank. */
  setGameWild(...bytes: number[]): void
  /** How many of the 108 cards are wild; undefined before the first `setGameWild`. */
  numWilds(): number | undefined

  /**
   * The play that the cards form together, or null. `answered` is the type of the play to beat. Cards that can be three
   * linked pairs or two linked triples are read as pairs if `answered` is PAIR, otherwise as triples.
   */
  check(cards: readonly CardVO[] | readonly number[] | null | undefined, answered?: GROUP_TYPE): CardGroup | null
  getHandCardTagFromVos(cards: readonly CardVO[] | null | undefined): OutCardType
  getHandCardTagFromHands(cards: readonly HandCardVO[] | null | undefined): OutCardType
}
