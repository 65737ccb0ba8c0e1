import { CardGroup, type CardVO, GROUP_TYPE, TYPE_NUM } from './card-def'
import { FoldCards } from './fold-cards'
import { searchThreeWithTwo } from './group-search'
import { FLUSH_POWER, FOUR_KING_POWER } from './play-order'
import { copies, isSameColor, placesOf, RUN_LENGTH, type RunWidth, takeRun, wildsNeeded } from './runs'

function readFourKings(cards: readonly CardVO[]): CardGroup | null {
  if (cards.length !== 4 || cards.some((card) => card.value < 14)) return null
  const jokers = copies(cards).sort((a, b) => b.value - a.value)
  return new CardGroup(GROUP_TYPE.BOMBER, jokers, FOUR_KING_POWER)
}

/** Reads cards of one rank. Wild cards alone count as cards of the level rank. */
function readSameRank(naturals: readonly CardVO[], wilds: readonly CardVO[]): CardGroup | null {
  const count = naturals.length + wilds.length
  const first = naturals[0] ?? wilds[0]!
  for (const card of naturals) if (card.value !== first.value) return null
  if (first.value > 13 && (count > 2 || wilds.length > 0)) return null
  const type = count > 3 ? GROUP_TYPE.BOMBER : TYPE_NUM[count]
  const power = count > 3 ? first.power + 100 * count : first.power
  return new CardGroup(type, copies([...wilds, ...naturals]), power, 1, Number(first.id))
}

/**
 * Reads all cards as one run with `width` cards in each rank. Wild cards are placed so that the run ends as high as
 * possible.
 */
function readRun(width: RunWidth, naturals: readonly CardVO[], wilds: readonly CardVO[]): CardGroup | null {
  if (naturals.length + wilds.length !== RUN_LENGTH[width] * width) return null
  const places = placesOf(naturals)
  for (let top = 14; top >= RUN_LENGTH[width]; top--) {
    if (wildsNeeded(places, width, top) > wilds.length) continue
    const cards = copies(takeRun(places, wilds, width, top))
    return width === 1 && isSameColor(naturals)
      ? new CardGroup(GROUP_TYPE.FLUSH_STRAIGHT, cards, FLUSH_POWER + top, 5)
      : new CardGroup(TYPE_NUM[width], cards, top, RUN_LENGTH[width])
  }
  return null
}

function readThreeWithTwo(naturals: readonly CardVO[], wilds: readonly CardVO[]): CardGroup | null {
  if (naturals.length + wilds.length !== 5 || new Set(naturals.map((card) => card.value)).size !== 2) return null
  return searchThreeWithTwo(new FoldCards([...naturals, ...wilds]))[0] ?? null
}

/**
 * The play that all the cards form together, or null. The play holds copies of the cards. Cards that could be three
 * linked pairs or two linked triples are read as triples, unless the play to beat has the type PAIR.
 */
export function readPlay(cards: readonly CardVO[], answered?: GROUP_TYPE): CardGroup | null {
  if (cards.length === 0) return null
  const naturals: CardVO[] = []
  const wilds: CardVO[] = []
  for (const card of cards) (card.isWild ? wilds : naturals).push(card)
  if (naturals.length === 0) return readSameRank(naturals, wilds)
  return (
    readFourKings(cards) ??
    // Straights are tried before bombs, because one natural card with four wild cards counts as a straight flush, not
    // as a bomb.
    readRun(1, naturals, wilds) ??
    readSameRank(naturals, wilds) ??
    (answered === GROUP_TYPE.PAIR ? readRun(2, naturals, wilds) : null) ??
    readRun(3, naturals, wilds) ??
    readRun(2, naturals, wilds) ??
    readThreeWithTwo(naturals, wilds)
  )
}
