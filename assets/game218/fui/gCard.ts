/*
 * Gathers the card pictures, the cards in hand and on the table, and the level animation into the
 * package `gCard`.
 */
import { cardPictures, handCard, playedCard, uiPackage } from '../../kit'
import { bombShine, cardsMain, handCards, outCards } from '../screens/cards'
import { levelReveal } from '../screens/panels-level'
import { smallCard } from '../screens/replay-cards'

/**
 * Entries of `levelReveal` come last, so they would replace earlier ones of the same name.
 */
export default uiPackage('gCard', {
  ...cardPictures,
  HandCardNodeComp: handCard(),
  OutCardNodeComp: playedCard(),
  ReplaySmallCardComp: smallCard,
  HandCardsComp: handCards,
  OutCardsComp: outCards,
  CardsMainComp: cardsMain,
  card_texiao: bombShine,
  ...levelReveal,
})
