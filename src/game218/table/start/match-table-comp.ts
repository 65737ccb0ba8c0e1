import { EVT } from '../../../framework/core/evt'
import { mySelf } from '../../../framework/managers/my-self'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { clock } from '../../../platform/base/clock'
import { UiButton } from '../../../platform/ui/button'
import { UiComponent } from '../../../platform/ui/component'
import { CardViewManager } from '../../client/card-view-manager'
import { currentClient } from '../../client/current-client'
import { GameClientEvent, GameRoomEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { GameInstance } from '../../client/game-instance'
import { ViewId } from '../../client/global-def'
import { logClick } from '../log-click'
import { TABLE_PACKS } from '../packs'
import {
  ANSWER_TIME,
  ANY_WEALTH,
  consumeWildCard,
  isBackWithoutSeat,
  isHandEnding,
  isHandRunning,
  isInRoom,
  logMatch,
  mayStartWithWilds,
  roomRange,
  sendAutoUseWildCard,
  startWithin,
} from './starting'
import { type MatchDisplay, TeamWait } from './team-wait'

export enum MatchTableErr {
  MATCH_TABLE_ERR_SUCCESS = 0,
  MATCH_TABLE_ERR_NOT_FIT_ROOMSCORE = 1,
  MATCH_TABLE_ERR_NO_TABLE = 2,
  MATCH_TABLE_ERR_NOT_FIT_ROOMROUND = 3,
  MATCH_TABLE_ERR_NO_PLAY_WEALTH_RIGHT = 4,
  MATCH_TABLE_ERR_NO_PLAY_RIGHT = 5,
  MATCH_TABLE_ERR_REACH_DAILY_WEALTH_LIMIT = 6,
  MATCH_TABLE_ERR_FAILED = -1,
}

/** Milliseconds of searching before the player may give it up. */
const CANCEL_DELAY = 8000

/** Between two hands, where the room finds a table for the player or his team. */
export class MatchTableComp extends FuiComp implements MatchDisplay {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'MatchTableComp'

  private readonly ui = this.parts({ btn_start: UiButton, btn_match_cancel: UiButton, match_text_comp: UiComponent })
  private readonly team = new TeamWait(this)
  /** Kept, since a room that is lost tells them no more. */
  private range = roomRange()
  private hasEightWilds = false
  /** The player has come back after a lost line: nothing starts unless he asks for it. */
  private isHeld = false
  private isChangingRoom = false
  /** He has asked for the next hand, and the room hasn't answered. */
  private hasAsked = false
  private askedAt = clock.now()

  get isMatching(): boolean {
    return this.getController('c1')?.selectedPage === 'matching'
  }

  protected override registEvents(): void {
    this.ui.btn_start.onClick(this.start, this)
    this.ui.btn_match_cancel.onClick(this.cancel, this)
    this.listen(EVT.MatchTableStart, this.onMatchStart)
    this.listen(EVT.MatchTableInLine, this.onMatchRefused)
    this.listen(EVT.MatchTableCancel, () => this.isMatching && this.offerStart())
    this.listen(EVT.RoomChanging, () => {
      this.isChangingRoom = true
      this.isHeld = false
    })
    this.listen(EVT.RoomInited, this.onRoomInited)
    this.listen(GameRoomEvent.GameInitFrameComplete, this.onSeated)
    this.listen(GameRoomEvent.GameUserReady, (view) => view === ViewId.ME && !this.isMatching && this.hide())
    this.listen(GameRoomEvent.GameUserLeft, this.onUserLeft)
    this.listen(GameClientEvent.GameStart, this.onHandStart)
    this.listen(GameClientEvent.GameEnd, () => sendAutoUseWildCard(false))
    this.listen(GameEvents.GameEndResultClose, this.onResultClose)
    this.listen(GameEvents.RoomGoneStayStart, this.offerStart)
  }

  /** The room has been asked for a table on the way in, and may have found one or refused already. */
  protected override onUiAttached(): void {
    this.hide()
    this.isHeld = roomCtrl.reconnectEntry && !mySelf.inTeam && !roomCtrl.box
    if (!this.isHeld) consumeWildCard()
    if (currentClient()?.isInitComplete) this.onSeated()
    else if (!this.isHeld) this.awaitTable()
    else if (isBackWithoutSeat()) this.offerStart()
    if (roomCtrl.matchRefusal) this.onMatchRefused(roomCtrl.matchRefusal)
  }

  protected override onDispose(): void {
    this.team.dispose()
  }

  // What is shown

  showMatching(): void {
    this.show('matching')
    let seconds = 0
    this.say('0')
    this.schedule(1000, () => this.say(String(++seconds)))
    this.scheduleOnce(CANCEL_DELAY, () => {
      this.ui.btn_match_cancel.visible = !mySelf.inTeam || mySelf.isCaptain
    })
  }

  say(words: string): void {
    this.ui.match_text_comp.setText('txt_match_time', words)
  }

  hide(): void {
    this.show('hidden')
  }

  private offerStart(): void {
    this.show(isHandRunning() || isHandEnding() || currentClient()?.inReady() ? 'hidden' : 'start')
  }

  /** Until a seat, a search or a refusal comes. */
  private awaitAnswer(): void {
    this.hide()
    this.hasAsked = true
    this.scheduleOnce(ANSWER_TIME, this.offerStart)
  }

  private show(page: 'matching' | 'start' | 'hidden'): void {
    this.hasAsked = false
    this.cancelAllSchedules()
    this.setPage('c1', page)
    this.ui.btn_match_cancel.visible = false
  }

  // What the player asks for

  private start(): void {
    this.isHeld = false
    this.askedAt = clock.now()
    if (isInRoom() && (currentClient()?.baHongTaoMode ?? this.hasEightWilds) && !mayStartWithWilds()) return
    // Who has kept his chair gets ready without a search, whose start would ask for the card.
    if (currentClient()?.inSit()) consumeWildCard()
    startWithin(this.range.max > 0 ? this.range : ANY_WEALTH)
    logClick('配桌')
  }

  private cancel(): void {
    logClick(mySelf.inTeam ? '组队取消' : '取消配桌')
    if (mySelf.inTeam) GameInstance.instance.exit()
    else GameInstance.instance.cancelMatch()
  }

  // What the room says

  private awaitTable(): void {
    this.askedAt = clock.now()
    if (mySelf.inTeam) this.team.begin()
    else this.showMatching()
  }

  private onMatchStart(): void {
    if (this.isHeld && !mySelf.inTeam) {
      this.isHeld = false
      GameInstance.instance.cancelMatch()
      this.offerStart()
      return
    }
    this.showMatching()
    consumeWildCard()
  }

  private onMatchRefused(byte: number): void {
    const code = byte === 255 ? MatchTableErr.MATCH_TABLE_ERR_FAILED : byte
    logMatch(code, this.askedAt)
    if (this.isHeld) this.offerStart()
    else if (code !== MatchTableErr.MATCH_TABLE_ERR_FAILED) {
      CardViewManager.inst.reset()
      GameInstance.instance.exit()
    } else if (this.hasAsked) this.offerStart()
  }

  private onRoomInited(isInited: boolean): void {
    const isOwnRestart = GameInstance.instance.consumeRoomGoneRestart()
    const { isChangingRoom } = this
    this.isChangingRoom = false
    // His team's hand has ended without him, and the room has been asked for the next table as on the way in.
    if (isInited && mySelf.inTeam && isBackWithoutSeat() && !isHandEnding()) this.awaitTable()
    if (!isInited || this.team.isWaiting || mySelf.inTeam || roomCtrl.box) return
    this.range = roomRange()
    this.isHeld = !isChangingRoom && !isOwnRestart
    if (this.isHeld && this.isMatching) GameInstance.instance.cancelMatch()
    if (!this.isHeld) this.awaitTable()
    else if (isBackWithoutSeat()) this.offerStart()
    else this.hide()
  }

  private onSeated(): void {
    const client = currentClient()
    if (!client) return
    this.hide()
    this.hasEightWilds = client.baHongTaoMode
    this.range = roomRange()
    // Who has come back into a hand goes on as everybody else when it ends, and his team too waits for nothing.
    if (isHandRunning()) {
      this.isHeld = false
      this.team.end()
    } else if (client.getSelfPlayer()?.chairData.bReady || isHandEnding()) return
    else if (this.isHeld) this.offerStart()
    else GameInstance.instance.ready()
  }

  private onHandStart(): void {
    this.isHeld = false
    this.hide()
    logMatch(MatchTableErr.MATCH_TABLE_ERR_SUCCESS, this.askedAt)
  }

  private onUserLeft(): void {
    if (isHandEnding() || this.hasAsked) return
    if (!this.isMatching) this.offerStart()
    else if (mySelf.inTeam) this.team.leave()
  }

  private onResultClose({ isUpLevel, hasAsked }: { isUpLevel?: boolean; hasAsked?: boolean }): void {
    this.isHeld = false
    this.askedAt = clock.now()
    if (isUpLevel || this.isMatching) return
    if (mySelf.inTeam) this.team.resume()
    else if (hasAsked) this.awaitAnswer()
    else this.offerStart()
  }
}
