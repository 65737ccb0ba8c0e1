import { logger } from '../../../framework/core/logger'
import { getService } from '../../../framework/core/service-center'
import { mySelf } from '../../../framework/managers/my-self'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { CardViewManager } from '../../client/card-view-manager'
import { currentClient } from '../../client/current-client'
import { GameClientEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { SlotsId, VIEWS, ViewId } from '../../client/global-def'
import type { CardFrame } from './card-node-comp'
import { HandCardsComp } from './hand-cards-comp'
import { OutCardsComp } from './out-cards-comp'
import { PLAYED_FACE } from './played-layout'

/** The share of the table's height that a stack may take. */
const STACK_SHARE = 0.8
/** Milliseconds after which the effect of a play is over. */
const EFFECT_MS = 1200

/** Shows the player's hand and the last play of each seat, and binds them to the `CardViewManager`. */
export class CardsMainComp extends FuiComp {
  private readonly ui = this.parts({
    comp_hand_cards: HandCardsComp,
    comp_cards_0: OutCardsComp,
    comp_cards_1: OutCardsComp,
    comp_cards_2: OutCardsComp,
    comp_cards_3: OutCardsComp,
  })
  /**
   * For each seat, the address of the picture that was last requested for the face of its cards; null for the usual
   * face. If the picture of an older request comes later, it is ignored.
   */
  private readonly frames = new Map<ViewId, string | null>()
  private nextRise = ''

  get hand(): HandCardsComp {
    return this.ui.comp_hand_cards
  }

  protected override registEvents(): void {
    // `laidOut` is used instead of `HandCardsHeightChanged`, because stacks can change places without changing the
    // height of the hand.
    this.hand.on('laidOut', this.riseOffHand, this)
    this.on('resized', this.riseOffHand, this)
    this.listen(GameClientEvent.GameFrameSceneComplete, this.loadFrames)
    this.listen(GameClientEvent.GameUserDataUpdate, this.loadFrames)
    this.listen(GameClientEvent.GameOutCard, this.followPlay)
    this.listen(GameEvents.GameBgCLicked, () => CardViewManager.inst.clearSelection())
    this.listen(GameEvents.HandCardSelected, ({ cards }) => cards.length > 0 && this.lowerPlay())
    this.listen(GameEvents.HandCardSelectionStateChanged, ({ isSelecting }) => isSelecting || this.lowerPlay())
  }

  protected override onUiLoad(): void {
    const cards = CardViewManager.inst
    cards.setLayoutMode('col')
    cards.bindHandView(this.hand)
    cards.setLayoutConfig({ horizontalSpacing: 60, stackMaxHeight: STACK_SHARE * this.height })
    for (const view of VIEWS) cards.bindOutView(view, this.playOf(view))
    this.loadFrames()
  }

  private playOf(view: ViewId): OutCardsComp {
    return this.ui[`comp_cards_${view}`]
  }

  /**
   * Shows the player's new play in front of the tall stacks of his hand. The play stays in front until he touches his
   * cards again, or another player plays.
   */
  private followPlay(): void {
    if (currentClient()?.lastPos !== ViewId.ME) {
      this.lowerPlay()
      return
    }
    const { hand } = this
    const play = this.playOf(ViewId.ME)
    play.sortingOrder = 1
    if (hand.vacated) play.flyFrom(hand.localToGlobal(hand.vacated.x, hand.vacated.y))
  }

  /**
   * Moves the player's own play up if it overlaps a tall stack of his hand. This waits until the effect of the play is
   * over, because the effect is shown above the play.
   */
  private riseOffHand(): void {
    this.cancelSchedule(this.nextRise)
    this.nextRise = this.scheduleOnce(EFFECT_MS, () => {
      const play = this.playOf(ViewId.ME)
      const partners = this.playOf(ViewId.TOP).rectIn(play, PLAYED_FACE)
      const hand = this.hand.faces.map((face) => this.hand.rectIn(play, face))
      play.riseBetween(partners, hand)
    })
  }

  private lowerPlay(): void {
    const play = this.playOf(ViewId.ME)
    if (!play.isAnimating()) play.sortingOrder = -1
  }

  private loadFrames(): void {
    void this.loadFrame(ViewId.ME, mySelf.getItemIdBySlot(SlotsId.CARDFRAME_SLOT))
    for (const view of VIEWS) {
      const tools = view === ViewId.ME ? null : currentClient()?.getPlayerWithPos(view)?.chairData.toolInfo
      if (tools) void this.loadFrame(view, tools.findLast(({ slotId }) => slotId === SlotsId.CARDFRAME_SLOT)?.toolId)
    }
  }

  private async loadFrame(view: ViewId, itemId: number | null | undefined): Promise<void> {
    const address = itemId ? AppEmbedModule.instance.getDressUpItemUrl(itemId) : null
    this.frames.set(view, address)
    try {
      const resources = getService('ResService')
      const frame: CardFrame = address && resources ? await resources.load(address, 'picture', 'dressUp') : null
      if (!this.isAlive || this.frames.get(view) !== address) return
      this.playOf(view).setCardFrameSpriteFrame(frame)
      if (view === ViewId.ME) this.hand.setCardFrameSpriteFrame(frame)
    } catch (error) {
      logger.warn('[CardsMainComp] 牌框加载失败', address, error)
    }
  }
}
