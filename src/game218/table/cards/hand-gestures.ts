import { mvc } from '../../../net/core/mvc'
import type { Rect } from '../../../platform/base/geometry'
import type { UiObject } from '../../../platform/ui/object'
import { SLACK, type UiTouch } from '../../../platform/ui/touch'
import { GameEvents } from '../../client/game-events'
import { middle } from './hand-layout'
import { boxBetween, cardAt, cardsInBox, Slide } from './hand-touch'

const DOUBLE_TAP_MS = 300
/**
 * While the player touches a stack with more cards than this, the buttons above the hand are half transparent, because
 * the stack reaches up to them.
 */
const LARGE_STACK = 4

/** What `HandGestures` needs of the hand. Cards are identified by their places in the row. */
export interface TouchedHand {
  faces(): readonly Rect[]
  stacks(): readonly (readonly number[])[]
  selected(): ReadonlySet<number>
  /** Shows a selection without reporting it. */
  mark(cards: ReadonlySet<number>): void
  report(isDoubleTap?: boolean): void
}

/**
 * Turns taps, double taps and slides into selections. If several fingers touch the hand, only the last one can slide.
 */
export class HandGestures {
  private finger: UiTouch | null = null
  private slide: Slide | null = null
  private lastTap = { card: -1, at: 0 }

  constructor(
    private readonly view: UiObject,
    private readonly hand: TouchedHand,
  ) {
    view.on('touchBegin', this.begin, this)
    view.on('touchMove', this.move, this)
    view.on('touchEnd', this.end, this)
    view.onClick(this.tap, this)
  }

  /** Ends the current touch. Called when the cards under the finger change, or can't be touched any more. */
  drop(): void {
    this.finger?.cancelClick()
    this.lastTap.card = -1
    this.release()
  }

  private begin(touch: UiTouch): void {
    this.finger = touch
    this.slide = null
    touch.capture()
    const card = this.cardUnder(touch)
    const touchedLargeStack = middle(this.hand.stacks(), 7).some(
      (stack) => stack.length > LARGE_STACK && stack.includes(card),
    )
    mvc.send(GameEvents.HandCardSelectionStateChanged, { isSelecting: true, touchedLargeStack })
  }

  private move(touch: UiTouch): void {
    const now = this.view.globalToLocal(touch.x, touch.y)
    const isFollowed = touch === this.finger
    const slips = Math.hypot(touch.x - touch.startX, touch.y - touch.startY) >= SLACK
    // A touch is no tap if the finger moves too far. There is one exception, because players who tap with two thumbs
    // move their fingers further: if another finger has touched the hand since, the touch is still a tap as long as the
    // finger stays on its card.
    if (slips && (isFollowed || cardAt(this.hand.faces(), now) !== this.cardUnder(touch))) touch.cancelClick()
    if (!isFollowed || touch.clickable) return
    this.slide ??= new Slide(this.hand.selected())
    const start = this.view.globalToLocal(touch.startX, touch.startY)
    this.hand.mark(this.slide.over(cardsInBox(this.hand.faces(), boxBetween(start, now))))
  }

  private end(touch: UiTouch): void {
    if (touch !== this.finger) return
    this.release()
    this.hand.report()
  }

  private release(): void {
    if (!this.finger) return
    this.finger = null
    mvc.send(GameEvents.HandCardSelectionStateChanged, { isSelecting: false, touchedLargeStack: false })
  }

  private tap(touch: UiTouch): void {
    const card = this.cardUnder(touch)
    // The table is visible between the stacks, so a tap there counts as a tap on the table.
    if (card < 0) {
      mvc.send(GameEvents.GameBgCLicked)
      return
    }
    const isDouble = card === this.lastTap.card && touch.startedAt - this.lastTap.at < DOUBLE_TAP_MS
    this.lastTap = { card, at: touch.startedAt }
    const selected = new Set(this.hand.selected())
    if (isDouble) for (const each of this.hand.stacks().find((stack) => stack.includes(card)) ?? []) selected.add(each)
    else if (!selected.delete(card)) selected.add(card)
    this.hand.mark(selected)
    if (isDouble) mvc.send(GameEvents.HandCardDoubleClick)
    this.hand.report(isDouble)
  }

  /** The card on which the finger came down; -1 if there is none. */
  private cardUnder(touch: UiTouch): number {
    return cardAt(this.hand.faces(), this.view.globalToLocal(touch.startX, touch.startY))
  }
}
