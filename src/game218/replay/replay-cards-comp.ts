import { FuiComp } from '../../framework/ui/fui-comp'
import type { Point } from '../../platform/base/geometry'
import { type View, ViewId } from '../client/global-def'
import type { CardVO } from '../rules/card-def'
import type { CardNodeComp } from '../table/cards/card-node-comp'

/** The cards of one seat. Their nodes are created when they are first needed, and then reused. */
export abstract class ReplayCardsComp extends FuiComp {
  protected view: View = ViewId.ME
  private level = 0
  private readonly nodes: CardNodeComp[] = []

  /** Cards of the rank `level` get a golden edge. */
  setSeat(view: View, level: number): void {
    this.view = view
    this.level = level
  }

  protected abstract createNode(): CardNodeComp

  /** Gives a node for each card. Each node lies above the ones before it. */
  protected nodesFor(cards: readonly CardVO[]): CardNodeComp[] {
    return cards.map((card, index) => {
      this.nodes[index] ??= this.addChild(this.createNode())
      const node = this.nodes[index]
      node.setCardVO(card)
      node.setMainCard(card.value === this.level)
      return node
    })
  }

  /**
   * Hides a card by making it transparent. If `visible` were used instead, the browser would lay out all cards again,
   * and for a hundred cards that takes more than a frame.
   */
  protected setShown(node: CardNodeComp, isShown: boolean): void {
    node.alpha = Number(isShown)
  }

  /** Puts each node in its place and hides all other nodes. */
  protected lay(shown: readonly CardNodeComp[], places: readonly Point[]): void {
    for (const node of this.nodes) {
      const place = places[shown.indexOf(node)]
      this.setShown(node, place !== undefined)
      if (place) node.setPosition(place.x, place.y)
    }
  }
}
