import { reportError } from '../../platform/base/errors'
import type { CardVO } from './card-def'

const slots = <T>(count: number): T[][] => Array.from({ length: count }, () => [])

/** Sorts cards by their ranks. */
export class FoldCards {
  /** The cards of each rank. Aces are at 1 and 14, twos at 2 and 15, jokers at 16 and 17. */
  readonly link: CardVO[][] = slots(18)
  /**
   * The index is a number of cards, from 1 to 8. Entry 2, for example, lists all ranks of which there are exactly two
   * cards, each as the list of these cards.
   */
  readonly rect: CardVO[][][] = slots(9)
  /** The cards of each rank, strongest rank first. */
  readonly line: CardVO[][] = []
  readonly wilds: CardVO[] = []

  constructor(cards: readonly CardVO[] | null | undefined) {
    for (const card of cards ?? []) {
      if (card.value > 13) this.link[card.value + 2]!.push(card)
      else {
        this.link[card.value]!.push(card)
        if (card.value < 3) this.link[card.value + 13]!.push(card)
      }
      if (card.isWild) this.wilds.push(card)
    }
    for (const bucket of this.link.slice(3)) {
      if (bucket.length === 0) continue
      const sameSize = this.rect[bucket.length]
      if (!sameSize) {
        reportError(new Error(`new fold error: ${bucket.length} cards of value ${bucket[0]!.value}`), 'FoldCards')
        break
      }
      sameSize.unshift(bucket)
      this.line.unshift(bucket)
    }
    this.line.sort((a, b) => b[0]!.power - a[0]!.power)
  }

  get length(): number {
    return this.line.reduce((sum, bucket) => sum + bucket.length, 0)
  }

  getCards(value: number): CardVO[] | undefined {
    return this.line.find((bucket) => bucket[0]!.value === value)
  }

  numCards(value: number): number {
    return this.getCards(value)?.length ?? 0
  }

  numGroups(size: number): number {
    return this.rect[size]?.length ?? 0
  }

  /** All cards of the ranks that have exactly `size` cards. With `index`, only the cards of one of these ranks. */
  getGroupCards(size: number, index?: number): CardVO[] {
    const groups = this.rect[size] ?? []
    return index === undefined ? groups.flat() : [...(groups[index] ?? [])]
  }
}
