import { logger } from '../../../framework/core/logger'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { toast } from '../../../framework/ui/tell'
import { type BusEvent, type BusEvents, mvc } from '../../../net/core/mvc'
import { UiComponent } from '../../../platform/ui/component'
import { ToastComp } from '../../../shell/overlays/toast-comp'
import { CardViewManager, type Selection } from '../../client/card-view-manager'
import { currentClient } from '../../client/current-client'
import type { GamePayloads } from '../../client/event-payloads'
import type { GameClient } from '../../client/game-client'
import { GameClientEvent, GameRoomEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { GameShare, GongPaiState, type View, ViewId } from '../../client/global-def'
import type { HandEnd } from '../../client/settlement'
import { CardsMainComp } from '../cards/cards-main-comp'
import { HandCardNodeComp } from '../cards/hand-card-node-comp'
import { HandCardsComp } from '../cards/hand-cards-comp'
import { OutCardNodeComp } from '../cards/out-card-node-comp'
import { OutCardsComp } from '../cards/out-cards-comp'
import { TABLE_PACKS } from '../packs'
import { GameSoundManager } from '../sound/game-sound-manager'
import { isHandEnding } from '../start/starting'
import { GongPaiComp } from './gong-pai-comp'
import { GongPaiTipCardComp } from './gong-pai-tip-card-comp'
import { GongPaiTipComp, GongPaiTipState } from './gong-pai-tip-comp'
import { JinGongComp } from './jin-gong-comp'
import { OpButtons } from './op-buttons'
import { PlayEffects } from './play-effects'
import { SeatMarks } from './seat-marks'
import { HAND_CARDS_OP_HEIGHT, OpPanelState, pageOf } from './turn'
import { type ClockStart, TurnClock } from './turn-clock'

const { GAME_SCENE_FREE, GAME_SCENE_JIN_GONG, GAME_SCENE_FAN_GONG, INVALID_CHAIR_ID: NOBODY } = GameShare

/** Milliseconds for which the seats still show who has doubled the stake, after all players have chosen. */
const DOUBLING_MARKS_MS = 1000
/**
 * Seconds that the effect `showTakeOver` takes. The effect shows that a player leads because his partner has no cards
 * left. The clock appears only after the effect, and starts with this many seconds less.
 */
const TAKE_OVER_SECONDS = 2
const CHOOSER_GAP = 20
/** The usual y of the text that says what to do in the tribute. */
const TIP_Y = 160
/**
 * If the panel for choosing a tribute begins less than this many pixels below `TIP_Y`, the text moves aside, because
 * the panel would cover it.
 */
const TIP_ROOM = 35
/** Pixels from the centre of the effect of `showTakeOver` down to the player's buttons. */
const TAKE_OVER_GAP = 60

const isTributeScene = (client: GameClient | null) =>
  client?.getGameScene() === GAME_SCENE_JIN_GONG || client?.getGameScene() === GAME_SCENE_FAN_GONG

/**
 * The layer of the table on which a hand is played: the cards, the buttons above the hand, and the marks and effects at
 * the seats.
 */
export class HandCardsOpComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'HandCardsOpComp'
  static get COMP_LINKS() {
    return {
      'ui://gCard/CardsMainComp': CardsMainComp,
      'ui://gCard/HandCardsComp': HandCardsComp,
      'ui://gCard/OutCardsComp': OutCardsComp,
      'ui://gCard/HandCardNodeComp': HandCardNodeComp,
      'ui://gCard/OutCardNodeComp': OutCardNodeComp,
      'ui://gMain/JinGongComp': JinGongComp,
      'ui://gMain/GongPaiTipCardComp': GongPaiTipCardComp,
      'ui://gMain/GongPaiComp': GongPaiComp,
      'ui://gMain/GongPaiTipComp': GongPaiTipComp,
    }
  }

  private readonly ui = this.parts({
    comp_cards: CardsMainComp,
    cards_op_sub_comp: UiComponent,
    comp_tuoguan: UiComponent,
    comp_nobig: UiComponent,
    comp_jingong: JinGongComp,
    comp_gongpai: GongPaiComp,
    comp_gongpai_tip: GongPaiTipComp,
    reception_pos0: UiComponent,
  })
  private readonly marks = new SeatMarks(this)
  private readonly effects = new PlayEffects(this)
  private readonly clock = new TurnClock(this, () => this.buttons.pass())
  private buttons!: OpButtons
  /**
   * Whether the room was already asked to end auto-play, because the player has no cards left. Prevents a second
   * request.
   */
  private hasLeftAutoPlay = false

  protected override bindUi(): void {
    this.buttons = new OpButtons(this.ui.cards_op_sub_comp)
    this.ui.comp_nobig.onClick(this.buttons.pass)
    this.ui.comp_tuoguan.onClick((touch) => {
      touch.stopPropagation()
      currentClient()?.sendGameDelegate(0)
    })
    this.on('resized', this.placeButtons, this)
    ToastComp.keptClear = this.ui.cards_op_sub_comp
  }

  protected override onDispose(): void {
    if (ToastComp.keptClear === this.ui.cards_op_sub_comp) ToastComp.keptClear = null
  }

  protected override registEvents(): void {
    const { marks, effects } = this
    this.atTable(GameRoomEvent.GameInitFrameComplete, this.restore)
    this.atTable(GameClientEvent.GameStart, this.startHand)
    this.atTable(GameClientEvent.GameUserDouble, this.showDoubling)
    this.atTable(GameClientEvent.GameStartJinGong, (client) => this.openTribute(client))
    this.atTable(GameClientEvent.GameStartHuanGong, (client) => this.openTribute(client))
    this.atTable(GameClientEvent.GameJinGong, this.followTribute)
    this.atTable(GameClientEvent.GameHuanGong, this.followTribute)
    this.atTable(GameClientEvent.GameCanPlay, this.openPlay)
    this.atTable(GameClientEvent.GameOutCard, this.followPlay)
    this.atTable(GameClientEvent.GameCardPass, this.followPass)
    this.atTable(GameClientEvent.GameFriendCardUpdate, this.updateUI)
    this.atTable(GameClientEvent.GameTuoGuan, (client, view) => view === ViewId.ME && this.showAutoPlay(client))
    this.atTable(GameClientEvent.GameEnd, this.endHand)
    this.atTable(GameClientEvent.GameXiPaiSingle, (client, chair) =>
      marks.set('shuffle', client.getViewFromChair(chair), true),
    )
    this.listen(GameClientEvent.GameJHGongEnd, this.closeTribute)
    this.listen(GameClientEvent.GameBombTimesUpdate, (times) => effects.keepBombTimes(times))
    this.listen(GameClientEvent.GameStartDoubleScene, () => marks.hide('ready'))
    this.listen(GameClientEvent.GameDoubleEnd, () => this.scheduleOnce(DOUBLING_MARKS_MS, () => marks.hide('double')))

    this.listen(GameRoomEvent.GameUserReady, (view) => marks.set('ready', view, !isHandEnding()))
    this.listen(GameRoomEvent.GameUserLeft, (view) => marks.set('ready', view, false))
    for (const event of [GameRoomEvent.GameUserCome, GameRoomEvent.GameUserOffLine, GameRoomEvent.ChangeSeat])
      this.listen(event, () => marks.refreshReady())

    this.listen(GameEvents.HandCardSelected, this.followSelection)
    this.listen(GameEvents.HandCardsHeightChanged, () => isTributeScene(currentClient()) || this.placeButtons())
    this.listen(GameEvents.HandCardSelectionStateChanged, ({ isSelecting, touchedLargeStack }) => {
      this.ui.cards_op_sub_comp.alpha = isSelecting && touchedLargeStack ? 0.5 : 1
    })
    this.listen(GameEvents.TableCleared, () => {
      this.clear()
      this.askNothing()
      marks.refreshReady()
    })
  }

  protected override onUiLoad(): void {
    void this.effects.load()
  }

  /**
   * Shows the running hand if the room has reported the hand before this component was mounted. First waits a moment,
   * because the table's clock may be mounted just after this component.
   */
  protected override onUiAttached(): void {
    this.scheduleOnce(0, () => {
      const client = currentClient()
      if (client?.isInitComplete) this.restore(client)
    })
  }

  /** Like `listen`, but `hear` also gets the game's client. If there is no client, `hear` isn't called. */
  private atTable<E extends BusEvent>(event: E, hear: (client: GameClient, data: BusEvents[E]) => void): void {
    this.listen(event, (data) => {
      const client = currentClient()
      if (client) hear.call(this, client, data)
    })
  }

  private updateUI(client: GameClient): void {
    const me = client.getSelfPlayer()?.chairData
    this.showPage(
      pageOf({
        scene: client.getGameScene(),
        isGameEnd: client.isGameEnd,
        isMyTurn: client.curPos === ViewId.ME,
        isLead: client.maxChairId === NOBODY,
        canBeat: CardViewManager.inst.getHeadTip() !== null,
        canJinGong: !!me?.canJinGong,
        canHuanGong: !!me?.canHuanGong,
        hasGiven: !!me?.gongCard,
      }),
    )
    this.marks.set('pass', client.curPos, false)
    if (client.maxChairId === NOBODY) this.marks.hide('pass')
    this.showAutoPlay(client)
  }

  private showPage(page: OpPanelState): void {
    this.buttons.page = page
    this.setPage('nobig', Number(page === OpPanelState.CanNotOut))
    this.placeButtons()
  }

  private showAutoPlay(client: GameClient): void {
    const me = client.getSelfPlayer()?.chairData
    const isInHand = client.getGameScene() !== GAME_SCENE_FREE && !client.isGameEnd
    const isAuto = isInHand && !!me?.bTuoGuan
    const isOut = isInHand && !!me?.rank && me.cardList.length === 0
    this.setPage('teammate', isOut ? 'mate' : 'me')
    this.setPage('tuoguan', Number(isAuto && !isOut))
    if (isAuto && isOut && !this.hasLeftAutoPlay) client.sendGameDelegate(0)
    this.hasLeftAutoPlay = isAuto && isOut
  }

  /**
   * Places the buttons above the tallest stack of the hand. A player who can't beat the last play has only one button,
   * so only the four stacks in the middle count then.
   */
  private placeButtons(): void {
    const { cards_op_sub_comp: buttons, comp_jingong: chooser, comp_cards } = this.ui
    const { height, center4Height, cardH, collapsedSpacing } = comp_cards.hand.heights
    logger.debug('手牌高度变化：', height)
    const below = this.buttons.page === OpPanelState.CanNotOut ? center4Height : height
    const foot = this.height - Math.max(below, cardH + 2 * collapsedSpacing) - HAND_CARDS_OP_HEIGHT
    buttons.setPosition((this.width - buttons.width) / 2, foot - buttons.height)
    chooser.setPosition((this.width - chooser.width) / 2, Math.max(10, buttons.y - CHOOSER_GAP - chooser.height))
    this.placeTip()
    mvc.send(GameEvents.ButtonsPlaced, { top: chooser.visible ? chooser.y : buttons.y })
    this.ui.reception_pos0.y = buttons.y - TAKE_OVER_GAP
    this.clock.follow()
  }

  /**
   * Places the text that says what to do in the tribute. If the panel for choosing a tribute would cover the text at
   * its usual place, the text goes to the left of the clock.
   */
  private placeTip(): void {
    const { comp_gongpai_tip: tip, comp_jingong: chooser, cards_op_sub_comp: buttons } = this.ui
    const aside = buttons.getChild('tip_pos')!
    if (chooser.visible && chooser.y < TIP_Y + TIP_ROOM) tip.setPosition(buttons.x + aside.x, buttons.y + aside.y)
    else tip.setPosition(this.width / 2, TIP_Y)
  }

  private startClock(client: GameClient, how?: ClockStart): void {
    this.clock.start(client, this.buttons.page, how)
  }

  private followSelection(selection: Selection): void {
    this.buttons.select(selection)
    this.ui.comp_jingong.followSelection(selection.cards)
  }

  private clear(): void {
    this.closeTribute()
    this.ui.comp_gongpai.clear()
    this.effects.stop()
    this.marks.hide('shuffle', 'double', 'ready', 'pass')
  }

  private restore(client: GameClient): void {
    this.clear()
    if (isTributeScene(client)) {
      this.openTribute(client, true)
      return
    }
    const isFree = client.getGameScene() === GAME_SCENE_FREE
    if (!isFree) {
      CardViewManager.inst.resetTip()
      CardViewManager.inst.resetTipIndex()
    }
    this.updateUI(client)
    this.marks.refreshReady()
    if (isFree) return
    this.startClock(client, { isRestore: true })
    this.marks.restorePasses(client)
    this.marks.restoreDoublings(client)
  }

  private startHand(client: GameClient): void {
    this.effects.forgetBombTimes()
    this.effects.makeWayForDeal()
    this.clear()
    this.updateUI(client)
  }

  private showDoubling(client: GameClient, view: View): void {
    const player = client.getPlayerWithPos(view)
    if (!player) return
    this.marks.showDoubling(view, player.chairData.doubleTimesFlag)
    GameSoundManager.instance.playDouble(player.chairData.doubleTimesFlag, player.gender)
  }

  /** Called when players must give a tribute, and again when the receivers must give a card in return. */
  private openTribute(client: GameClient, isRestore = false): void {
    // Hides the players' choices of doubling, because the partner's choice would lie under the text for the tribute.
    this.marks.hide('double')
    this.showTribute(client)
    this.ui.comp_gongpai.restoreAllGongCards()
    if (this.buttons.page === OpPanelState.JinGong) this.ui.comp_jingong.caculateJinGongCards()
    this.placeButtons()
    if (this.buttons.page !== OpPanelState.Other) this.startClock(client, { isRestore })
  }

  private followTribute(client: GameClient, view: View): void {
    if (view !== ViewId.ME) return
    // Hides the clock after the player has given his tribute. If he has given a card in return for a tribute, the clock
    // goes on until the cards are exchanged.
    if (client.getGameScene() === GAME_SCENE_JIN_GONG) this.clock.hide()
    this.showTribute(client)
  }

  private showTribute(client: GameClient): void {
    this.ui.comp_jingong.visible = false
    this.updateUI(client)
    const isAsked = this.buttons.page !== OpPanelState.Other
    const { jingong, huangong, wait_jingong, wait_huangong } = GongPaiTipState
    const [asking, waiting] =
      client.getGameScene() === GAME_SCENE_JIN_GONG ? [jingong, wait_jingong] : [huangong, wait_huangong]
    this.ui.comp_gongpai_tip.state = isAsked ? asking : waiting
  }

  private closeTribute(): void {
    this.ui.comp_jingong.visible = false
    this.ui.comp_gongpai_tip.state = null
    this.clock.hide()
  }

  private openPlay(client: GameClient, { flag }: GamePayloads['GameCanPlay']): void {
    if (flag === GongPaiState.JINGONG_KANG) toast('抗贡成功')
    this.closeTribute()
    this.updateUI(client)
    // Hides the leading player's choice of doubling, because his clock is shown at the same place.
    this.marks.set('double', client.curPos, false)
    this.startClock(client)
  }

  private followPlay(client: GameClient): void {
    this.clock.hide()
    this.updateUI(client)
    this.startClock(client)
    GameSoundManager.instance.playOutCard()
    this.effects.showPlay(client)
  }

  private followPass(client: GameClient, pass: GamePayloads['GameCardPass']): void {
    const { lastChairId: passer, curChairId: next, maxChairId, isJieFeng } = pass
    this.clock.hide()
    this.updateUI(client)
    this.marks.set('pass', passer, maxChairId !== NOBODY)
    GameSoundManager.instance.playPass(client.getPlayerWithPos(passer)?.gender ?? 0)
    if (isJieFeng) this.effects.showTakeOver(next, () => this.startClock(client, { spent: TAKE_OVER_SECONDS }))
    else this.startClock(client)
  }

  /** Clears what belongs to the finished hand. The effect of the last play may still run to its end. */
  private endHand(client: GameClient, end: HandEnd): void {
    this.marks.hide('pass', 'double')
    this.effects.forgetBombTimes()
    // If the private room was dissolved, `end` is the result of a hand that was broken off. Such a hand has no scores
    // to show.
    if (!end.boxDismiss) this.effects.showScores(client, end)
    this.closeTribute()
    this.ui.comp_gongpai.clear()
    this.askNothing()
  }

  /** Hides the buttons, and the notices over the hand, such as the one for auto-play. */
  private askNothing(): void {
    this.showPage(OpPanelState.Other)
    this.setPage('teammate', 'me')
    this.setPage('tuoguan', 0)
  }
}
