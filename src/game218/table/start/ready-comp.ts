import { EVT } from '../../../framework/core/evt'
import { roomCtrl } from '../../../framework/session/room-ctrl'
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
import { StartPanel } from './start-panel'
import {
  consumeWildCard,
  isHandEnding,
  isHandRunning,
  logMatch,
  mayStartWithWilds,
  roomRange,
  sendAutoUseWildCard,
  startWithin,
} from './starting'

/**
 * The start panel in rooms where a player keeps his seat between two hands, so that no search for a table is needed.
 */
export class ReadyComp extends StartPanel {
  static MAIN_NAME = 'ReadyComp'

  private readonly ui = this.parts({
    btn_ready: UiButton,
    btn_start: UiButton,
    btn_changeTable: UiButton,
    clock_pos: UiObject,
  })

  /**
   * How many coins the room allows. The range is stored here, because `roomRange` can't read it any more after the room
   * has put the player out.
   */
  private range = roomRange()
  private isCountingDown = false
  /** When the player got ready for his first hand in this room. */
  private readySince = 0
  private hasPlayed = false

  protected override registEvents(): void {
    super.registEvents()
    this.ui.btn_ready.onClick(this.ready, this)
    this.ui.btn_start.onClick(this.start, this)
    this.ui.btn_changeTable.onClick(this.changeTable, this)
    this.listen(GameRoomEvent.GameInitFrameComplete, this.onSeated)
    this.listen(GameRoomEvent.GameUserReady, this.onReady)
    this.listen(GameClientEvent.GameStart, this.onHandStart)
    this.listen(GameClientEvent.GameEnd, () => sendAutoUseWildCard(true))
    this.listen(GameEvents.GameEndResultClose, () => this.hear('closesResult'))
    this.listen(EVT.RoomInited, this.onRoomInited)
  }

  protected override onUiAttached(): void {
    this.onRoomInited()
    if (currentClient()?.isInitComplete) this.onSeated()
  }

  protected override onWinSizeChanged(): void {
    if (this.isCountingDown) this.show()
  }

  /**
   * The room gives a player a seat when he enters. But a player who has lost his connection and his seat must ask for a
   * new seat when he reconnects.
   */
  private onRoomInited(): void {
    this.hear(roomCtrl.reconnectEntry ? 'comesBack' : 'searches')
  }

  private onSeated(): void {
    this.range = roomRange()
    this.isCountingDown = false
    this.hear('sitsDown')
    if (isHandRunning() || isHandEnding()) return
    consumeWildCard()
    GameInstance.instance.start()
  }

  private onReady(view: View): void {
    if (view !== ViewId.ME) this.show()
    else {
      this.readySince ||= clock.now()
      this.hear('isReady')
    }
  }

  private onHandStart(): void {
    this.hear('isDealt')
    if (this.readySince && !this.hasPlayed) logMatch(0, this.readySince)
    this.hasPlayed = true
  }

  protected override show(): void {
    const { choice } = this
    // 0 means that the room sets no limit.
    const time = choice === 'ready' ? (currentClient()?.readyTime ?? 0) : 0
    this.setPage('btn_state', choice)
    if (time > 0) this.countDown(time)
    else if (choice === 'ready' || this.isCountingDown) {
      mvc.send(GameEvents.ResetClock, { isHide: true })
      this.isCountingDown = false
    }
  }

  private countDown(time: number): void {
    const { x, y } = this.ui.clock_pos.rectIn(this)
    if (this.isCountingDown) mvc.send(GameEvents.ResetClockPos, { x, y, isFourceShow: true })
    else mvc.send(GameEvents.ResetClock, { time, x, y, scale: 0.8, isHide: false })
    this.isCountingDown = true
  }

  private ready(): void {
    GameInstance.instance.ready()
    this.readySince = clock.now()
    logClick('准备')
  }

  private changeTable(): void {
    roomCtrl.changeTable()
    this.hear('asks')
    logClick('换桌')
  }

  private start(): void {
    if (currentClient()?.baHongTaoMode && !mayStartWithWilds()) return
    if (startWithin(this.range)) this.hear('asks')
    logClick('开始')
  }
}
