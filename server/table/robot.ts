import { type CardGroup, GROUP_TYPE } from '../../src/game218/rules/card-def'
import { getVoFromHand } from '../../src/game218/rules/card-type-util'
import { CardsModel } from '../../src/game218/rules/cards-model'
import { type Hint, TipHelper } from '../../src/game218/rules/tip-helper'
import { search3And2, searchLink } from '../../src/game218/rules/tip-helper-search'
import type { CardRules } from '../../src/game218/rules/types'
import type { Hand, Play } from './hand'
import { turnsAfter } from './seating'

/** What a player sees at his turn: his own cards, what lies on the table, and how many cards the others hold. */
export interface Outlook {
  readonly cards: readonly number[]
  /** The play to beat; null when he leads. */
  readonly standing: Play | null
  /** The play to beat is the partner's. */
  readonly isPartners: boolean
  /** How many cards the partner holds; 0 when he has gone out. */
  readonly partnerHolds: number
  /** How many cards the rival with the fewest holds. */
  readonly rivalHolds: number
  /** A rival holds just as many cards as the play to beat has, and hasn't passed on it yet, so he may finish next. */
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

/** The power of a king. Plays up to this power are easily spent. */
const CHEAP = 13
/** Only below this power does the robot play over what its partner has played. */
const LOW_POWER = 10
/** With no more cards than this a rival is about to go out. */
const FEW = 10
/** A hand with no more cards than this may be gone after one more play. */
const LAST_PLAY = 5
/** Level cards and jokers have at least this power. */
const PRECIOUS = 15

/** The pair of a three with two, without wild cards; empty for any other play. */
const fillersOf = ({ type, cards, power }: CardGroup) =>
  type === GROUP_TYPE.TRIPLE_ADD2 ? cards.filter((card) => !card.isWild && card.power !== power) : []

/** Whether a play spends level cards or jokers as a mere pair, although they could win a trick by themselves. */
const isWasteful = (play: CardGroup) => fillersOf(play).some(({ power }) => power >= PRECIOUS)

/** A hint, and the play that its cards make. */
interface Answer {
  readonly tip: Hint
  readonly play: CardGroup
}

/** Chooses among the hints that players get too. It knows no more than its `Outlook` says. */
export class Robot {
  private readonly model: CardsModel
  private readonly tips: TipHelper

  constructor(private readonly rules: CardRules) {
    this.model = new CardsModel(rules)
    this.tips = new TipHelper(rules)
  }

  /** The places in the hand of the cards that the robot plays; null when it passes. */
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

  /** Whether a play is a bomb, or spends two of eight wild cards, which could have made one. */
  private isHeavy(play: CardGroup): boolean {
    return isBomb(play) || (this.rules.numWilds() === 8 && play.cards.filter((card) => card.isWild).length > 1)
  }

  /** Leads with a play that gets rid of many weak cards at once, and takes apart no cards that belong together. */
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
