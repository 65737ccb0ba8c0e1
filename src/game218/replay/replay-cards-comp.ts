import { FuiComp } from '../../framework/ui/fui-comp'
import type { Point } from '../../platform/base/geometry'
import { type View, ViewId } from '../client/global-def'
import type { CardVO } from '../rules/card-def'
import type { CardNodeComp } from '../table/cards/card-node-comp'

/** Cards of one seat. Their nodes are built when more are needed than ever before, and kept. */
export abstract class ReplayCardsComp extends FuiComp {
  protected view: View = ViewId.ME
  private level = 0
  private readonly nodes: CardNodeComp[] = []

  /** Cards of that level get the golden edge. */
  setSeat(view: View, level: number): void {
    this.view = view
    this.level = level
  }

  protected abstract createNode(): CardNodeComp

  /** Each lies on those before it. */
  protected nodesFor(cards: readonly CardVO[]): CardNodeComp[] {
    return cards.map((card, index) => {
      this.nodes[index] ??= this.addChild(this.createNode())
      const node = this.nodes[index]
      node.setCardVO(card)
      node.setMainCard(card.value === this.level)
      return node
    })
  }

  /** It stays laid out: bringing back a hundred hidden cards takes the page more than a frame. */
  protected setShown(node: CardNodeComp, isShown: boolean): void {
    node.alpha = Number(isShown)
  }

  /** All others are hidden. */
  protected lay(shown: readonly CardNodeComp[], places: readonly Point[]): void {
    for (const node of this.nodes) {
      const place = places[shown.indexOf(node)]
      this.setShown(node, place !== undefined)
      if (place) node.setPosition(place.x, place.y)
    }
  }
}
