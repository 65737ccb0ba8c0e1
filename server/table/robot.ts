import { type CardGroup, GROUP_TYPE } from '../../src/game218/rules/card-def'
import { getVoFromHand } from '../../src/game218/rules/card-type-util'
import { CardsModel } from '../../src/game218/rules/cards-model'
import { type Hint, TipHelper } from '../../src/game218/rules/tip-helper'
import { search3And2, searchLink } from '../../src/game218/rules/tip-helper-search'
import type { CardRules } from '../../src/game218/rules/types'
import type { Hand, Play } from './hand'
import { turnsAfter } from './seating'

/** What a player sees at his turn: his own cards, the cards to beat, and how many cards the others hold. */
export interface Outlook {
  readonly cards: readonly number[]
  /** The cards to beat; null when the player leads. */
  readonly standing: Play | null
  /** Whether the robot's partner has played the cards to beat. */
  readonly isPartners: boolean
  /** How many cards the partner holds; 0 when he has gone out. */
  readonly partnerHolds: number
  /** The number of cards in the hand of the rival who has the fewest. */
  readonly rivalHolds: number
  /**
   * True if a rival may finish with his next play: he holds exactly as many cards as the play to beat has, and hasn't
   * passed on this play yet.
   */
  readonly rivalMayGoOut: boolean
}

export function outlookOf(hand: Hand, chair: number): Outlook {
  const partner = hand.partner(chair)
  const count = (other: number) => hand.cards[other]!.length
  const rivals = hand.order.filter((other) => other !== chair && other !== partner && count(other) > 0)
  const { standing, order } = hand
  const mayGoOut = (rival: number) =>
    count(rival) === standing?.cards.length &&
    (rival === standing.chair || turnsAfter(order, chair, rival) < turnsAfter(order, chair, standing.chair))
  return {
    cards: hand.cards[chair]!,
    standing,
    isPartners: standing?.chair === partner,
    partnerHolds: count(partner),
    rivalHolds: Math.min(...rivals.map(count)),
    rivalMayGoOut: rivals.some(mayGoOut),
  }
}

const isBomb = ({ type }: CardGroup) => type === GROUP_TYPE.BOMBER || type === GROUP_TYPE.FLUSH_STRAIGHT

/** The power of a king. The robot freely spends cards up to this power. */
const CHEAP = 13
/** The robot beats its partner's cards only if their power is lower than this. */
const LOW_POWER = 10
/**
 * A player who holds no more cards than this is close to finishing. Then the robot spends strong cards against a rival,
 * and doesn't beat its partner.
 */
const FEW = 10
/**
 * If a play leaves the robot no more cards than this, it may finish with its next play. Then it no longer saves its
 * level cards and jokers.
 */
const LAST_PLAY = 5
/** Level cards and jokers have at least this power. */
const PRECIOUS = 15

/**
 * The pair in a play of three equal cards with a pair. Wild cards are left out. For any other play the result is empty.
 */
const fillersOf = ({ type, cards, power }: CardGroup) =>
  type === GROUP_TYPE.TRIPLE_ADD2 ? cards.filter((card) => !card.isWild && card.power !== power) : []

/**
 * Whether three equal cards would be played with a pair of level cards or jokers. Such a pair is too good for this,
 * because it could win a trick alone.
 */
const isWasteful = (play: CardGroup) => fillersOf(play).some(({ power }) => power >= PRECIOUS)

/** A hint, and the kind of play that the hint's cards make. */
interface Answer {
  readonly tip: Hint
  readonly play: CardGroup
}

/**
 * Chooses what a robot plays, from the same hints that human players get. The robot knows only what its `Outlook` says.
 */
export class Robot {
  private readonly model: CardsModel
  private readonly tips: TipHelper

  constructor(private readonly rules: CardRules) {
    this.model = new CardsModel(rules)
    this.tips = new TipHelper(rules)
  }

  /** Chooses the cards that the robot plays. Returns their places in its hand, or null when the robot passes. */
  play(outlook: Outlook): number[] | null {
    const { model } = this
    const { standing } = outlook
    model.setCards(outlook.cards)
    model.setMaxOuts(standing?.cards ?? [], standing ? 1 : -1, standing?.group.type)
    model.resetTip()
    const choice = standing ? this.answer(outlook, standing) : this.lead(outlook)
    return choice && model.getHandCardsRawIndices(choice)
  }

  /** Whether a hand is good enough to double the stake. */
  wantsDouble(cards: readonly number[]): boolean {
    this.model.setCards(cards)
    const stacks = this.model.getAllStacks()
    const bombs = stacks.filter((stack) => stack.length > 3).length
    const high = this.model.getCurrentHandVOs().filter((card) => card.power > 14).length
    return bombs * 2 + high >= 8
  }

  private answer({ cards, isPartners, partnerHolds, rivalHolds, rivalMayGoOut }: Outlook, standing: Play): Hint | null {
    const read = (tip: Hint): Answer => ({ tip, play: this.rules.check(getVoFromHand(tip), standing.group.type)! })
    const answers = this.model.getTips().map(read)
    const last = answers.find(({ tip }) => tip.length === cards.length)
    if (last) return last.tip

    if (rivalMayGoOut) {
      const all = this.tips.tipByBreaking(this.model.flattenAllStacks(), standing.group).map(read)
      const blocks = [...answers, ...all].filter(({ play }) => !(isPartners ? this.isHeavy(play) : isBomb(play)))
      const [strongest] = blocks.sort((a, b) => b.play.power - a.play.power)
      if (strongest) return strongest.tip
    }

    const plain = answers.find(({ play }) => !this.isHeavy(play) && !isWasteful(play))
    if (isPartners) {
      const helps = plain && plain.play.power <= CHEAP && standing.group.power < LOW_POWER && partnerHolds > FEW
      return helps ? plain.tip : null
    }
    if (plain) return plain.tip
    const [dear] = answers
    if (!dear) return null
    const isWorthIt = rivalHolds <= FEW || cards.length - dear.tip.length <= FEW
    return isWorthIt ? dear.tip : null
  }

  /**
   * Whether a play costs the robot strong cards. Strong cards are a bomb, and in a game with eight wild cards also two
   * wild cards, because these two could have made a bomb.
   */
  private isHeavy(play: CardGroup): boolean {
    return isBomb(play) || (this.rules.numWilds() === 8 && play.cards.filter((card) => card.isWild).length > 1)
  }

  /**
   * Chooses the play with which the robot leads. The play should use up many weak cards at once, without splitting
   * pairs, triples or bombs.
   */
  private lead({ cards, partnerHolds, rivalHolds }: Outlook): Hint {
    const tips = this.model.getTips()
    if (tips[0]!.length === cards.length) return tips[0]!
    const stacks = this.model.getAllStacks()
    const loose = stacks.filter((stack) => stack.length < 4).map((stack) => stack.filter((card) => !card.cardVO.isWild))
    const hand = loose.flat()
    const offers = [
      ...tips,
      ...search3And2(hand),
      ...searchLink(1, hand),
      ...searchLink(2, hand),
      ...searchLink(3, hand),
    ]

    const worth = (offer: Hint) => {
      const play = this.rules.check(getVoFromHand(offer))
      if (!play) return -100
      if (isBomb(play)) return -play.power / 100
      const touched = loose.filter((stack) => stack.some((card) => offer.includes(card)))
      const whole = touched.filter((stack) => stack.every((card) => offer.includes(card))).length
      const opens = offer.length === rivalHolds ? 8 - play.power / 3 : 0
      const feeds = offer.length === partnerHolds ? 1 : 0
      const wastes = isWasteful(play) && cards.length - offer.length > LAST_PLAY ? 5 : 0
      const sheds = whole * 1.5 - touched.length * 0.5 + (CHEAP - play.power) * 0.15 + offer.length * 0.1
      return sheds - opens + feeds - wastes
    }
    return offers.map((offer) => ({ offer, worth: worth(offer) })).reduce((a, b) => (b.worth > a.worth ? b : a)).offer
  }
}
