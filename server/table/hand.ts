import type { CardGroup, CardVO } from '../../src/game218/rules/card-def'
import { getMaxPowerCard, groupTypeToSvrDef } from '../../src/game218/rules/card-type-util'
import { searchFlushStraight } from '../../src/game218/rules/group-search'
import type { OutCardType } from '../../src/game218/rules/out-card-type'
import { compare } from '../../src/game218/rules/play-order'
import type { CardRules } from '../../src/game218/rules/types'
import { CardDef } from '../../src/net/defs/card-def'
import { partnerOf, type TurnOrder, turnsAfter } from './seating'
import type { Tribute } from './tribute'

const CHAIRS = [0, 1, 2, 3]
const forAll = <T>(value: () => T): T[] => CHAIRS.map(value)

/** Cards that a player has put down together. `type` and `key` describe these cards in messages to the clients. */
export interface Play {
  readonly chair: number
  readonly type: OutCardType
  readonly key: number
  readonly cards: readonly number[]
  readonly group: CardGroup
}

/**
 * `tribute`: each loser of the last hand who owes tribute chooses a card for a winner. `return`: these winners each
 * choose a card to give back. `exchange`: all cards are chosen, and the players get them when play starts.
 */
export type Phase = 'dealt' | 'tribute' | 'return' | 'exchange' | 'play' | 'over'

/**
 * Returns the hand without `cards`. If the hand holds two equal cards and one is removed, the first of the two goes.
 * The clients do the same, and both sides must agree, because messages name cards by their places in the hand.
 */
export function without(hand: readonly number[], cards: readonly number[]): number[] {
  const left = [...hand]
  for (const card of cards) left.splice(left.indexOf(card), 1)
  return left
}

/**
 * Sorts the cards of a hand from strong to weak, with the cards of one rank side by side. Clients show a hand in the
 * order in which the server sends it.
 */
export function sorted(rules: CardRules, hand: readonly number[]): number[] {
  const power = (card: number) => rules.CARD_VOS.get(card)!.power
  return hand.toSorted((a, b) => power(b) - power(a) || b - a)
}

/**
 * How much it harms a hand to give away one of its cards:
 * - 1: a single card
 * - 2: a card of a pair
 * - 3: a card of a triple
 * - 4: a card of a bomb that remains a bomb without this card
 * - 5: a card without which a bomb would be lost
 */
function lossAmong(cards: readonly CardVO[]): (card: CardVO) => number {
  const flushes = searchFlushStraight(cards.filter((card) => !card.isWild)).flat()
  const inFlush = new Set(flushes.flatMap((flush) => flush.cards.map(({ id }) => id)))
  return ({ id, value }) => {
    const rank = cards.filter((card) => card.value === value)
    const hasTwin = rank.filter((card) => card.id === id).length > 1
    return rank.length === 4 || (inFlush.has(id) && !hasTwin) ? 5 : Math.min(rank.length, 4)
  }
}

/**
 * The state of one hand, from the deal to the last card. The cards of each player lie strongest first. A move that
 * isn't allowed changes nothing.
 */
export class Hand {
  phase: Phase = 'dealt'
  readonly cards: number[][]
  /** The card that each player has given in the tribute; 0 for none. */
  readonly gifts = forAll(() => 0)
  /** Before play starts, the chair that will lead if there is no tribute. During play, the chair whose turn it is. */
  turn: number
  standing: Play | null = null
  /** The place in which each player finished, 1 to 4; 0 while he is playing. */
  readonly ranks = forAll(() => 0)
  /** The cards that each player put down at his last turn; empty when he passed. */
  readonly latest = forAll((): readonly number[] => [])
  /** The cards that each player put down at the turn before `latest`; empty when he passed. */
  readonly previous = forAll((): readonly number[] => [])
  readonly hasActed = forAll(() => false)
  /** All cards that each player has played, the newest first. */
  readonly played = forAll((): readonly number[] => [])
  private passes = 0
  private finished = 0

  constructor(
    private readonly rules: CardRules,
    hands: readonly (readonly number[])[],
    readonly order: TurnOrder,
    leader: number,
    readonly tribute: Tribute | null = null,
  ) {
    this.cards = hands.map((hand) => [...hand])
    this.turn = leader
  }

  partner = (chair: number): number => partnerOf(this.order, chair)

  askTribute(): void {
    if (this.phase === 'dealt' && this.tribute) this.phase = 'tribute'
  }

  /**
   * The cards that the player may give away in the present phase, as places in his hand. The least useful card comes
   * first. The list is empty when the player doesn't have to give a card.
   */
  offers(chair: number): number[] {
    const due = { tribute: this.tribute?.givers, return: this.tribute?.receivers }
    const isDue = (this.phase === 'tribute' || this.phase === 'return') && due[this.phase]?.includes(chair)
    if (!isDue || this.gifts[chair] !== 0) return []
    const cards = this.cards[chair]!.map((card) => this.rules.CARD_VOS.get(card)!)
    const placesOf = (isFit: (card: (typeof cards)[number]) => boolean) =>
      [...cards.keys()].filter((place) => isFit(cards[place]!))
    if (this.phase === 'tribute') {
      const highest = Math.max(...cards.map((card) => (card.isWild ? 0 : card.power)))
      return placesOf((card) => !card.isWild && card.power === highest).reverse()
    }
    const small = placesOf((card) => card.value <= CardDef.CARD_VALUE_10 && card.power < 15)
    // A player without a small card gives back his weakest card.
    if (small.length === 0) return [cards.length - 1]
    const loss = lossAmong(cards)
    return small.reverse().sort((a, b) => loss(cards[a]!) - loss(cards[b]!))
  }

  give(chair: number, place: number): boolean {
    if (!this.offers(chair).includes(place)) return false
    this.gifts[chair] = this.cards[chair]![place]!
    const { givers, receivers } = this.tribute!
    if (this.phase === 'tribute' && givers.every((giver) => this.gifts[giver])) this.phase = 'return'
    else if (this.phase === 'return' && receivers.every((receiver) => this.gifts[receiver])) this.phase = 'exchange'
    return true
  }

  /** Who exchanges cards with whom. The best tribute goes to the player who finished first. */
  get exchanges(): { giver: number; receiver: number }[] {
    if (!this.tribute) return []
    const { givers, receivers } = this.tribute
    const power = (chair: number) => this.rules.CARD_VOS.get(this.gifts[chair]!)!.power
    const turns = (chair: number) => turnsAfter(this.order, receivers[0]!, chair)
    return givers
      .toSorted((a, b) => power(b) - power(a) || turns(a) - turns(b))
      .map((giver, index) => ({ giver, receiver: receivers[index]! }))
  }

  /**
   * Exchanges the cards of the tribute, and starts play. After a tribute the player who has given the best card leads.
   */
  start(): void {
    if (this.phase !== 'dealt' && this.phase !== 'exchange') return
    const exchanges = this.phase === 'exchange' ? this.exchanges : []
    for (const { giver, receiver } of exchanges) {
      this.replace(giver, receiver)
      this.replace(receiver, giver)
    }
    this.turn = exchanges[0]?.giver ?? this.turn
    this.phase = 'play'
  }

  /** Plays the cards at these places of the player's hand. Returns null when the play isn't allowed. */
  play(chair: number, places: readonly number[]): Play | null {
    if (this.phase !== 'play' || chair !== this.turn) return null
    const hand = this.cards[chair]!
    if (new Set(places).size < places.length || places.some((place) => hand[place] === undefined)) return null
    const chosen = places.map((place) => hand[place]!)
    const group = this.rules.check(chosen, this.standing?.group.type)
    if (!group || !compare(group, this.standing?.group)) return null

    const type = groupTypeToSvrDef(group)
    const cards = group.cards.map((card) => Number(card.id))
    this.standing = { chair, type, key: getMaxPowerCard(group, type), cards, group }
    this.passes = 0
    this.cards[chair] = without(hand, cards)
    this.played[chair] = [...cards, ...this.played[chair]!]
    this.acted(chair, cards)
    if (this.cards[chair].length === 0) this.finish(chair)
    this.turn = this.next(chair)
    return this.standing
  }

  /**
   * Lets the player pass. Returns false when he isn't allowed to pass. When all others have passed, the player who has
   * put down the best cards leads next. If he has no cards left, his partner leads.
   */
  pass(chair: number): boolean {
    if (this.phase !== 'play' || chair !== this.turn || !this.standing) return false
    const holder = this.standing.chair
    this.acted(chair, [])
    this.passes++
    if (this.passes < CHAIRS.filter((other) => other !== holder && this.holdsCards(other)).length) {
      this.turn = this.next(chair)
    } else {
      this.standing = null
      this.turn = this.holdsCards(holder) ? holder : this.partner(holder)
    }
    return true
  }

  private holdsCards = (chair: number): boolean => this.cards[chair]!.length > 0

  private next(chair: number): number {
    const at = this.order.indexOf(chair)
    return [1, 2, 3].map((turns) => this.order[(at + turns) % 4]!).find(this.holdsCards)!
  }

  private acted(chair: number, cards: readonly number[]): void {
    this.previous[chair] = this.latest[chair]!
    this.latest[chair] = cards
    this.hasActed[chair] = true
  }

  private finish(chair: number): void {
    this.ranks[chair] = ++this.finished
    if (this.finished < 3 && this.holdsCards(this.partner(chair))) return
    this.phase = 'over'
    const left = this.order.filter(this.holdsCards)
    left.sort((a, b) => turnsAfter(this.order, chair, a) - turnsAfter(this.order, chair, b))
    for (const other of left) this.ranks[other] = ++this.finished
  }

  private replace(chair: number, other: number): void {
    const kept = without(this.cards[chair]!, [this.gifts[chair]!])
    this.cards[chair] = sorted(this.rules, [...kept, this.gifts[other]!])
  }
}
