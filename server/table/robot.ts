import { type CardGroup, GROUP_TYPE } from '../../src/game218/rules/card-def'
import { getVoFromHand } from '../../src/game218/rules/card-type-util'
import { CardsModel } from '../../src/game218/rules/cards-model'
import type { Hint } from '../../src/game218/rules/tip-helper'
import { search3And2, searchLink } from '../../src/game218/rules/tip-helper-search'
import type { CardRules } from '../../src/game218/rules/types'
import type { Hand, Play } from './hand'

/** What a player sees at his turn: his own cards, what lies on the table, and how many cards the others hold. */
export interface Outlook {
  readonly cards: readonly number[]
  /** The play to beat; null when he leads. */
  readonly standing: Play | null
  readonly isPartners: boolean
  /** 0 for who has gone out. */
  readonly partnerHolds: number
  /** The fewest that a rival holds. */
  readonly rivalHolds: number
}

export function outlookOf(hand: Hand, chair: number): Outlook {
  const partner = hand.partner(chair)
  const count = (other: number) => hand.cards[other]!.length
  const rivals = hand.order.filter((other) => other !== chair && other !== partner && count(other) > 0)
  return {
    cards: hand.cards[chair]!,
    standing: hand.standing,
    isPartners: hand.standing?.chair === partner,
    partnerHolds: count(partner),
    rivalHolds: Math.min(...rivals.map(count)),
  }
}

const isBomb = ({ type }: CardGroup) => type === GROUP_TYPE.BOMBER || type === GROUP_TYPE.FLUSH_STRAIGHT

/** Up to here a card is easily spent: the king. */
const CHEAP = 13
/** With no more cards than this a rival is about to go out. */
const FEW = 10

/** Plays by the hints that a player gets, and picks among them. It knows no more than its outlook says. */
export class Robot {
  private readonly model: CardsModel

  constructor(private readonly rules: CardRules) {
    this.model = new CardsModel(rules)
  }

  /** The places of the cards that it plays; null to pass. */
  play(outlook: Outlook): number[] | null {
    const { model } = this
    const { standing } = outlook
    model.setCards(outlook.cards)
    model.setMaxOuts(standing?.cards ?? [], standing ? 1 : -1, standing?.group.type)
    model.resetTip()
    const choice = standing ? this.answer(outlook, standing) : this.lead(outlook)
    return choice && model.getHandCardsRawIndices(choice)
  }

  /** Whether a hand is good enough to play for more. */
  wantsDouble(cards: readonly number[]): boolean {
    this.model.setCards(cards)
    const stacks = this.model.getAllStacks()
    const bombs = stacks.filter((stack) => stack.length > 3).length
    const high = this.model.getCurrentHandVOs().filter((card) => card.power > 14).length
    return bombs * 2 + high >= 8
  }

  private answer({ cards, isPartners, partnerHolds, rivalHolds }: Outlook, standing: Play): Hint | null {
    const tips = this.model.getTips()
    const last = tips.find((tip) => tip.length === cards.length)
    if (last) return last
    const [tip] = tips
    if (!tip) return null
    const play = this.read(tip, standing)
    if (isPartners) {
      const helps = !isBomb(play) && play.power <= CHEAP && standing.group.power < FEW && partnerHolds > FEW
      return helps ? tip : null
    }
    if (!isBomb(play)) return tip
    const isWorthIt = rivalHolds <= FEW || cards.length - tip.length <= FEW
    return isWorthIt ? tip : null
  }

  /** Gets rid of many weak cards at once, without taking apart what belongs together. */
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
      return whole * 1.5 - touched.length * 0.5 + (CHEAP - play.power) * 0.15 + offer.length * 0.1 - opens + feeds
    }
    return offers.map((offer) => ({ offer, worth: worth(offer) })).reduce((a, b) => (b.worth > a.worth ? b : a)).offer
  }

  private read(tip: Hint, standing: Play): CardGroup {
    return this.rules.check(getVoFromHand(tip), standing.group.type)!
  }
}
