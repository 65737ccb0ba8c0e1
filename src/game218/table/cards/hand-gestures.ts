import { mvc } from '../../../net/core/mvc'
import { clock } from '../../../platform/base/clock'
import type { Point, Rect } from '../../../platform/base/geometry'
import type { UiObject } from '../../../platform/ui/object'
import type { UiTouch } from '../../../platform/ui/touch'
import { GameEvents } from '../../client/game-events'
import { middle } from './hand-layout'
import { boxBetween, cardAt, cardsInBox, Slide } from './hand-touch'

const SLIDE_FROM = 10
const DOUBLE_TAP_MS = 300
/** A stack of more cards reaches up to the buttons. */
const LARGE_STACK = 4

/** The hand as fingers find it. Cards are named by their places in the row. */
export interface TouchedHand {
  faces(): readonly Rect[]
  stacks(): readonly (readonly number[])[]
  selected(): ReadonlySet<number>
  /** Shows a selection, and tells nobody. */
  mark(cards: ReadonlySet<number>): void
  report(isDoubleTap?: boolean): void
}

/** Turns taps, double taps and slides into selections. The finger that came last is the one that slides. */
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

  /** The cards under the finger are others now, or out of its reach. */
  drop(): void {
    this.finger?.cancelClick()
    this.lastTap.card = -1
    this.release()
  }

  private begin(touch: UiTouch): void {
    this.finger = touch
    this.slide = null
    touch.capture()
    const card = cardAt(this.hand.faces(), this.startOf(touch))
    const touchedLargeStack = middle(this.hand.stacks(), 7).some(
      (stack) => stack.length > LARGE_STACK && stack.includes(card),
    )
    mvc.send(GameEvents.HandCardSelectionStateChanged, { isSelecting: true, touchedLargeStack })
  }

  private move(touch: UiTouch): void {
    const start = this.startOf(touch)
    const now = this.view.globalToLocal(touch.x, touch.y)
    if (Math.hypot(now.x - start.x, now.y - start.y) >= SLIDE_FROM) touch.cancelClick()
    if (touch !== this.finger || touch.clickable) return
    this.slide ??= new Slide(this.hand.selected())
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
    const card = cardAt(this.hand.faces(), this.startOf(touch))
    if (card < 0) {
      // Between the stacks the player sees the table, and taps that. A resting thumb is no such tap.
      if (!this.finger) mvc.send(GameEvents.GameBgCLicked)
      return
    }
    const isDouble = card === this.lastTap.card && clock.now() - this.lastTap.at < DOUBLE_TAP_MS
    this.lastTap = { card, at: clock.now() }
    const selected = new Set(this.hand.selected())
    if (isDouble) for (const each of this.hand.stacks().find((stack) => stack.includes(card)) ?? []) selected.add(each)
    else if (!selected.delete(card)) selected.add(card)
    this.hand.mark(selected)
    if (isDouble) mvc.send(GameEvents.HandCardDoubleClick)
    this.hand.report(isDouble)
  }

  private startOf(touch: UiTouch): Point {
    return this.view.globalToLocal(touch.startX, touch.startY)
  }
}
