import { FuiComp } from '../../../framework/ui/fui-comp'
import type { Point, Rect } from '../../../platform/base/geometry'
import { UiComponent } from '../../../platform/ui/component'
import { isTweening, killTweens, tween, tweenValue } from '../../../platform/ui/tween'
import { ViewId } from '../../client/global-def'
import type { CardVO, GROUP_TYPE } from '../../rules/card-def'
import { check } from '../../rules/card-rules'
import type { PlayedCardsView } from '../../rules/views'
import type { CardFrame } from './card-node-comp'
import { CARD_TAG, isBigGroup, tagOf } from './card-tag'
import { OutCardNodeComp } from './out-card-node-comp'
import { FAN_SECONDS, fanAt, PLAYED_FACE, POP_SECONDS, playedPlaces, popAt, riseOff } from './played-layout'

/**
 * Plays with more cards than this open like a fan when they appear, unless they are bombs, straight flushes or the four
 * jokers.
 */
const SCALE_ANIM_MAX_COUNT = 3
/** How many card nodes are created when the table opens. More nodes are created when a larger play is shown. */
const USUAL_PLAY = 6
const FLIGHT_SECONDS = 0.24
const RISE_SECONDS = 0.15

/** The last play of one seat. */
export class OutCardsComp extends FuiComp implements PlayedCardsView {
  /** `tray` holds all cards of the play, so that they can fly together. */
  private readonly ui = this.parts({ tray: UiComponent })
  /** All card nodes that were created so far. The nodes that the current play doesn't need are hidden. */
  private readonly nodes: OutCardNodeComp[] = []
  private laid: OutCardNodeComp[] = []
  private seat = ViewId.ME
  private mainCard = 0
  private frame: CardFrame = null

  protected override onUiLoad(): void {
    this.build(USUAL_PLAY)
    this.nodes[0]!.prepareDrawings()
    for (const node of this.nodes) node.prepare()
  }

  setCards(cards: readonly CardVO[], animate = false, expected?: GROUP_TYPE): void {
    if (this.isDisposed) return
    killTweens(this, true)
    killTweens(this.ui.tray)
    this.ui.tray.y = 0
    this.build(cards.length)
    this.laid = this.nodes.slice(0, cards.length)
    for (const node of this.nodes) node.visible = this.laid.includes(node)
    const group = check(cards, expected)
    for (const [index, node] of this.laid.entries()) {
      const card = cards[index]!
      node.setCardVO(card)
      node.setMainCard(card.value === this.mainCard)
      node.applyCardFrame(this.frame)
      node.setCardTag(index === cards.length - 1 ? tagOf(group) : CARD_TAG.NONE)
    }
    const places = this.layOut()
    if (!animate || cards.length === 0) return
    if (cards.length <= SCALE_ANIM_MAX_COUNT || isBigGroup(group)) this.pop()
    else this.fan(places)
  }

  /**
   * Lets the play that was just set fly from a point of the hand to its place. At first, the cards are as large as in
   * the hand.
   */
  flyFrom(global: Point): void {
    const { tray } = this.ui
    const { x, y } = this.globalToLocal(global.x, global.y)
    tray.setPosition(x - this.width / 2, y - this.height / 2)
    tray.scale = 1 / this.scale
    tween(tray, FLIGHT_SECONDS, { x: 0, y: 0, scale: 1 }, { ease: 'quartOut', owner: this })
  }

  /**
   * Moves the play up until it covers no card of the player's hand. `above` is the area of the partner's play, which
   * must not be covered either.
   */
  riseBetween(above: Rect, hand: readonly Rect[]): void {
    const room = PLAYED_FACE.y - above.y - above.height
    const y = -Math.min(room, riseOff(playedPlaces(this.laid.length, this, this.seat), hand))
    if (y !== this.ui.tray.y) tween(this.ui.tray, RISE_SECONDS, { y })
  }

  reset(): void {
    this.setCards([])
  }

  isAnimating(): boolean {
    return isTweening(this)
  }

  setMainCard(value: number): void {
    this.mainCard = value
  }

  setViewId(view: ViewId): void {
    killTweens(this, true)
    // Only the player's own play flies to its place (`flyFrom`). The cards fly smoothly because their `tray` gets a
    // layer of its own.
    if (view === ViewId.ME) this.ui.tray.willMove()
    this.seat = view
    this.layOut()
  }

  setCardFrameSpriteFrame(frame: CardFrame): void {
    this.frame = frame
    for (const node of this.laid) node.applyCardFrame(frame)
  }

  private build(count: number): void {
    while (this.nodes.length < count) this.nodes.push(this.ui.tray.addChild(OutCardNodeComp.create()))
  }

  private layOut(): Point[] {
    const places = playedPlaces(this.laid.length, this, this.seat)
    for (const [index, { x, y }] of places.entries()) this.laid[index]!.setPosition(x, y)
    return places
  }

  private pop(): void {
    for (const node of this.laid) node.setPivot(0.5, 0.5)
    this.animate(POP_SECONDS, (time) => {
      for (const node of this.laid) node.scale = popAt(time)
    })
  }

  private fan(places: readonly Point[]): void {
    for (const node of this.laid) node.setPivot(0.5, 1)
    this.animate(FAN_SECONDS, (time) => {
      for (const [index, pose] of fanAt(time, places).entries()) Object.assign(this.laid[index]!, pose)
    })
  }

  /**
   * Calls `pose` in each frame with the seconds since the beginning of the animation. The last call gets a time after
   * the end, so that no rounding error leaves a card askew.
   */
  private animate(seconds: number, pose: (time: number) => void): void {
    pose(0)
    tweenValue(null, seconds, 0, seconds, pose, { ease: 'linear', owner: this, onEnd: () => pose(seconds + 1) })
  }
}
