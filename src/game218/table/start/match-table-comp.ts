import { EVT } from '../../../framework/core/evt'
import { mySelf } from '../../../framework/managers/my-self'
import { roomCtrl } from '../../../framework/session/room-ctrl'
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
import { StartPanel } from './start-panel'
import {
  ANY_COINS,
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
import { AWAITS_MATE, TeamWait } from './team-wait'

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

/** Milliseconds of searching after which the cancel button appears. */
const CANCEL_DELAY = 8000

/** The start panel in rooms that find a table for the player or for his team. */
export class MatchTableComp extends StartPanel {
  static MAIN_NAME = 'MatchTableComp'

  private readonly ui = this.parts({ btn_start: UiButton, btn_match_cancel: UiButton, match_text_comp: UiComponent })
  private readonly team = new TeamWait(this)
  /**
   * `range` (how many coins the room allows) and `hasEightWilds` are stored here, because the app can't read them from
   * the room any more after the room has put the player out.
   */
  private range = roomRange()
  private hasEightWilds = false
  private askedAt = clock.now()

  protected override registEvents(): void {
    super.registEvents()
    this.ui.btn_start.onClick(this.start, this)
    this.ui.btn_match_cancel.onClick(this.cancel, this)
    this.listen(EVT.MatchTableStart, this.onMatchStart)
    this.listen(EVT.MatchTableInLine, this.onMatchRefused)
    this.listen(EVT.MatchTableCancel, () => this.hear('givesUp'))
    this.listen(EVT.RoomInited, this.onRoomInited)
    this.listen(GameRoomEvent.GameInitFrameComplete, this.onSeated)
    this.listen(GameRoomEvent.GameUserReady, (view) => view === ViewId.ME && this.hear('isReady'))
    this.listen(GameClientEvent.GameStart, this.onHandStart)
    this.listen(GameClientEvent.GameEnd, () => sendAutoUseWildCard(false))
    this.listen(GameEvents.GameEndResultClose, this.onResultClose)
  }

  /**
   * Shows the state of the request for a table, which was sent when the player entered the room. The room may have
   * seated or refused him before this panel opened.
   */
  protected override onUiAttached(): void {
    this.setPage('c1', 'hidden')
    if (this.isHeldBack) this.hear('comesBack')
    else consumeWildCard()
    if (currentClient()?.isInitComplete) this.onSeated()
    else if (!this.isHeldBack) this.awaitTable()
    if (roomCtrl.matchRefusal) this.onMatchRefused(roomCtrl.matchRefusal)
  }

  protected override onDispose(): void {
    this.team.dispose()
  }

  say(words: string): void {
    this.ui.match_text_comp.setText('txt_match_time', words)
  }

  get isMatching(): boolean {
    return this.standing === 'searching' || this.standing === 'waiting'
  }

  protected override show(): void {
    // A player with a seat ('playing') needs no start button, because `onSeated` gets him ready.
    const mayStart = this.standing !== 'playing' && ['start', 'ready'].includes(this.choice)
    const isSeen = this.isMatching && !isHandRunning() && !isHandEnding()
    const page = isSeen ? 'matching' : mayStart ? 'start' : 'hidden'
    if (page === this.getController('c1')?.selectedPage) return
    this.cancelAllSchedules()
    this.setPage('c1', page)
    this.ui.btn_match_cancel.visible = false
    if (page === 'matching') this.countSeconds()
  }

  private countSeconds(): void {
    let seconds = 0
    this.say(this.standing === 'waiting' ? AWAITS_MATE : '0')
    this.schedule(1000, () => {
      seconds++
      if (this.standing !== 'waiting') this.say(String(seconds))
    })
    this.scheduleOnce(CANCEL_DELAY, () => {
      this.ui.btn_match_cancel.visible = !mySelf.inTeam || mySelf.isCaptain
    })
  }

  private start(): void {
    // The player may still be giving a chair back, and can't get ready there. So he asks for another table.
    const ask = this.standing === 'withdrawn' ? () => roomCtrl.changeTable() : undefined
    this.hear('pressesStart')
    this.askedAt = clock.now()
    if (isInRoom() && (currentClient()?.baHongTaoMode ?? this.hasEightWilds) && !mayStartWithWilds()) return
    // If the player still has his seat, no table is searched. His "wild card" item is then used up here, and not at the
    // beginning of a search (`onMatchStart`).
    if (currentClient()?.inSit()) consumeWildCard()
    startWithin(this.range.max > 0 ? this.range : ANY_COINS, ask)
    logClick('配桌')
  }

  private cancel(): void {
    logClick(mySelf.inTeam ? '组队取消' : '取消配桌')
    if (mySelf.inTeam) this.team.leave()
    else GameInstance.instance.cancelMatch()
  }

  /**
   * Whether the player has reconnected, and is neither in his team's room nor in a private one. Such a player gets a
   * table only if he asks for one.
   */
  private get isHeldBack(): boolean {
    return roomCtrl.reconnectEntry && !roomCtrl.isTeamRoom && !roomCtrl.box
  }

  private awaitTable(): void {
    this.askedAt = clock.now()
    if (roomCtrl.isTeamRoom) this.team.arrive()
    else this.hear('searches')
  }

  private onMatchStart(): void {
    this.hear('searches')
    if (this.standing === 'withdrawn') GameInstance.instance.cancelMatch()
    else consumeWildCard()
  }

  private onMatchRefused(byte: number): void {
    const code = byte === 255 ? MatchTableErr.MATCH_TABLE_ERR_FAILED : byte
    logMatch(code, this.askedAt)
    if (code === MatchTableErr.MATCH_TABLE_ERR_FAILED) this.hear('getsNoAnswer')
    else if (this.hear('isRefused')) {
      CardViewManager.inst.reset()
      GameInstance.instance.exit()
    }
  }

  private onRoomInited(isInited: boolean): void {
    if (!isInited) return
    if (this.isHeldBack) {
      if (this.isMatching) GameInstance.instance.cancelMatch()
      this.range = roomRange()
      this.hear('comesBack')
    } else if (roomCtrl.isTeamRoom) {
      // If the player reconnects and has no seat, the team's hand has ended in the meantime. So he waits for the next one.
      if (isBackWithoutSeat() && !isHandEnding()) this.awaitTable()
    } else if (!roomCtrl.box) {
      this.range = roomRange()
      this.awaitTable()
    }
  }

  private onSeated(): void {
    const client = currentClient()
    if (!client) return
    this.hasEightWilds = client.baHongTaoMode
    this.range = roomRange()
    // A player who reconnects to a running hand counts as 'playing' at once, not as 'held'. So when the hand ends, he
    // gets the same buttons as the others.
    this.hear(isHandRunning() ? 'isDealt' : 'sitsDown')
    if (this.standing === 'withdrawn') client.sendSafeStandUp()
    else if (this.standing !== 'held' && !isHandRunning() && !isHandEnding() && !client.inReady())
      GameInstance.instance.ready()
  }

  private onHandStart(): void {
    this.hear('isDealt')
    logMatch(MatchTableErr.MATCH_TABLE_ERR_SUCCESS, this.askedAt)
  }

  private onResultClose(): void {
    this.askedAt = clock.now()
    // A team plays on when both its players have agreed, so its players get no start button here.
    if (mySelf.inTeam || isHandRunning()) this.show()
    else this.hear('closesResult')
  }
}
