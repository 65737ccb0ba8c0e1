import { FuiComp } from '../../../framework/ui/fui-comp'
import { mvc } from '../../../net/core/mvc'
import { clock } from '../../../platform/base/clock'
import type { Point, Rect } from '../../../platform/base/geometry'
import { randomInt } from '../../../platform/base/random'
import { GameEvents } from '../../client/game-events'
import { GameShare } from '../../client/global-def'
import type { CardVO } from '../../rules/card-def'
import { check } from '../../rules/card-rules'
import { toColumns } from '../../rules/card-selection'
import { getVoFromHand } from '../../rules/card-type-util'
import type { Stack } from '../../rules/cards-model-layout'
import type { HandCardVO } from '../../rules/out-card-type'
import type { ColumnSelection, HandLayoutConfig, HandView, LayoutMode } from '../../rules/views'
import { BombShine, type ShownBomb } from './bomb-shine'
import { CARD_ANIM, type CardFrame } from './card-node-comp'
import { CARD_TAG, isBigGroup, tagOf } from './card-tag'
import { HandCardNodeComp } from './hand-card-node-comp'
import { HandGestures } from './hand-gestures'
import { columnPlaces, configured, faceAt, HAND_FACE, HAND_SPACING, handHeights, rowPlaces } from './hand-layout'

/** Seconds in which a card moves to another place in the hand. */
const ANIM_DURATION = 0.15
/** Seconds in which one card is dealt. */
const DEAL_ANIM_DURATION = 0.2
/** Seconds in which a card of the tribute goes from one player's hand to the other's. */
export const CROSSING = 1.86
/**
 * The cards are dealt in this many groups and not one by one, because each frame in which new cards appear is slow.
 * Between two groups the browser can catch up.
 */
const DEAL_WAVES = 4

/** Identifies a card of the hand. The two copies of a card differ in `initIndex`. */
const keyOf = ({ cardVO, initIndex }: HandCardVO) => `${cardVO.id}:${initIndex}`

/**
 * The player's hand. `row` holds the cards of all stacks, one stack after the other. A card is identified by its place
 * in `row`, whether the hand is shown as a row or in columns.
 */
export class HandCardsComp extends FuiComp implements HandView {
  /** The heights that were last sent with `HandCardsHeightChanged`. */
  heights = handHeights([], HAND_SPACING)
  /**
   * The middle of the cards that the last change removed from the hand; null if that change removed none. The player's
   * play flies from this point to the table.
   */
  vacated: Point | null = null

  private mode: LayoutMode = 'row'
  private spacing = HAND_SPACING
  private row: readonly HandCardVO[] = []
  private stacks: readonly Stack[] = []
  /** For each stack, the places of its cards in `row`. */
  private columns: number[][] = []
  private nodes: HandCardNodeComp[] = []
  private places: Point[] = []
  private selected: ReadonlySet<number> = new Set()
  private readonly spare: HandCardNodeComp[] = []
  /** The card that the player gets in a tribute, and when it arrives in his hand. */
  private coming: { card?: HandCardVO; until: number } = { until: 0 }
  private leftStackCount = 0
  private mainCard = 0
  private frame: CardFrame = null
  private interactive = true
  private onSelectionChanged: Parameters<HandView['setOnSelectionChanged']>[0] | null = null

  private readonly shine = new BombShine(this)
  private readonly gestures = new HandGestures(this, {
    faces: () => this.faces,
    stacks: () => this.columns,
    selected: () => this.selected,
    mark: (cards) => this.mark(cards),
    report: (isDoubleTap) => this.report(isDoubleTap),
  })

  /**
   * The component itself catches no touches, only its children do, such as the cards. Otherwise the component, which is
   * as high as the tallest stacks, would keep touches from the buttons behind it.
   */
  override get catchesTouches(): boolean {
    return false
  }

  protected override registEvents(): void {
    this.on('resized', () => this.layOut(false))
  }

  /**
   * Builds the nodes for a whole hand when the table opens, because building them during the deal would slow the deal
   * down.
   */
  protected override onUiLoad(): void {
    while (this.spare.length < GameShare.HAND_COUNT) this.spare.push(this.addChild(HandCardNodeComp.create()))
    this.spare[0]!.prepareDrawings()
    for (const node of this.spare) node.prepare()
  }

  /** The areas of the cards' faces. For a card that is moving, this is the area where it will lie. */
  get faces(): Rect[] {
    return this.places.map(faceAt)
  }

  setCards(row: readonly HandCardVO[], stacks: readonly Stack[], animate = false): void {
    if (this.isDisposed) return
    const hadSelection = this.selected.size > 0
    this.gestures.drop()
    this.mark(new Set())
    const isLarger = row.length > this.row.length
    const newcomers = this.takeNodes(row)
    let next = 0
    this.row = row
    this.stacks = stacks
    this.columns = stacks.map((stack) => stack.map(() => next++))
    // Only a tribute adds a card to a hand that is already shown. The new card is kept in `coming` while it is on its
    // way.
    if (animate && isLarger)
      this.coming = { card: row[this.nodes.indexOf(newcomers[0]!)], until: clock.now() + CROSSING * 1000 }
    // If the hand was set anew, the card from the tribute may have another `initIndex`, so the card is looked up again.
    else if (!animate) this.coming.card = row.findLast(({ cardVO }) => cardVO.id === this.coming.card?.cardVO.id)
    this.layOut(animate, newcomers)
    this.showTags()
    this.shine.show(this.bombsApart())
    this.setInteractive(this.interactive)
    // Reports the end of the selection. Otherwise the play button would stay lit for cards that are no longer selected.
    if (hadSelection) this.report()
  }

  playDispatchAnimation(): void {
    const from = { x: (this.width - HAND_FACE.width) / 2, y: (this.height - HAND_FACE.height) / 2 }
    const waiting = [...this.nodes.keys()]
    for (let turn = 0; waiting.length > 0; turn++) {
      const card = waiting.splice(randomInt(waiting.length), 1)[0]!
      const wave = Math.floor((turn * DEAL_WAVES) / this.nodes.length)
      this.nodes[card]!.deal(
        from,
        this.places[card]!,
        DEAL_ANIM_DURATION,
        ((wave + 0.5) * DEAL_ANIM_DURATION) / DEAL_WAVES,
      )
    }
  }

  reset(): void {
    this.setCards([], [])
  }

  setLayoutMode(mode: LayoutMode, animate = false): void {
    if (mode === this.mode) return
    this.mode = mode
    this.gestures.drop()
    this.layOut(animate)
    this.showTags()
  }

  setLayoutConfig(config: HandLayoutConfig): void {
    this.spacing = configured(this.spacing, config)
    this.layOut(false)
  }

  setLeftStackCount(count: number): void {
    this.leftStackCount = count
  }

  setMainCard(value: number): void {
    this.mainCard = value
  }

  setCardFrameSpriteFrame(frame: CardFrame): void {
    this.frame = frame
    for (const node of this.nodes) node.applyCardFrame(frame)
  }

  /**
   * Gives each card of the new row its node. A card that was in the hand before keeps its node. Returns the nodes of
   * the new cards.
   */
  private takeNodes(row: readonly HandCardVO[]): HandCardNodeComp[] {
    const wanted = new Set(row.map(keyOf))
    const kept = new Map<string, HandCardNodeComp>()
    const left: Point[] = []
    for (const [card, node] of this.nodes.entries()) {
      const key = keyOf(this.row[card]!)
      if (wanted.has(key)) kept.set(key, node)
      else {
        left.push(this.places[card]!)
        node.putAway()
        this.spare.push(node)
      }
    }
    this.vacated = middleOf(left)
    this.nodes = row.map((card) => {
      const node = kept.get(keyOf(card)) ?? this.nodeFor(card.cardVO)
      node.setWild(card.cardVO.isWild)
      node.setMainCard(card.cardVO.value === this.mainCard)
      return this.addChild(node)
    })
    return this.nodes.filter((_, card) => !kept.has(keyOf(row[card]!)))
  }

  /** Shows the card from a tribute only faintly in the hand, until the animation has brought the card there. */
  private shadeComing(): void {
    const { card, until } = this.coming
    const seconds = (until - clock.now()) / 1000
    if (card && seconds > 0)
      this.nodes[this.row.findIndex((each) => keyOf(each) === keyOf(card))]?.comeIn(ANIM_DURATION, seconds)
  }

  private nodeFor(card: CardVO): HandCardNodeComp {
    const node = this.spare.shift() ?? HandCardNodeComp.create()
    node.setCardVO(card)
    node.applyCardFrame(this.frame)
    return node
  }

  private layOut(animate: boolean, newcomers: readonly HandCardNodeComp[] = []): void {
    const isRow = this.mode === 'row'
    const sizes = this.stacks.map((stack) => stack.length)
    this.places = isRow ? rowPlaces(this.row.length, this, this.spacing) : columnPlaces(sizes, this, this.spacing)
    for (const [card, node] of this.nodes.entries())
      node.moveTo(this.places[card]!, animate && !newcomers.includes(node) ? ANIM_DURATION : 0)
    this.shadeComing()
    this.emit('laidOut')
    const heights = handHeights(isRow ? [] : sizes, this.spacing)
    if (heights.height === this.heights.height && heights.center4Height === this.heights.center4Height) return
    this.heights = heights
    mvc.send(GameEvents.HandCardsHeightChanged, heights)
  }

  private showTags(): void {
    for (const [index, column] of this.columns.entries()) {
      const tag = tagOf(check(getVoFromHand(this.stacks[index]!)))
      const tagged = column.at(this.mode === 'col' ? -1 : 0)
      for (const card of column) this.nodes[card]!.setCardTag(card === tagged ? tag : CARD_TAG.NONE)
    }
  }

  private bombsApart(): ShownBomb[] {
    return this.columns.slice(0, this.leftStackCount).map((column) => {
      const top = faceAt(this.places[column[0]!]!).y
      const last = faceAt(this.places[column.at(-1)!]!)
      return {
        signature: column.map((card) => this.row[card]!.cardVO.id).join(),
        count: column.length,
        area: { ...last, y: top, height: last.y + last.height - top },
      }
    })
  }

  setInteractive(on: boolean): void {
    this.interactive = on
    this.touchable = on && this.row.length > 0
    if (!on) this.gestures.drop()
  }

  getInteractive(): boolean {
    return this.interactive
  }

  setOnSelectionChanged(changed: NonNullable<HandCardsComp['onSelectionChanged']>): void {
    this.onSelectionChanged = changed
  }

  clearSelection(): void {
    this.mark(new Set())
    this.report()
  }

  /** Does the same as `clearSelection`. There is no animation to skip, because selected cards don't move. */
  clearSelectionInstant(): void {
    this.clearSelection()
  }

  selectRowByIndices(indices: readonly number[], clearFirst = true): void {
    if (clearFirst) this.clearSelection()
    this.mark(new Set([...this.selected, ...indices.filter((card) => this.row[card])]))
    this.highlight()
  }

  selectColByIndices(columns: readonly ColumnSelection[], clearFirst = true): void {
    const cards = columns.flatMap(({ stackIndex, indices }) =>
      indices.flatMap((index) => this.columns[stackIndex]?.[index] ?? []),
    )
    this.selectRowByIndices(cards, clearFirst)
  }

  getSelectedRowIndices(): number[] {
    return [...this.selected].sort((a, b) => a - b)
  }

  getSelectedColIndices(): ColumnSelection[] {
    return toColumns(this.stacks, this.getSelectedRowIndices())
  }

  getSelectedCards(): HandCardVO[] {
    return this.row.filter((_, card) => this.selected.has(card))
  }

  private mark(cards: ReadonlySet<number>): void {
    this.selected = cards
    for (const [card, node] of this.nodes.entries()) {
      node.setSelectedVisual(cards.has(card))
      if (!cards.has(card)) node.setAnimState(CARD_ANIM.NONE)
    }
  }

  private report(isDoubleTap = false): void {
    this.highlight()
    this.onSelectionChanged?.(this.mode, this.getSelectedCards(), isDoubleTap)
  }

  /**
   * Lets the selected cards glow if together they are a bomb or a straight flush. In a stack they glow as one piece.
   */
  private highlight(): void {
    const glows = isBigGroup(check(getVoFromHand(this.getSelectedCards())))
    for (const column of this.columns)
      for (const [nth, card] of column.filter((each) => this.selected.has(each)).entries()) {
        const sides = nth === 0 || this.mode === 'row' ? CARD_ANIM.ALL : CARD_ANIM.BOTTOM
        this.nodes[card]!.setAnimState(glows ? sides : CARD_ANIM.NONE)
      }
  }
}

function middleOf(places: readonly Point[]): Point | null {
  if (places.length === 0) return null
  const mean = (axis: keyof Point) => places.reduce((sum, place) => sum + place[axis], 0) / places.length
  const { x, y, width, height } = faceAt({ x: mean('x'), y: mean('y') })
  return { x: x + width / 2, y: y + height / 2 }
}
