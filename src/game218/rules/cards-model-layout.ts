import type { CardVO } from './card-def'
import { getVoFromHand, groupTypeToSvrDef, sortStraightInternals } from './card-type-util'
import { type HandCardVO, OutCardType } from './out-card-type'
import { idKey } from './tip-helper-search'
import type { CardRules } from './types'

/** Hand cards that the table shows as one column. */
export type Stack = HandCardVO[]
export type Area = 'left' | 'right'

const { Hulu, Link, DoubleLink, TripleLink, SameColorLink, Bomb, FourKings } = OutCardType

const RIGHT_KINDS: readonly OutCardType[] = [Hulu, Link, DoubleLink, TripleLink]
const LINK_WIDTH: Partial<Record<OutCardType, number>> = { [Link]: 1, [DoubleLink]: 2, [TripleLink]: 3 }

export const isBombKind = (kind: OutCardType): boolean => kind === Bomb || kind === FourKings || kind === SameColorLink

/** Whether cards of this type can be an arranged group. */
export const isArrangedKind = (kind: OutCardType): boolean => isBombKind(kind) || RIGHT_KINDS.includes(kind)

/** Makes one stack of each rank. Black and red jokers are two ranks. */
function stacksByRank(row: readonly HandCardVO[]): Stack[] {
  const stacks = new Map<number, Stack>()
  for (const card of row) {
    const stack = stacks.get(card.cardVO.value)
    if (stack) stack.push(card)
    else stacks.set(card.cardVO.value, [card])
  }
  return [...stacks.values()]
}

/** Takes a card with the same id out of `from` for each of the given cards. Null if one is missing. */
export function pickCards(from: HandCardVO[], cards: readonly CardVO[]): Stack | null {
  const picked: Stack = []
  for (const { id } of cards) {
    const index = from.findIndex((card) => card.cardVO.id === id)
    if (index < 0) return null
    picked.push(...from.splice(index, 1))
  }
  return picked
}

/** Compares two cards that stand for the same rank. Natural cards come first, sorted by suit. Wild cards come last. */
const bySuit = (a: HandCardVO, b: HandCardVO) =>
  Number(a.cardVO.isWild) - Number(b.cardVO.isWild) || b.cardVO.color - a.cardVO.color

/**
 * The hand in three areas. Groups that the player has arranged lie at the sides: bombs left, all others right. Loose
 * cards lie in the middle.
 */
export class HandLayout {
  left: Stack[] = []
  loose: Stack[] = []
  right: Stack[] = []

  constructor(private readonly rules: CardRules) {}

  get stacks(): Stack[] {
    return [...this.left, ...this.loose, ...this.right]
  }

  get row(): HandCardVO[] {
    return this.stacks.flat()
  }

  get arranged(): Stack[] {
    return [...this.left, ...this.right]
  }

  /** Sets a new hand, in which no card is in an arranged group. */
  deal(row: readonly HandCardVO[]): void {
    this.left = []
    this.right = []
    this.loose = stacksByRank(row)
  }

  addLoose(cards: readonly HandCardVO[]): void {
    this.loose = stacksByRank([...this.loose.flat(), ...cards])
  }

  /**
   * Adds cards to the loose cards, which are in no arranged group, and sorts all loose cards in the order in which they
   * were dealt.
   */
  loosen(cards: readonly HandCardVO[]): void {
    this.loose = stacksByRank([...this.loose.flat(), ...cards].sort((a, b) => a.initIndex - b.initIndex))
  }

  /**
   * Takes cards out of the hand. The remaining cards of an arranged group stay together if they are still a valid
   * group. If not, these cards become loose.
   */
  take(cards: readonly HandCardVO[]): void {
    const taken = new Set(cards)
    const withoutTaken = (stacks: Stack[]) =>
      stacks.map((stack) => stack.filter((card) => !taken.has(card))).filter((stack) => stack.length > 0)
    const arranged = withoutTaken(this.arranged)
    const isKept = (stack: Stack) => isArrangedKind(this.rules.getHandCardTagFromHands(stack))
    this.loose = withoutTaken(this.loose)
    this.left = []
    this.right = []
    const broken = arranged.filter((stack) => !isKept(stack)).flat()
    if (broken.length > 0) this.loosen(broken)
    this.arrange(arranged.filter(isKept))
  }

  /** Turns cards of the hand into arranged groups. */
  setApart(groups: readonly (readonly HandCardVO[])[]): void {
    this.take(groups.flat())
    this.loosen([])
    this.arrange(groups)
  }

  /**
   * The hand's own objects for the given cards; null if a card is missing. If an arranged group consists of exactly
   * these cards, the result is this group.
   */
  find(cards: readonly CardVO[]): Stack | null {
    const key = idKey(cards)
    const group = this.arranged.find((stack) => idKey(getVoFromHand(stack)) === key)
    return group ?? pickCards([...this.loose, ...this.right, ...this.left].flat(), cards)
  }

  /** Adds arranged groups: bombs to the left area, others to the right one. */
  arrange(groups: readonly (readonly HandCardVO[])[]): void {
    for (const group of groups) {
      const area = isBombKind(this.rules.getHandCardTagFromHands(group)) ? this.left : this.right
      const stack = this.inDisplayOrder(group)
      stack.forEach((card, index) => {
        card.clearUpIdx = index
      })
      area.push(stack)
    }
    this.left = this.strongestFirst(this.left, () => 0)
    this.right = this.strongestFirst(this.right, (kind) => {
      const place = RIGHT_KINDS.indexOf(kind)
      return place < 0 ? RIGHT_KINDS.length : place
    })
  }

  private strongestFirst(stacks: readonly Stack[], placeOf: (kind: OutCardType) => number): Stack[] {
    return stacks
      .map((stack) => {
        const play = this.rules.check(getVoFromHand(stack))
        return { stack, power: play?.power ?? 0, place: placeOf(play ? groupTypeToSvrDef(play) : OutCardType.Null) }
      })
      .sort((a, b) => a.place - b.place || b.power - a.power)
      .map(({ stack }) => stack)
  }

  private inDisplayOrder(group: readonly HandCardVO[]): Stack {
    const stack = [...group]
    const play = this.rules.check(getVoFromHand(stack))
    if (!play) return stack
    const kind = groupTypeToSvrDef(play)
    const width = LINK_WIDTH[kind]
    if (width) {
      sortStraightInternals(stack, width)
      return stack
    }
    // `play.cards` are copies in the order of the play, so the hand's own cards are put in that order.
    const listed = pickCards(stack, play.cards)!
    return kind === Hulu ? [...listed.slice(0, 3).sort(bySuit), ...listed.slice(3).sort(bySuit)] : listed
  }
}
