/*
 * Turns card bytes into card objects and keeps one shared object per byte, which carries the power
 * and wild flag of the table's level. `setGameWild` and `gameHelperInit` write these through
 * `initCardsVO`, and `check` and the tag methods hand the cards on to be read as a play. Later
 * changes reach only the shared objects, not the copies that `idToCards` returns for duplicates,
 * so set the level before handing out cards.
 */
import { CardDef } from '../../net/defs/card-def'
import { CARD_CONF, CardVO, copyCard } from './card-def'
import { getVoFromHand, groupTypeToSvrDef } from './card-type-util'
import { OutCardType } from './out-card-type'
import { readPlay } from './play-reading'
import type { CardRules } from './types'

function cardOf(byte: number): CardVO {
  const card = new CardVO()
  card.id = String(byte)
  card.color = CardDef.CARD_COLOR(byte) >> 4
  card.value = CardDef.CARD_VALUE(byte)
  return card
}

/**
 * An ace ranks above the king, and values above 13 move up by two (14 to 16, 15 to 17). That
 * leaves 15 free for the level's rank.
 */
function basePower({ value }: CardVO): number {
  if (value === 1) return 14
  return value > 13 ? value + 2 : value
}

/**
 * Creates the rules of one table. Each table's rules have their own card objects, because the powers and wild flags of
 * the cards differ from table to table.
 */
export function createCardRules(): CardRules {
  const CARD_VOS = new Map<number, CardVO>()
  let wildCount: number | undefined

  const shared = (byte: number): CardVO => {
    let card = CARD_VOS.get(byte)
    if (!card) {
      card = cardOf(byte)
      CARD_VOS.set(byte, card)
    }
    return card
  }

  const idToCards: CardRules['idToCards'] = (cards) => {
    const given = new Set<CardVO>()
    return (typeof cards === 'number' ? [cards] : (cards ?? [])).map((element) => {
      const card = typeof element === 'number' ? shared(element) : element
      // A repeat within one call needs its own object, or two equal cards of a hand couldn't be
      // told apart.
      if (given.has(card)) return copyCard(card)
      given.add(card)
      return card
    })
  }

  const initCardsVO: CardRules['initCardsVO'] = (change) => {
    for (const byte of Object.values(CARD_CONF).flat()) change(shared(byte))
  }

  const check: CardRules['check'] = (cards, answered) =>
    readPlay(typeof cards?.[0] === 'number' ? idToCards(cards) : ((cards ?? []) as readonly CardVO[]), answered)

  const getHandCardTagFromVos: CardRules['getHandCardTagFromVos'] = (cards) => {
    const group = check(cards)
    return group ? groupTypeToSvrDef(group) : OutCardType.Null
  }

  return {
    CARD_VOS,
    idToCards,
    initCardsVO,
    gameHelperInit: () =>
      initCardsVO((card) => {
        card.power = basePower(card)
      }),
    setGameWild(...bytes) {
      wildCount = 2 * bytes.length
      const wilds = bytes.map(cardOf)
      initCardsVO((card) => {
        card.isWild = wilds.some((wild) => wild.id === card.id)
        // The whole rank of the first byte rises to 15, not just the wild cards: 0x37 lifts all
        // four sevens but flags only ♥7.
        if (wilds.length > 0) card.power = card.value === wilds[0]!.value ? 15 : basePower(card)
      })
    },
    numWilds: () => wildCount,
    check,
    getHandCardTagFromVos,
    getHandCardTagFromHands: (hands) => getHandCardTagFromVos(getVoFromHand(hands ?? [])),
  }
}

/** The rules of the table that the player sits at. */
export const cardRules = createCardRules()

export const {
  CARD_VOS,
  idToCards,
  initCardsVO,
  gameHelperInit,
  setGameWild,
  numWilds,
  check,
  getHandCardTagFromVos,
  getHandCardTagFromHands,
} = cardRules
