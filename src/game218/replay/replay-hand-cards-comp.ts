import type { Point } from '../../platform/base/geometry'
import type { CardVO } from '../rules/card-def'
import { CARD_NODE_CONTEXT, CardNodeComp } from '../table/cards/card-node-comp'
import { HandCardNodeComp } from '../table/cards/hand-card-node-comp'
import { groupByPower, mainHandPlaces, otherHandPlaces, SMALL } from './hand-places'
import { ReplayCardsComp } from './replay-cards-comp'

/** An open hand, in groups of cards of the same rank. */
export abstract class ReplayHandCardsComp extends ReplayCardsComp {
  private cards: readonly CardVO[] = []
  /** The node of each card. A step only moves or hides these nodes, because drawing another card on a node is slow. */
  private nodeOf = new Map<CardVO, CardNodeComp>()
  private last: CardNodeComp | undefined

  protected abstract placesFor(groupSizes: number[]): Point[]

  /** Shows a hand. If `hand` is the same array as before, the hand hasn't changed, and nothing is done. */
  setHandCards(hand: readonly CardVO[]): void {
    if (hand === this.cards) return
    this.cards = hand
    const groups = groupByPower(hand)
    const cards = groups.flat()
    if (!cards.every((card) => this.nodeOf.has(card)))
      this.nodeOf = new Map(this.nodesFor(cards).map((node, index) => [cards[index]!, node]))
    const nodes = cards.map((card) => this.nodeOf.get(card)!)
    this.lay(nodes, this.placesFor(groups.map((group) => group.length)))
    this.last = nodes.at(-1)
  }

  /** The lower edge of the last card, in the coordinates of the parent. */
  get foot(): number {
    const { last } = this
    return this.y + (last ? last.y + last.height : 0) * this.scale
  }
}

export class ReplayMainHandCardsComp extends ReplayHandCardsComp {
  protected createNode = () => HandCardNodeComp.create()
  protected placesFor = (sizes: number[]) => mainHandPlaces(sizes, this)

  /**
   * A hidden card is only transparent, but screen readers still read its `strip`. So the strip is made invisible, too.
   */
  protected override setShown(node: CardNodeComp, isShown: boolean): void {
    super.setShown(node, isShown)
    node.getChild('strip')!.visible = isShown
  }
}

class ReplaySmallCardComp extends CardNodeComp {
  static MAIN_NAME = 'ReplaySmallCardComp'

  protected readonly context = CARD_NODE_CONTEXT.HAND
  readonly face = { x: 0, y: 0, ...SMALL }
}

export class ReplayOtherHandCardsComp extends ReplayHandCardsComp {
  protected createNode = () => ReplaySmallCardComp.create()
  protected placesFor = (sizes: number[]) => otherHandPlaces(sizes, this, this.view)
}
