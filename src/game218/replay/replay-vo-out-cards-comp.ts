import { killTweens, tween } from '../../platform/ui/tween'
import { ViewId } from '../client/global-def'
import type { CardVO } from '../rules/card-def'
import type { CardNodeComp } from '../table/cards/card-node-comp'
import { OutCardNodeComp } from '../table/cards/out-card-node-comp'
import { PLAYED_FACE, playedPlaces } from '../table/cards/played-layout'
import { ReplayCardsComp } from './replay-cards-comp'

const SLIDE_SECONDS = 0.2

/** The cards that one seat has played. */
export class ReplayVoOutCardsComp extends ReplayCardsComp {
  private laid: CardNodeComp[] = []

  protected createNode = () => OutCardNodeComp.create()

  setOutCards(cards: readonly CardVO[]): void {
    killTweens(this)
    const places = playedPlaces(cards.length, this, this.view).map(({ x }) => ({ x, y: 0 }))
    this.laid = this.nodesFor(cards)
    this.lay(this.laid, places)
  }

  /** Shows an animation in which the cards spread out from the side of their seat. */
  slideIn(): void {
    const from = this.laid.at(this.view === ViewId.RIGHT ? -1 : 0)?.x ?? 0
    for (const node of this.laid) {
      const { x } = node
      node.x = from
      tween(node, SLIDE_SECONDS, { x }, { owner: this })
    }
  }

  /** The middle of the cards after they have slid in, in the coordinates of the parent. */
  get middle(): { x: number; y: number } {
    const across = ((this.laid[0]?.x ?? 0) + (this.laid.at(-1)?.x ?? 0) + PLAYED_FACE.width) / 2
    return { x: this.x + across * this.scale, y: this.y + (PLAYED_FACE.y + PLAYED_FACE.height / 2) * this.scale }
  }
}
