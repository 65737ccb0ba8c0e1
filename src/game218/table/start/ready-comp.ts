import { EVT } from '../../../framework/core/evt'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { mvc } from '../../../net/core/mvc'
import { clock } from '../../../platform/base/clock'
import { UiButton } from '../../../platform/ui/button'
import { UiObject } from '../../../platform/ui/object'
import { currentClient } from '../../client/current-client'
import { GameClientEvent, GameRoomEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { GameInstance } from '../../client/game-instance'
import { type View, ViewId } from '../../client/global-def'
import { logClick } from '../log-click'
import { TABLE_PACKS } from '../packs'
import {
  ANSWER_TIME,
  consumeWildCard,
  isBackWithoutSeat,
  isHandEnding,
  isHandRunning,
  logMatch,
  mayStartWithWilds,
  roomRange,
  sendAutoUseWildCard,
  startWithin,
} from './starting'

/** Between two hands, in a room where the player sits down at a table and stays. */
export class ReadyComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'ReadyComp'

  private readonly ui = this.parts({
    btn_ready: UiButton,
    btn_start: UiButton,
    btn_changeTable: UiButton,
    clock_pos: UiObject,
  })

  /** Kept, since a room that is lost tells it no more. */
  private range = roomRange()
  private isCountingDown = false
  /** When the player got ready for his first hand here. */
  private readySince = 0
  private hasPlayed = false
  /** What he has asked for, and the room hasn't answered. */
  private awaited: 'table' | 'hand' | null = null

  protected override registEvents(): void {
    this.ui.btn_ready.onClick(this.ready, this)
    this.ui.btn_start.onClick(this.start, this)
    this.ui.btn_changeTable.onClick(this.changeTable, this)
    this.listen(GameRoomEvent.GameInitFrameComplete, this.onSeated)
    this.listen(GameRoomEvent.GameUserReady, this.onReady)
    this.listen(
      GameRoomEvent.GameUserLeft,
      (view) => view === ViewId.ME && this.awaited !== 'table' && this.offerStart(),
    )
    this.listen(GameClientEvent.GameStart, this.onHandStart)
    this.listen(GameClientEvent.GameEnd, () => sendAutoUseWildCard(true))
    this.listen(GameEvents.GameEndResultClose, ({ isUpLevel, hasAsked }) => {
      if (isUpLevel) this.hide()
      else if (hasAsked) this.awaitAnswer('table')
      else this.updateButtons()
    })
    this.listen(GameEvents.RoomGoneStayStart, this.offerStart)
    this.listen(EVT.RoomInited, this.onRoomInited)
  }

  protected override onUiAttached(): void {
    this.hide()
    if (currentClient()?.isInitComplete) this.onSeated()
    else if (isBackWithoutSeat()) this.offerStart()
  }

  protected override onWinSizeChanged(): void {
    if (this.isCountingDown) this.updateButtons()
  }

  private onRoomInited(): void {
    GameInstance.instance.consumeRoomGoneRestart()
    if (isBackWithoutSeat()) this.offerStart()
    else this.hide()
  }

  private onSeated(): void {
    this.range = roomRange()
    this.isCountingDown = false
    const { awaited } = this
    this.updateButtons()
    if (isHandRunning() || isHandEnding()) return
    consumeWildCard()
    GameInstance.instance.start()
    if (awaited) this.awaitAnswer('hand')
  }

  private onReady(view: View): void {
    if (view === ViewId.ME) this.readySince ||= clock.now()
    if (view === ViewId.ME || !this.awaited) this.updateButtons()
  }

  private onHandStart(): void {
    this.hide()
    if (this.readySince && !this.hasPlayed) logMatch(0, this.readySince)
    this.hasPlayed = true
  }

  // The buttons

  private updateButtons(): void {
    this.awaited = null
    const client = currentClient()
    if (!client?.getTable()) this.offerStart()
    else if (isHandEnding() || isHandRunning()) this.hide()
    else if (client.getSelfPlayer()?.chairData.bReady) this.show('change')
    else {
      this.setPage('btn_state', 'ready')
      this.countDown(client.readyTime)
    }
  }

  private countDown(time: number): void {
    const { x, y } = this.ui.clock_pos.rectIn(this)
    if (this.isCountingDown) mvc.send(GameEvents.ResetClockPos, { x, y, isFourceShow: true })
    else mvc.send(GameEvents.ResetClock, { time, x, y, scale: 0.8, isHide: false })
    this.isCountingDown = true
  }

  private offerStart(): void {
    this.show(isHandEnding() ? 'hidden' : 'start')
  }

  private hide(): void {
    this.show('hidden')
  }

  /** Until a seat or a refusal comes. */
  private awaitAnswer(awaited: 'table' | 'hand'): void {
    this.hide()
    this.awaited = awaited
    this.scheduleOnce(ANSWER_TIME, this.updateButtons)
  }

  private show(page: 'start' | 'change' | 'hidden'): void {
    this.cancelAllSchedules()
    this.awaited = null
    this.setPage('btn_state', page)
    if (this.isCountingDown) mvc.send(GameEvents.ResetClock, { isHide: true })
    this.isCountingDown = false
  }

  private ready(): void {
    GameInstance.instance.ready()
    this.readySince = clock.now()
    logClick('准备')
  }

  private changeTable(): void {
    roomCtrl.changeTable()
    this.awaitAnswer('table')
    logClick('换桌')
  }

  private start(): void {
    if (currentClient()?.baHongTaoMode && !mayStartWithWilds()) return
    if (startWithin(this.range)) this.hide()
    logClick('开始')
  }
}
