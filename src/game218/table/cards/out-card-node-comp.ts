import { CARD_NODE_CONTEXT, CardNodeComp } from './card-node-comp'
import { PLAYED_FACE } from './played-layout'

/** A card that lies on the table. */
export class OutCardNodeComp extends CardNodeComp {
  static MAIN_NAME = 'OutCardNodeComp'

  protected readonly context = CARD_NODE_CONTEXT.OUT
  readonly face = PLAYED_FACE
}
