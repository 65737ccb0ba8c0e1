import { type ArrangeResult, EW_LAIZI_DEFAULT, sortGen, validateWildBudgets } from './arrange'
import { CARD_CONF, type CardGroup, CardVO, type GROUP_TYPE } from './card-def'
import { cardRules } from './card-rules'
import { getVoFromHand, groupTypeToSvrDef } from './card-type-util'
import { HandLayout, isArrangedKind, isBombKind, pickCards, type Stack } from './cards-model-layout'
import type { ClearUpResult, HandLook, PlayInfo, QuickSortOutcome, SavedGroups, UndoResult } from './cards-model-types'
import { GenSliceRunner, type SliceStatistics } from './gen-slice-runner'
import { type ModelPorts, modelPorts } from './model-ports'
import { HandCardVO, OutCardType } from './out-card-type'
import { compare, FLUSH_POWER } from './play-order'
import { ViewId } from './seats'
import { type Hint, TipHelper } from './tip-helper'
import { idKey } from './tip-helper-search'
import type { CardRules } from './types'

export type { Area, Stack } from './cards-model-layout'
export type * from './cards-model-types'

const ARRANGE_BUDGET_MS = 100
/** The highest rank (jack) of a pair that an arrangement puts beside a triple. Higher pairs stay on their own. */
const HIGHEST_SIDE_PAIR = 11
const COPIES = 2
const DECK = new Set(Object.values(CARD_CONF).flat())

type Cards = readonly HandCardVO[] | readonly CardVO[]

const vosOf = (cards: Cards): CardVO[] => cards.map((card) => (card instanceof CardVO ? card : card.cardVO))

/** The player's hand: its cards in stacks and in the server's order, the play to beat and the hints for the turn. */
export class CardsModel {
  private readonly layout: HandLayout
  private readonly tiper: TipHelper
  /**
   * The hand in the server's order, null before the first deal. When the player sends a play, the server gets the
   * places of its cards in this list.
   */
  private raw: CardVO[] | null = null
  /**
   * The card objects that the player has sent as his play. When the play is accepted, these objects leave the hand, and
   * not others that are equal to them.
   */
  private recorded: readonly HandCardVO[] | null = null
  private tips: Hint[] = []
  private tipIndex = 0
  private lastPlay: CardGroup | null = null
  private lastPlayer: ViewId | -1 = -1
  private mainCard = -1
  /** Grows with every change of the hand, so that a slow arrangement notices that it is out of date. */
  private version = 0
  private runner: GenSliceRunner<ArrangeResult> | null = null

  constructor(
    private readonly rules: CardRules = cardRules,
    private readonly ports: ModelPorts = modelPorts,
  ) {
    this.layout = new HandLayout(rules)
    this.tiper = new TipHelper(rules)
  }

  setCards(cards: readonly (number | CardVO)[]): HandLook {
    this.changed()
    this.raw = this.normalizeCardsInput(cards)
    this.layout.deal(this.raw.map((card, index) => this.handCard(card, index)))
    return this.look()
  }

  /**
   * Arranges the hand in the groups that the server has saved. `rest` are the cards outside these groups. The hand must
   * have been set with `setCards` before.
   */
  setSortedCards(saved: readonly SavedGroups[], rest: readonly number[] = []): HandLook & { ids: number[] } {
    this.changed()
    const raw = this.raw ?? []
    const free = new Set(raw.keys())
    let next = raw.length
    const placeOf = ({ id }: CardVO) => {
      const place = [...free].find((index) => raw[index]!.id === id) ?? next++
      free.delete(place)
      return place
    }
    const toHand = (bytes: readonly number[]) =>
      this.rules.idToCards(bytes).map((card) => this.handCard(card, placeOf(card)))
    const groups = saved.flatMap((entry) => entry.cards).filter((group) => group.length > 0)
    const arranged = groups.map(toHand)
    this.layout.deal(toHand(rest))
    this.layout.arrange(arranged)
    return { ...this.look(), ids: this.getCurrentHandIds() }
  }

  /**
   * Removes cards that were played or given away. If the hand lacks one of these cards, no card is removed, an error is
   * reported, and the result is null.
   */
  removeCardsInHand(bytes: readonly number[]): (HandLook & { success: true; matchedCount: number }) | null {
    this.version++
    if (bytes.length === 0) {
      this.ports.log('[App-CardsModel] removeCardsInHand 输入为空')
      return null
    }
    if (!this.raw?.length) {
      this.ports.reportCrash('Game218RemoveCardsNoData')
      return null
    }
    const cards = this.rules.idToCards(bytes)
    const isRecorded = this.recorded && idKey(getVoFromHand(this.recorded)) === idKey(cards)
    const leaving = isRecorded ? this.recorded : this.layout.find(cards)
    if (!leaving) {
      this.ports.reportCrash('Game218RemoveCardsMatchFail')
      return null
    }
    this.layout.take(leaving)
    const raw = [...this.raw]
    for (const { id } of cards) {
      raw.splice(
        raw.findIndex((card) => card.id === id),
        1,
      )
    }
    this.raw = raw
    this.recorded = null
    this.ports.log(`[App-CardsModel] removeCardsInHand ${leaving.length}`)
    return { ...this.look(), success: true, matchedCount: leaving.length }
  }

  /**
   * Adds cards from a tribute. Returns null if the cards don't fit the hand. The caller must then set the whole hand
   * with `setCards`.
   */
  addCardsToHand(bytes: readonly number[]): HandLook | null {
    this.version++
    const refuse = (reason: string) => {
      this.ports.log(`[App-CardsModel] addCardsToHand ${reason}`)
      return null
    }
    if (bytes.length === 0) return refuse('输入为空')
    if (!this.raw) return refuse('无原始快照，等待全量刷新兜底')
    const after = [...this.getCurrentHandIds(), ...bytes]
    const surplus = bytes.find((byte) => after.filter((other) => other === byte).length > COPIES)
    if (surplus !== undefined) return refuse(`牌重复(${surplus})，放弃增量同步等待兜底`)
    if (!bytes.every((byte) => DECK.has(byte))) return refuse('牌 ID 转换失败')

    const cards = this.rules.idToCards(bytes)
    const next = Math.max(-1, ...this.layout.row.map((card) => card.initIndex)) + 1
    this.raw = [...this.raw, ...cards]
    this.recorded = null
    this.layout.addLoose(cards.map((card, index) => this.handCard(card, next + index)))
    return this.look()
  }

  /** Keeps the card objects that the player sends as his play, for `removeCardsInHand`. */
  recordSelectedCards(selected: readonly HandCardVO[]): void {
    this.recorded = [...selected]
  }

  reset(): void {
    this.changed()
    this.runner?.cancel()
    this.runner = null
    this.layout.deal([])
    this.raw = null
    this.tips = []
    this.tipIndex = 0
    this.lastPlay = null
    this.lastPlayer = -1
  }

  /**
   * Sets the cards that a seat has played as the play to beat. A pass (no cards) changes nothing. `forcedType` is the
   * type that the server named, because the same cards can be three linked pairs or two linked triples.
   */
  setOutCards(view: ViewId, cards: readonly (number | CardVO)[], forcedType?: GROUP_TYPE): void {
    if (cards.length > 0) this.setMaxOuts(cards, view, forcedType)
  }

  /** Sets the play to beat. Without `cards` there is no play to beat. */
  setMaxOuts(cards: readonly (number | CardVO)[], view: ViewId | -1 = -1, forcedType?: GROUP_TYPE): void {
    this.lastPlay = this.rules.check(this.normalizeCardsInput(cards), forcedType)
    this.lastPlayer = view
  }

  getMaxOutGroup = (): CardGroup | null => this.lastPlay

  isFirstOut = (): boolean => this.lastPlayer === ViewId.ME || this.lastPlayer === -1

  /** Finds the hints for the player's turn. False if there is a play to beat and no hint beats it. */
  resetTip(): boolean {
    this.tips = this.isFirstOut()
      ? this.tiper.tipFirstOut(this.layout.stacks, this.layout.left)
      : this.tiper.tipByOut(this.getSortHandCards(), this.lastPlay)
    this.tipIndex = 0
    return !this.lastPlay || this.tips.length > 0
  }

  resetTipIndex(): void {
    this.tipIndex = 0
  }

  /** The next hint. After the last one, the first hint comes again. */
  getNextTip(): Hint | null {
    const tip = this.tips[this.tipIndex]
    if (!tip) return null
    this.tipIndex = (this.tipIndex + 1) % this.tips.length
    return tip
  }

  getHeadTip = (): Hint | null => this.tips[0] ?? null

  getTips = (): readonly Hint[] => this.tips

  getAllStacks = (): Stack[] => this.layout.stacks

  flattenAllStacks = (): HandCardVO[] => this.layout.row

  getClearupStacks = (): Stack[] => this.layout.arranged

  getLeftStackCount = (): number => this.layout.left.length

  hasClearupCards = (): boolean => this.layout.arranged.length > 0

  containsClearUpAreaCards(cards: readonly HandCardVO[]): boolean {
    return this.layout.arranged.some((stack) => cards.some((card) => stack.includes(card)))
  }

  isSelectionAllInClearUpArea(cards: readonly HandCardVO[]): boolean {
    const arranged = new Set(this.layout.arranged.flat())
    return cards.length > 0 && cards.every((card) => arranged.has(card))
  }

  /**
   * The stacks in the order in which hints are searched. Stacks that the player hasn't arranged are sorted by power, so
   * that bombs come first.
   */
  getSortHandCards(): Stack[] {
    const powers = new Map(
      this.layout.loose.map((stack) => [stack, this.rules.check(getVoFromHand(stack))?.power ?? 0]),
    )
    const loose = this.layout.loose.toSorted((a, b) => powers.get(b)! - powers.get(a)!)
    return [...this.layout.left, ...loose, ...this.layout.right]
  }

  /** The arranged groups, sorted by type, in the form in which the server stores them. */
  getAllSorts(): SavedGroups[] {
    const sorts = new Map<OutCardType, SavedGroups>()
    for (const stack of this.layout.arranged) {
      const cardType = this.getHandCardTag(stack)
      const entry = sorts.get(cardType) ?? { cardType, cards: [] }
      entry.cards.push(stack.map((card) => Number(card.cardVO.id)))
      sorts.set(cardType, entry)
    }
    return [...sorts.values()]
  }

  getCurrentHandVOs = (): readonly CardVO[] => this.raw ?? []

  getCurrentHandIds = (): number[] => this.getCurrentHandVOs().map((card) => Number(card.id))

  getHandCardTag = (cards: Cards): OutCardType => this.rules.getHandCardTagFromVos(vosOf(cards))

  /** The play that the cards form, in the fields that the server expects. */
  getHandCardsOutInfo(cards: Cards, forcedType?: GROUP_TYPE): PlayInfo {
    const cardGroup = this.rules.check(vosOf(cards), forcedType)
    if (!cardGroup) return { cardType: OutCardType.Null, keyCard: 0, bombLine: 0, cardGroup }
    const { power } = cardGroup
    const cardType = groupTypeToSvrDef(cardGroup)
    if (cardType === OutCardType.SameColorLink) {
      return { cardType, keyCard: power - FLUSH_POWER, bombLine: 0, cardGroup }
    }
    const keyCard = cardType === OutCardType.FourKings ? 16 : power % 100
    return { cardType, keyCard, bombLine: Math.floor(power / 100), cardGroup }
  }

  /**
   * The place of each card in the server's order. Equal cards get different places, a card that the hand lacks gets -1.
   */
  getHandCardsRawIndices(cards: readonly HandCardVO[]): number[] {
    const taken = new Set<number>()
    return cards.map(({ cardVO }) => {
      const place = this.getCurrentHandVOs().findIndex((card, index) => card.id === cardVO.id && !taken.has(index))
      taken.add(place)
      return place
    })
  }

  /** The candidates for the tribute, which are the highest cards that aren't wild. The index is their suit. */
  tipJinGong(): (HandCardVO[] | null)[] {
    const naturals = this.layout.row.filter((card) => !card.cardVO.isWild)
    const highest = Math.max(...naturals.map((card) => card.cardVO.power))
    return [0, 1, 2, 3, 4, 5].map((suit) => {
      const cards = naturals.filter(({ cardVO }) => cardVO.power === highest && cardVO.color === suit)
      return cards.length > 0 ? cards : null
    })
  }

  setMainCard(value: number): void {
    this.mainCard = value
  }

  getMainCard = (): number => this.mainCard

  normalizeCardsInput = (cards: readonly (number | CardVO)[] | null | undefined): CardVO[] =>
    this.rules.idToCards(cards)

  /**
   * Returns all cards of the arranged groups that the selection touches. Bombs and groups that can't be played now are
   * left out. If no group remains, returns the selection itself.
   */
  normalizeSelectionByClearUpGroups(selected: readonly HandCardVO[], apply = true): readonly HandCardVO[] {
    if (!apply) return selected
    const groups = this.layout.arranged.filter((stack) => {
      if (!selected.some((card) => stack.includes(card))) return false
      const play = this.rules.check(getVoFromHand(stack), this.lastPlay?.type)
      if (play && isBombKind(groupTypeToSvrDef(play))) return false
      return this.isFirstOut() || (this.lastPlay !== null && compare(play, this.lastPlay))
    })
    return groups.length > 0 ? groups.flat() : selected
  }

  /** Makes one arranged group of the selected cards. Null if no card is selected. */
  clearUpSelected(selected: readonly HandCardVO[]): ClearUpResult | null {
    this.version++
    if (selected.length === 0) return null
    const kind = this.getHandCardTag(selected)
    if (!isArrangedKind(kind)) {
      return { success: false, msg: '理牌只支持炸弹，同花顺，顺子，木板，钢板。', stacks: [], row: [] }
    }
    this.layout.setApart([selected])
    return { success: true, area: isBombKind(kind) ? 'left' : 'right', ...this.look() }
  }

  /**
   * Breaks up the arranged groups that contain a selected card. Returns null if there is no such group. Without a
   * selection, breaks up all groups.
   */
  onClearUpReset(selected: readonly HandCardVO[]): UndoResult | null {
    this.version++
    if (selected.length === 0) return this.defaultsort()
    const touched = this.layout.arranged.filter((stack) => selected.some((card) => stack.includes(card)))
    return touched.length > 0 ? this.undo(touched) : null
  }

  defaultsort(): UndoResult {
    this.version++
    return this.undo(this.layout.arranged)
  }

  /**
   * Puts loose cards, which are in no arranged group yet, together in groups. The work is spread over several frames.
   * `onDone` isn't called if an earlier arrangement is still running, or if `reset` ends the new one.
   */
  quicksortAsync(onDone: (outcome: QuickSortOutcome, statistics?: SliceStatistics) => void): void {
    const loose = this.layout.loose.flat()
    if (loose.length === 0) {
      onDone({ changed: false, stacks: [], row: [] })
      return
    }
    if (this.runner) {
      this.ports.log('[App-CardsModel] quicksortAsync 进行中，忽略重复触发')
      return
    }
    const { version } = this
    this.runner = new GenSliceRunner(
      sortGen(getVoFromHand(loose), HIGHEST_SIDE_PAIR, this.wildBudgets()),
      { budgetMs: ARRANGE_BUDGET_MS, afterUpdate: this.ports.afterUpdate },
      (result, statistics) => {
        this.runner = null
        if (version === this.version && result) {
          onDone({ changed: this.applyArrangement(result, loose), ...this.look() }, statistics)
        } else {
          this.ports.log('[App-CardsModel] quicksortAsync 结果过期，丢弃（分帧窗口内手牌已变化）')
          onDone({ changed: false, stacks: [], row: [] }, statistics)
        }
      },
    )
    this.runner.start()
  }

  /**
   * Arranges the hand in those groups of the result that have four or more cards. Returns false if there is no such
   * group.
   */
  private applyArrangement({ bombs, others }: ArrangeResult, loose: readonly HandCardVO[]): boolean {
    const left = [...loose]
    const groups = [...bombs, ...others].filter((group) => group.cards.length > 3)
    if (groups.length === 0) return false
    this.version++
    this.layout.setApart(groups.map((group) => pickCards(left, group.cards)!))
    return true
  }

  private wildBudgets() {
    try {
      return validateWildBudgets(this.ports.wildBudgets()) ?? EW_LAIZI_DEFAULT
    } catch {
      return EW_LAIZI_DEFAULT
    }
  }

  private undo(stacks: readonly Stack[]): UndoResult {
    const cards = stacks.flat()
    this.layout.take(cards)
    this.layout.loosen(cards)
    return { count: stacks.length, movedCount: cards.length, ...this.look() }
  }

  private changed(): void {
    this.version++
    this.recorded = null
  }

  private handCard(card: CardVO, index: number): HandCardVO {
    const hand = new HandCardVO(card)
    hand.initIndex = index
    hand.clearUpIdx = index
    return hand
  }

  private look = (): HandLook => ({ stacks: this.layout.stacks, row: this.layout.row })
}
