import { Singleton } from '../../framework/core/singleton'
import { toast } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { type CardGroup, type CardVO, GROUP_TYPE } from '../rules/card-def'
import { placesOf, toColumns } from '../rules/card-selection'
import { groupTypeToSvrDef } from '../rules/card-type-util'
import { CardsModel, type HandLook, type PlayInfo, type SavedGroups, type Stack } from '../rules/cards-model'
import type { SliceStatistics } from '../rules/gen-slice-runner'
import { modelPorts } from '../rules/model-ports'
import { HandCardVO, OutCardType } from '../rules/out-card-type'
import type { Hint } from '../rules/tip-helper'
import type { HandLayoutConfig, HandView, LayoutMode, PlayedCardsView } from '../rules/views'
import { GameEvents } from './game-events'
import { GameShare, type ViewId } from './global-def'
import { gameScreens } from './screens'
import { TraceGame } from './trace-game'

const { GAME_PLAYER, HAND_COUNT } = GameShare

/** What the player has selected, as the event `HandCardSelected` reports it. */
export interface Selection extends PlayInfo {
  cards: readonly HandCardVO[]
  /** For each selected card, its index in the server's list of the cards in the hand. */
  indexs: number[]
  /** Whether all selected cards are in arranged groups. */
  onlyClearUp: boolean
}

/**
 * With wild cards, the same six cards can be three linked pairs or two linked triples. Returns which of the two can
 * beat a play of type `type`: PAIR for linked pairs, TRIPLE for linked triples, undefined for other plays.
 */
export const answerTo = (type: OutCardType | undefined): GROUP_TYPE | undefined => {
  if (type === OutCardType.DoubleLink) return GROUP_TYPE.PAIR
  return type === OutCardType.TripleLink ? GROUP_TYPE.TRIPLE : undefined
}

const asText = (stacks: readonly Stack[]): string =>
  stacks
    .map((stack) => stack.map(({ cardVO }) => `0x${Number(cardVO.id).toString(16).toUpperCase()}`).join(','))
    .join('|')

/**
 * Connects `CardsModel`, which holds the state of the player's hand, with the components that show the cards. Also
 * reads which cards the player has selected.
 */
@Singleton()
export class CardViewManager {
  private static _inst: CardViewManager | undefined
  static get inst(): CardViewManager {
    CardViewManager._inst ??= new CardViewManager()
    return CardViewManager._inst
  }

  /**
   * Called as soon as the hand and all four seats have components that show their cards. Shows the running hand in
   * these components.
   */
  onViewsBound: (() => void) | null = null
  private readonly model = new CardsModel()
  private readonly playedViews = new Map<ViewId, PlayedCardsView>()
  private handView: HandView | null = null
  private mode: LayoutMode = 'row'
  private lastSelection: readonly HandCardVO[] = []
  /**
   * True while `wholeGroups` changes the selection. The view then reports that the old selection was cleared, but this
   * report is ignored, because the player hasn't cleared anything.
   */
  private isCorrecting = false
  private wasWholeHandTraced = false
  private tipRefresh = 0

  bindHandView(view: HandView): void {
    this.handView = view
    view.setLayoutMode(this.mode)
    view.setOnSelectionChanged((_mode, cards, isDoubleTap) => this.onSelectionChanged(cards, isDoubleTap))
    this.show(false)
    this.checkBound()
  }

  bindOutView(seat: ViewId, view: PlayedCardsView): void {
    this.playedViews.set(seat, view)
    view.setViewId(seat)
    this.checkBound()
  }

  getLayoutMode(): LayoutMode {
    return this.mode
  }

  setLayoutMode(mode: LayoutMode): void {
    if (mode === this.mode) return
    this.mode = mode
    if (!this.handView) return
    this.handView.clearSelection()
    this.show(false)
    this.handView.setLayoutMode(mode, true)
    mvc.send(GameEvents.LayoutModeChanged, mode)
  }

  setLayoutConfig(config: HandLayoutConfig): void {
    this.handView?.setLayoutConfig(config)
  }

  setInteractive(on: boolean): void {
    this.handView?.setInteractive(on)
  }

  getInteractive(): boolean {
    return this.handView?.getInteractive() ?? false
  }

  playDispatchAnimation(): void {
    this.handView?.playDispatchAnimation()
  }

  /** `isNewHand` is false when the same hand is shown again. */
  reset(isNewHand = true): void {
    this.handView?.reset()
    for (const view of this.playedViews.values()) view.reset()
    this.model.reset()
    this.lastSelection = []
    if (isNewHand) this.wasWholeHandTraced = false
    this.setInteractive(true)
  }

  dispose(): void {
    this.reset()
    this.handView = null
    this.playedViews.clear()
    this.onViewsBound = null
  }

  /** `value` is the rank that is the level of this hand. */
  setMainCard(value: number): void {
    this.model.setMainCard(value)
    this.handView?.setMainCard(value)
    for (const view of this.playedViews.values()) view.setMainCard(value)
  }

  setCards(cards: readonly number[]): void {
    this.model.setCards(cards)
    this.show(false)
  }

  /**
   * Arranges the hand in the groups that the server has saved. `rest` are the cards outside these groups. The hand must
   * have been set with `setCards` before.
   */
  setSortedCards(groups: readonly SavedGroups[], rest: readonly number[] = [], animate = true): number[] {
    const { ids } = this.model.setSortedCards(groups, rest)
    this.show(animate)
    this.resetTip()
    return ids
  }

  removeCardsInHand(cards: readonly number[]): void {
    if (this.model.removeCardsInHand(cards)) this.showChange()
  }

  /**
   * Adds cards from a tribute. Returns false if the cards don't fit the hand. The caller must then set the whole hand
   * with `setCards`.
   */
  addCardsToHand(cards: readonly number[]): boolean {
    const isAdded = this.model.addCardsToHand(cards) !== null
    if (isAdded) this.showChange()
    return isAdded
  }

  setOutCards(seat: ViewId, cards: readonly number[], animate = false, forcedType?: GROUP_TYPE): void {
    const view = this.playedViews.get(seat)
    if (!view) return
    this.model.setOutCards(seat, cards, forcedType)
    view.setCards(this.model.normalizeCardsInput(cards), animate, forcedType)
  }

  /** Sets the play to beat. Without `cards` there is no play to beat. */
  setMaxOuts(cards: readonly number[], seat: ViewId | -1 = -1, forcedType?: GROUP_TYPE): void {
    this.model.setMaxOuts(cards, seat, forcedType)
  }

  resetTip = (): boolean => this.model.resetTip()
  resetTipIndex = (): void => this.model.resetTipIndex()
  getNextTip = (): Hint | null => this.model.getNextTip()
  getHeadTip = (): Hint | null => this.model.getHeadTip()
  getTips = (): readonly Hint[] => this.model.getTips()
  getMaxOutGroup = (): CardGroup | null => this.model.getMaxOutGroup()
  getJinGongCards = (): (HandCardVO[] | null)[] => this.model.tipJinGong()
  getCurrentHandVOs = (): readonly CardVO[] => this.model.getCurrentHandVOs()
  getCurrentHandIds = (): number[] => this.model.getCurrentHandIds()
  getSortHandCards = (): Stack[] => this.model.getSortHandCards()
  getClearupStacks = (): Stack[] => this.model.getClearupStacks()
  getAllSorts = (): SavedGroups[] => this.model.getAllSorts()
  hasClearupCards = (): boolean => this.model.hasClearupCards()

  clearSelection(): void {
    this.handView?.clearSelection()
  }

  /**
   * Selects these cards instead of the old selection. With `notify`, sends the same event as when the player selects
   * cards by hand. Without `notify`, only the clearing of the old selection is reported.
   */
  setSelection(cards: readonly HandCardVO[], notify = false): void {
    const { handView } = this
    if (!handView) return
    const row = this.model.flattenAllStacks()
    const places = placesOf(row, cards)
    if (places.length === 0) handView.clearSelection()
    else if (this.mode === 'row') handView.selectRowByIndices(places, true)
    else handView.selectColByIndices(toColumns(this.model.getAllStacks(), places), true)
    if (notify) this.tellSelection(places.map((place) => row[place]!))
  }

  setSelectionByCard(cards: readonly (CardVO | number)[], notify = false): void {
    this.setSelection(
      this.model.normalizeCardsInput(cards).map((card) => new HandCardVO(card)),
      notify,
    )
  }

  /**
   * Checks again which play the selected cards form if there are wild cards among them. What a wild card stands for
   * depends on the play to beat, and that play may have changed.
   */
  rereadSelection(): void {
    if (this.lastSelection.some(({ cardVO }) => cardVO.isWild)) this.readSelection(this.lastSelection)
  }

  /**
   * Remembers the selected card objects before they are sent as a play. When the play is accepted, exactly these
   * objects leave the hand, and not others that are equal to them.
   */
  recordSelectedCards(): void {
    if (this.handView) this.model.recordSelectedCards(this.selected)
  }

  /** Puts the selected cards together as a group of their own (an "arranged group"). */
  onClearUpButtonClick(): void {
    const result = this.model.clearUpSelected(this.selected)
    if (result?.success) this.showArranged()
    else if (result) toast(result.msg)
  }

  /** Breaks up the arranged groups that contain a selected card. Without a selection, breaks up all groups. */
  onClearUpResetClick(): void {
    if (this.handView && this.model.onClearUpReset(this.selected)) this.showArranged()
  }

  /**
   * Puts cards that are in no arranged group yet together in groups. This takes a few frames. While it runs, another
   * call does nothing. `onDone` isn't called by such a call, nor after the player has left the table.
   */
  quicksort(onDone: (isChanged: boolean) => void): void {
    this.model.quicksortAsync((outcome, statistics) => {
      if (!outcome.changed) onDone(false)
      else if (this.handView && !this.handView.isDisposed) {
        this.traceArranging(outcome, statistics)
        this.show(true)
        this.refreshTipLater()
        onDone(true)
      }
    })
  }

  private get selected(): HandCardVO[] {
    const { handView } = this
    if (!handView) return []
    const stacks = this.model.getAllStacks()
    const cards =
      this.mode === 'row'
        ? handView.getSelectedRowIndices().map((place) => stacks.flat()[place])
        : handView
            .getSelectedColIndices()
            .flatMap(({ stackIndex, indices }) => indices.map((index) => stacks[stackIndex]?.[index]))
    return cards.filter((card) => card !== undefined)
  }

  private onSelectionChanged(cards: readonly HandCardVO[], isDoubleTap: boolean): void {
    if (this.isCorrecting) return
    const added = cards.filter((card) => !this.lastSelection.includes(card))
    if (isDoubleTap && this.model.containsClearUpAreaCards(added)) this.tellSelection(this.wholeGroups(cards))
    else this.tellSelection(cards)
  }

  /**
   * Extends the selection to whole arranged groups, because a player who taps a group twice wants to play all of it.
   */
  private wholeGroups(cards: readonly HandCardVO[]): readonly HandCardVO[] {
    const groups = this.model.normalizeSelectionByClearUpGroups(cards)
    if (groups === cards) return cards
    this.isCorrecting = true
    this.setSelection(groups)
    this.isCorrecting = false
    return groups
  }

  private tellSelection(cards: readonly HandCardVO[]): void {
    this.lastSelection = cards
    if (cards.length > 0) gameScreens.GameSoundManager?.instance.playSelectCard()
    this.readSelection(cards)
  }

  private readSelection(cards: readonly HandCardVO[]): void {
    const standing = this.model.isFirstOut() ? null : this.model.getMaxOutGroup()
    const selection: Selection = {
      cards,
      indexs: this.model.getHandCardsRawIndices(cards),
      ...this.model.getHandCardsOutInfo(cards, answerTo(standing ? groupTypeToSvrDef(standing) : undefined)),
      onlyClearUp: this.model.isSelectionAllInClearUpArea(cards),
    }
    mvc.send(GameEvents.HandCardSelected, selection)
  }

  private checkBound(): void {
    if (this.handView && this.playedViews.size === GAME_PLAYER) this.onViewsBound?.()
  }

  private show(animate: boolean): void {
    this.handView?.setLeftStackCount(this.model.getLeftStackCount())
    this.handView?.setCards(this.model.flattenAllStacks(), this.model.getAllStacks(), animate)
  }

  /** Shows a hand that has got or lost cards. */
  private showChange(): void {
    this.show(true)
    this.clearSelection()
  }

  private showArranged(): void {
    this.handView?.clearSelectionInstant()
    this.show(true)
    this.resetTip()
  }

  /**
   * Searches the hints only after the next frame. For a full hand the search takes so long that it would delay the
   * movement of the cards.
   */
  private refreshTipLater(): void {
    const refresh = ++this.tipRefresh
    modelPorts.afterUpdate(() => {
      if (refresh === this.tipRefresh) this.resetTip()
    })
  }

  private traceArranging({ stacks, row }: HandLook, statistics?: SliceStatistics): void {
    const seconds = (statistics?.computeMs ?? 0) / 1000
    if (row.length === HAND_COUNT && !this.wasWholeHandTraced) {
      this.wasWholeHandTraced = true
      TraceGame.logClickOnekeyArrangeCardsButton(seconds, stacks.length, asText(stacks))
    } else TraceGame.logClickOnekeyArrangeCardsButton(seconds)
  }
}
