import { cardPictures, handCard, playedCard, uiPackage } from '../../kit'
import { bombShine, cardsMain, handCards, outCards } from '../screens/cards'
import { levelReveal } from '../screens/panels-level'

export default uiPackage('gCard', {
  ...cardPictures,
  HandCardNodeComp: handCard(),
  OutCardNodeComp: playedCard(),
  HandCardsComp: handCards,
  OutCardsComp: outCards,
  CardsMainComp: cardsMain,
  card_texiao: bombShine,
  ...levelReveal,
})
