import { type CardGroup, GROUP_TYPE } from './card-def'
import { cardRules } from './card-rules'
import { getVoFromHand, groupTypeToSvrDef } from './card-type-util'
import { type HandCardVO, OutCardType } from './out-card-type'
import { compare } from './play-order'
import type { RunWidth } from './runs'
import {
  type Hint,
  hintKey,
  idKey,
  isJoker,
  search3And2,
  searchKingBomb,
  searchLink,
  searchSingles,
  searchTongHua,
  uniqueBy,
} from './tip-helper-search'
import type { CardRules } from './types'

export type { Hint } from './tip-helper-search'

const { Single, Pairs, Three, Hulu, Link, DoubleLink, TripleLink, SameColorLink, Bomb, FourKings } = OutCardType

/**
 * The order of the hints for a player who leads: plays with the lowest number come first. The numbers for plays of a
 * single rank are in `leadOrderOfSize`.
 */
const LEAD_ORDER: Partial<Record<OutCardType, number>> = {
  [Hulu]: 4,
  [Link]: 5,
  [TripleLink]: 6,
  [DoubleLink]: 7,
  [SameColorLink]: 10,
}

function leadOrderOfSize(size: number): number {
  if (size < 4) return size
  return size < 6 ? size + 4 : size + 5
}

const SAME_RANK: Partial<Record<OutCardType, number>> = { [Single]: 1, [Pairs]: 2, [Three]: 3 }
const RUN_WIDTH: Partial<Record<OutCardType, RunWidth>> = { [Link]: 1, [DoubleLink]: 2, [TripleLink]: 3 }

/**
 * When hints are sorted, this value is added to the power of ordinary plays that need wild cards. So these plays come
 * after those without wild cards, whose power is lower than this value, but before the bombs, whose power is more than
 * 400.
 */
const BOMB_POWER = 100

const isWild = (card: HandCardVO) => card.cardVO.isWild
const wildsIn = (cards: Hint) => cards.filter(isWild).length

/** Takes `size` cards of a group, wild cards only where the natural ones are too few. */
function cut(group: Hint, size: number): Hint {
  const naturals = group.filter((card) => !isWild(card)).slice(-size)
  return [...naturals, ...group.filter(isWild)].slice(0, size)
}

/** Finds hints, which are plays that a hand allows. A hint holds the hand's own card objects, not copies. */
export class TipHelper {
  constructor(private readonly rules: CardRules) {}

  /**
   * Hints for a player who leads. If the whole hand is a single play, this play is the only hint. In all other cases,
   * the hints are the stacks of the hand, and straight flushes that loose cards can form. Small and weak hints come
   * first, the four jokers last. Wild cards are left out of loose stacks.
   */
  tipFirstOut(stacks: readonly Hint[], leftStacks: readonly Hint[]): Hint[] {
    const hand = stacks.flat()
    if (this.rules.check(getVoFromHand(hand))) return [hand]

    const fourKings = searchKingBomb(hand)
    const offers: { order: number; cards: Hint }[] = []
    const loose: Hint[] = []
    const wilds: Hint = []
    for (const stack of stacks) {
      if (stack.length === 0 || (fourKings.length > 0 && isJoker(stack[0]!))) continue
      const kind = this.rules.getHandCardTagFromHands(stack)
      if (kind === OutCardType.Null) continue
      const order = LEAD_ORDER[kind]
      if (order) offers.push({ order, cards: stack })
      else if (kind === Bomb && leftStacks.includes(stack)) {
        offers.push({ order: leadOrderOfSize(stack.length), cards: stack })
      } else {
        wilds.push(...stack.filter(isWild))
        const cards = stack.filter((card) => !isWild(card))
        if (cards.length === 0) continue
        offers.push({ order: leadOrderOfSize(cards.length), cards })
        if (cards.length < 4) loose.push(cards)
      }
    }
    const hidden = searchTongHua([...wilds, ...loose.flat()])
    const flushes = hidden.map((cards) => ({ order: LEAD_ORDER[SameColorLink]!, cards }))
    // `offers` lists the strongest stacks first. The list is reversed, so that the weakest stack of each kind comes
    // first.
    const sorted = [...flushes, ...offers.reverse()].sort((a, b) => a.order - b.order)
    return [...sorted.map((offer) => offer.cards), ...fourKings]
  }

  /**
   * Hints that beat the last play: first plays without wild cards, then plays with wild cards, then bombs. Within each
   * kind, the weakest play comes first. Stacks are broken up only if no whole stack beats the last play, or if the
   * weakest one that does needs a wild card.
   */
  tipByOut(stacks: readonly Hint[], last: CardGroup | null | undefined): Hint[] {
    const kind = last ? groupTypeToSvrDef(last) : Bomb
    if (kind === FourKings) return []
    const hand = stacks.flat()
    const fourKings = searchKingBomb(hand)
    const offered = fourKings.length > 0 ? stacks.filter((stack) => !stack.some(isJoker)) : stacks
    const big = offered.filter((stack) => stack.length > 3)
    // Several stacks can form a bomb with the help of wild cards, for example a triple and two wild cards. Such bombs
    // are left out here, because breaking up a stack may give a cheaper play.
    const ofKind = this.wholeStacks(kind, offered).filter(
      (cards) => this.rules.check(getVoFromHand(cards), last?.type)?.type === last?.type,
    )
    const whole = this.winners([...ofKind, ...big, ...fourKings], last)
    const [cheapest] = whole
    if (!cheapest) return this.tipByBreaking(hand, last)
    if (!last || !cheapest.some(isWild) || !ofKind.includes(cheapest)) return whole
    // The cheapest play needs a wild card. So plays without wild cards are offered, too, even if stacks must be broken
    // up for them. Stacks of four or more cards, such as bombs, aren't broken up here.
    const small = offered.filter((stack) => stack.length < 4).flat()
    const naturals = small.filter((card) => !isWild(card))
    return this.winners([...this.brokenStacks(last, naturals, searchSingles(naturals)), ...whole], last)
  }

  /** Hints that beat the last play, made of any cards of the hand. Every stack may be broken up for them. */
  tipByBreaking(hand: Hint, last: CardGroup | null | undefined): Hint[] {
    const groups = searchSingles(hand)
    const bombs = groups.filter((group) => group.length > 3)
    const ordinary = last ? this.brokenStacks(last, hand, groups) : []
    return this.winners([...ordinary, ...searchTongHua(hand), ...bombs], last)
  }

  /**
   * For each suit number, the straight flushes of the hand: first those that are arranged groups, then all others that
   * the cards can form.
   */
  searchTongHuaSorted(stacks: readonly Hint[]): Map<number, Hint[]> {
    const arranged = stacks.filter((stack) => this.rules.getHandCardTagFromHands(stack) === SameColorLink)
    const bySuit = new Map<number, Hint[]>([1, 2, 3, 4].map((suit) => [suit, []]))
    for (const hint of uniqueBy([...arranged, ...searchTongHua(stacks.flat())], (cards) =>
      idKey(getVoFromHand(cards)),
    )) {
      const first = hint.find((card) => !isWild(card))
      if (first) bySuit.get(first.cardVO.color)!.push(hint)
    }
    return bySuit
  }

  /**
   * Plays of one type, made of whole stacks. Stacks of more than three cards are left out, because the caller adds
   * them.
   */
  private wholeStacks(kind: OutCardType, stacks: readonly Hint[]): Hint[] {
    const ofSize = (size: number) => stacks.filter((stack) => stack.length === size)
    const size = SAME_RANK[kind]
    if (size) return ofSize(size)
    const width = RUN_WIDTH[kind]
    if (width) return searchLink(width, ofSize(width).flat())
    if (kind !== Hulu) return []
    const pairs = ofSize(2).reverse()
    return ofSize(3).flatMap((triple) => pairs.map((pair) => [...triple, ...pair]))
  }

  private brokenStacks(last: CardGroup, hand: Hint, groups: readonly Hint[]): Hint[] {
    const kind = groupTypeToSvrDef(last)
    const size = SAME_RANK[kind]
    if (size) return groups.filter(({ length }) => length >= size && length < 4).map((group) => cut(group, size))
    const width = RUN_WIDTH[kind]
    if (width) return searchLink(width, hand)
    return kind === Hulu ? search3And2(hand, last.power) : []
  }

  /**
   * The candidates that beat the last play, cheapest first, without duplicates. Without a last play only bombs stay.
   */
  private winners(candidates: readonly Hint[], last: CardGroup | null | undefined): Hint[] {
    const plays = candidates.flatMap((cards) => {
      const play = this.rules.check(getVoFromHand(cards), last?.type)
      const wins = last
        ? compare(play, last)
        : play?.type === GROUP_TYPE.BOMBER || play?.type === GROUP_TYPE.FLUSH_STRAIGHT
      if (!play || !wins) return []
      const wilds = wildsIn(cards)
      return [{ cards, wilds, price: play.power + (wilds > 0 && play.power < BOMB_POWER ? BOMB_POWER : 0) }]
    })
    plays.sort((a, b) => a.price - b.price || a.wilds - b.wilds)
    return uniqueBy(
      plays.map((play) => play.cards),
      hintKey,
    )
  }
}

/** The hints for the table that the player sits at. */
export const tiper = new TipHelper(cardRules)
