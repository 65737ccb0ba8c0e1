import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import { mySelf } from '../../framework/managers/my-self'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { FuiComp } from '../../framework/ui/fui-comp'
import { toast } from '../../framework/ui/tell'
import type { IpReportEntry } from '../../net/room/info-handlers'
import { clock } from '../../platform/base/clock'
import { UiButton } from '../../platform/ui/button'
import type { Tween } from '../../platform/ui/tween'
import { currentClient } from '../client/current-client'
import type { GamePayloads } from '../client/event-payloads'
import type { GameClient } from '../client/game-client'
import { GameClientEvent, GameRoomEvent } from '../client/game-client-interface'
import { GameCustomDataManager } from '../client/game-custom-data-manager'
import { GameEvents } from '../client/game-events'
import { GameEndState, GameInstance } from '../client/game-instance'
import { GameShare, ViewId } from '../client/global-def'
import type { HandEnd } from '../client/settlement'
import { TraceGame } from '../client/trace-game'
import { BoxRecordComp } from '../extras/box/box-record-comp'
import { BoxTableComp } from '../extras/box/box-table-comp'
import { FriendEndResultComp } from '../extras/box/friend-end-result-comp'
import { PropFlights } from '../extras/props/prop-flights'
import { FlyingCoinAni } from '../extras/result/flying-coin-ani'
import { GameEndResultComp } from '../extras/result/game-end-result-comp'
import { GameMainComp } from './game-main-comp'
import { IPCheckComp } from './menu/ip-check-comp'
import { MenuComp } from './menu/menu-comp'
import { SysInfoComp } from './menu/sys-info-comp'
import { TABLE_PACKS } from './packs'
import { CardsHelpComp } from './panels/cards-help-comp'
import { DoubleComp } from './panels/double-comp'
import { EightWildsComp } from './panels/eight-wilds-comp'
import { ScoreInfoComp } from './panels/score-info-comp'
import { TableInfoComp } from './panels/table-info-comp'
import { TipMainCardComp } from './panels/tip-main-card-comp'
import { ClockComp } from './play/clock-comp'
import { HandCardsOpComp } from './play/hand-cards-op-comp'
import type { PlayerComp } from './seats/player-comp'
import { shake, shakeOf } from './shake'
import { GameSoundManager } from './sound/game-sound-manager'
import { MatchTableComp } from './start/match-table-comp'
import { ReadyComp } from './start/ready-comp'
import { closeResult, isHandEnding } from './start/starting'
import { TaxTipComp } from './start/tax-tip-comp'
import { TeamInviteComp } from './start/team-invite-comp'
import { type TableMode, tableMode } from './table-mode'
import { brightCardTip, roundText } from './table-texts'

/**
 * Milliseconds from the end of a hand until its result opens. During this time the player sees the last cards, and the
 * coins that fly to the winners.
 */
const RESULT_DELAY = 1400

/** The root of the table. Mounts everything that lies on it, and shows the beginning and the result of each hand. */
export class GameRootComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'Main'
  static get COMP_LINKS() {
    return { 'ui://gMain/TableInfoComp': TableInfoComp }
  }

  private readonly ui = this.parts({ ip_check_btn: UiButton })
  private mode: TableMode = tableMode()
  private main: GameMainComp | null = null
  private startPanel: FuiComp | null = null
  private ipReport: IpReportEntry[] | null = null
  private readonly props = new PropFlights()
  private shaking: Tween | null = null
  /** When the player began to wait for the next hand. */
  private waitingSince = clock.now()

  /** The four seats, in the order of `ViewId`. Empty until the main layer is mounted. */
  get compPlayers(): PlayerComp[] {
    return this.main?.compPlayers ?? []
  }

  protected override registEvents(): void {
    this.ui.ip_check_btn.onClick(this.showIpReport, this)
    this.listen(GameClientEvent.GameStart, this.onHandStart)
    this.listen(GameClientEvent.GameOutCard, this.onPlay)
    this.listen(GameClientEvent.GameEnd, this.onHandEnd)
    this.listen(GameRoomEvent.GameInitFrameComplete, this.showRoom)
    this.listen(GameEvents.TableCleared, this.showRoom)
    this.listen(GameRoomEvent.ChangeSeat, this.onSeatsChanged)
    this.listen(GameRoomEvent.UseInteractiveItem, this.onThrow)
    this.listen(GameEvents.LastRoundGameEndToBoxEnd, (end) => this.showResult(end, true))
    this.listen(EVT.InfoIPReport, this.onIpReport)
    this.listen(EVT.RoomInited, this.followRoom)
    this.listen(EVT.TeamPlayContinue, this.onTeamInvite)
  }

  protected override onUiLoad(): void {
    // Gives the table a layer of its own. Without this layer, the browser would have to draw the whole table again when
    // the table first shakes.
    this.willMove()
    GameSoundManager.instance.preloadSounds()
    GameSoundManager.instance.playMusic()
    this.showRoom()
    this.scheduleOnce(0, () => this.layTable().catch((error) => this.giveUp(error)))
  }

  protected override onDispose(): void {
    FlyingCoinAni.dispose()
    this.props.dispose()
    GameSoundManager.instance.stopMusic()
  }

  private async layTable(): Promise<void> {
    const main = await GameMainComp.mountTo(this, true)
    this.main = main
    main.roundInfoComp.onClick(() => BoxRecordComp.mountOrTell(false, { isModal: true, onlyOne: true }))
    this.showRoom()
    const { slots } = main
    await Promise.all([
      ScoreInfoComp.mountTo(slots.score_info_slot, true),
      SysInfoComp.mountTo(slots.sys_info_slot, true),
      this.mode !== 'box' &&
        CardsHelpComp.mountTo(slots.cards_help_slot, true).then((help) => help.standAt(main.bottomBar.counterPlace)),
      TaxTipComp.mountTo(slots.tax_tip_slot, true),
    ])
    const above = this.getChildIndex(main)
    await HandCardsOpComp.mountTo(this, true, { index: above + 1 })
    await ClockComp.mountTo(this, true, { index: above + 2 })
    await MenuComp.mountTo(this, true, { index: above + 3 })
    // `DoubleComp` and the start panel are mounted last, because both start the clock at once, and the clock must exist
    // before. `DoubleComp` lies above the hand, because high stacks of cards can reach its place.
    await DoubleComp.mountTo(this, true, { index: above + 2 })
    await this.mountStartPanel(main)
  }

  private async mountStartPanel({ slots }: GameMainComp): Promise<void> {
    this.startPanel = await (this.mode === 'match'
      ? MatchTableComp.mountTo(slots.match_table_slot, true)
      : this.mode === 'box'
        ? BoxTableComp.mountTo(slots.box_table_slot, true)
        : ReadyComp.mountTo(slots.ready_slot, true))
  }

  /** Replaces the start panel if the player has moved to a room with another `TableMode`. */
  private followRoom(isInited: boolean): void {
    if (!isInited || !this.main || this.mode === tableMode()) return
    this.mode = tableMode()
    this.showRoom()
    this.startPanel?.dispose()
    this.mountStartPanel(this.main).catch((error) => this.giveUp(error))
  }

  /** Takes the player out of the room if the table can't be loaded, because the button to leave may be missing. */
  private giveUp(error: unknown): void {
    if (!this.isAlive) return
    logger.error('[GameRootComp] 牌桌加载失败: ', error)
    toast('游戏加载失败，请重试')
    roomCtrl.exit()
  }

  /** Logs the failure if a screen can't be opened. Used only for screens that the game can do without. */
  private logFailure(mounting: Promise<unknown>): void {
    mounting.catch((error) => this.isAlive && logger.error('[GameRootComp] 界面加载失败: ', error))
  }

  private showRoom(): void {
    const client = currentClient()
    this.setPage('mode', this.mode)
    this.main?.setMode(this.mode)
    if (client && this.main) this.main.roundInfoComp.title = roundText(client)
    this.ui.ip_check_btn.visible = this.ipReport !== null || (roomCtrl.box && !!client?.getTable()?.isEnableIPReport())
  }

  private onHandStart(): void {
    GameInstance.instance.gameEndState = GameEndState.None
    const client = currentClient()
    if (!client) return
    this.logFailure(client.baHongTaoMode ? EightWildsComp.mountTo(this, true) : TipMainCardComp.mountTo(this, true))
    this.showRoom()
    this.logStart(client)
    const tip = brightCardTip(client)
    if (tip) toast(tip)
  }

  private logStart(client: GameClient): void {
    const me = client.getPlayerWithPos(ViewId.ME)?.chairData
    if (!me) return
    const isFirst = me.winRound + me.lostRound + me.drawRound === 0
    const seconds = Math.round((clock.now() - this.waitingSince) / 100) / 10
    const { GAME_ID } = GameShare
    const { happybean } = mySelf
    TraceGame.logStartRound(
      GAME_ID,
      isFirst,
      roomCtrl.roomId,
      client.getRoomName(),
      client.strRoundKey,
      happybean,
      seconds,
    )
  }

  private onPlay({ cardType, curChairId }: GamePayloads['GameOutCard']): void {
    const played = currentClient()?.getSelfPlayer(curChairId)?.chairData.curOutCardList ?? []
    const plan = shakeOf(cardType, played.length)
    if (plan) this.scheduleOnce(plan.delay, () => this.playeShakeEffect(plan.duration))
  }

  playeShakeEffect(duration = 500): void {
    if (!GameCustomDataManager.instance.getShakeEffectSwitch()) return
    this.shaking?.kill()
    this.shaking = shake(this, duration)
  }

  /**
   * Shows an item that is thrown at a player. The player's own throws are shown at once (`isLocal`), so the room's
   * report of these throws is ignored.
   */
  private onThrow({ useViewId, targetViewId, propId, count, isLocal }: GamePayloads['UseInteractiveItem']): void {
    if (useViewId === ViewId.ME && !isLocal) return
    const [thrower, target] = [this.compPlayers[useViewId], this.compPlayers[targetViewId]]
    if (thrower && target) this.props.play(thrower.headFrame, target.headFrame, propId, count)
    else logger.warn('[GameRootComp] compPlayers not ready for interactive item', useViewId, targetViewId)
  }

  private onHandEnd(end: HandEnd): void {
    this.waitingSince = clock.now()
    if (isHandEnding()) return
    GameInstance.instance.gameEndState = GameEndState.Ending
    this.scheduleOnce(RESULT_DELAY, () => isHandEnding() && this.showResult(end))
    if (!roomCtrl.box) this.flyCoins(end.playerScore)
  }

  /** Opens the result of a hand, or the final standings if the private room is closed. */
  private async showResult(end: HandEnd, isFinal = GameInstance.instance.boxDismissed): Promise<void> {
    const options = { isModal: true, gameEndData: end }
    try {
      await (isFinal
        ? FriendEndResultComp.mountTo(this, true, options)
        : GameEndResultComp.mountTo(this, true, options))
    } catch (error) {
      if (!this.isAlive) return
      logger.error('[GameRootComp] 结算界面加载失败: ', error)
      toast('结算界面加载失败')
      closeResult()
      // Without these windows, a player in his team's room or in a closed one has no button to go on. So he leaves it.
      if (GameInstance.instance.boxDismissed || roomCtrl.isTeamRoom) roomCtrl.exit()
    }
  }

  /** Lets coins fly from every loser to every winner. `scores` lists the four scores in the order of `ViewId`. */
  private flyCoins(scores: readonly number[]): void {
    const seats = this.compPlayers.map(({ headFrame }, view) => ({ headFrame, score: scores[view] ?? 0 }))
    for (const loser of seats.filter(({ score }) => score < 0))
      for (const winner of seats.filter(({ score }) => score > 0))
        FlyingCoinAni.play(winner.score, loser.headFrame, winner.headFrame)
  }

  /**
   * Handles a message that the player's mate wants to play on. If the player is already waiting for the next hand, his
   * app agrees at once. If not, he is asked, but only while the result is open or about to open.
   */
  private onTeamInvite(mateId: number): void {
    if (this.startPanel instanceof MatchTableComp && this.startPanel.isMatching) roomCtrl.answerContinue(mateId, true)
    else if (isHandEnding()) TeamInviteComp.mountOrTell(false, { targetId: mateId, isModal: true, onlyOne: true })
  }

  /**
   * Stores the room's report on the players' IP addresses. If several players share an address, the button that opens
   * the report is marked.
   */
  private onIpReport(report: IpReportEntry[]): void {
    this.ipReport = report
    this.showRoom()
    this.ui.ip_check_btn.setPage('is_same', report.some(({ userCount }) => userCount > 1) ? 1 : 0)
  }

  private onSeatsChanged({ answerChairId, reqChairId }: GamePayloads['ChangeSeat']): void {
    const swapped = (chair: number) =>
      chair === answerChairId ? reqChairId : chair === reqChairId ? answerChairId : chair
    for (const entry of this.ipReport ?? []) entry.chairIds = entry.chairIds.map(swapped)
  }

  private showIpReport(): void {
    const { ipReport: report } = this
    const client = currentClient()
    if (report && client) IPCheckComp.mountOrTell(false, { report, client, isModal: true, onlyOne: true })
  }
}
