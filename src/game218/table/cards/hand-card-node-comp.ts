import type { Point } from '../../../platform/base/geometry'
import { UiObject } from '../../../platform/ui/object'
import { killTweens, tween } from '../../../platform/ui/tween'
import { type CardVO, logCards } from '../../rules/card-def'
import { CARD_NODE_CONTEXT, CardNodeComp } from './card-node-comp'
import { HAND_FACE } from './hand-layout'

const DEAL_SCALE = 0.8
const SHADE = 0.35

/** A card of the player's hand. */
export class HandCardNodeComp extends CardNodeComp {
  static MAIN_NAME = 'HandCardNodeComp'

  protected readonly context = CARD_NODE_CONTEXT.HAND
  readonly face = HAND_FACE

  /** `strip` is the part of the card that stays visible in a stack. */
  private readonly own = this.parts({ strip: UiObject })

  override setCardVO(card: CardVO): void {
    super.setCardVO(card)
    const name = logCards(card)
    if (this.own.strip.access?.name !== name) this.own.strip.access = { role: 'button', name }
  }

  /** Ends the card's animations and moves it to its place, at once if `seconds` is 0. */
  moveTo({ x, y }: Point, seconds = 0): void {
    this.rest()
    this.visible = true
    if (seconds === 0) this.setPosition(x, y)
    else if (x !== this.x || y !== this.y) tween<HandCardNodeComp>(this, seconds, { x, y })
  }

  /**
   * Deals the card after `delay` seconds. The card is hidden until then. With different delays, the browser's work for
   * a new hand is spread over many frames.
   */
  deal(from: Point, to: Point, seconds: number, delay: number): void {
    this.putAway()
    this.setPosition(from.x, from.y)
    this.scale = DEAL_SCALE
    this.alpha = 0
    const onStart = () => {
      this.visible = true
    }
    tween<HandCardNodeComp>(this, seconds, { x: to.x, y: to.y, scale: 1, alpha: 1 }, { delay, onStart })
  }

  /**
   * Shows the card only faintly for `delay` seconds. During this time, the animation of the tribute still shows the
   * same card on its way to the hand.
   */
  comeIn(seconds: number, delay: number): void {
    this.alpha = SHADE
    tween<HandCardNodeComp>(this, seconds, { alpha: 1 }, { delay })
  }

  putAway(): void {
    this.rest()
    this.visible = false
  }

  private rest(): void {
    killTweens(this)
    this.scale = 1
    this.alpha = 1
  }
}
