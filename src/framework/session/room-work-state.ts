import { mvc } from '../../net/core/mvc'
import { GameDefine } from '../../net/defs/game-define'
import { gs_opdata } from '../../net/defs/gs-opdata'
import type { RoomSession as Session } from '../../net/room/room-session'
import { clock } from '../../platform/base/clock'
import { TOVI } from '../../sdk/core/service'
import { CMD, type Command, type Commands } from '../core/cmd'
import { BoxOptType, EItemUseErr, EUserTeamState, SIG } from '../core/define'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { mySelf } from '../managers/my-self'
import { toast } from '../ui/tell'
import { type Signals, tell } from './lifetime'
import { reconnectWaiting } from './reconnect-waiting'
import type { RoomSession } from './room-session'
import { roomDismissals } from './sent-away'
import { type Requests, SessionState } from './session-state'

const { INVALID_CHAIR_ID, INVALID_TABLE_ID, SIT_DOWN_ERR_SUCCESS } = GameDefine

/** What the player is told when the room refuses him a seat for a reason that he can change. */
const SEAT_REFUSALS: Record<number, string> = {
  [GameDefine.SIT_DOWN_ERR_YOUR_SCORE_TOO_LOW]: '落座失败\n您的财富低于房间下限',
  [GameDefine.SIT_DOWN_ERR_YOUR_SCORE_TOO_HIGH]: '落座失败\n您的财富超出房间上限',
}

/** What the player is told when he can't enter a private room. */
const BOX_REFUSALS: Record<number, string> = {
  [gs_opdata.GAMEBOX_ERR_TABLE_IN_PLAY]: '进入房间失败\n牌局已经开始',
  [gs_opdata.GAMEBOX_ERR_TABLE_FULL]: '进入房间失败\n房间已满',
}

const DISSOLVED = '房间已解散'

const requests: Requests<Session> = {
  [CMD.CreateBox](session) {
    const { boxId, boxOpt } = laterSingletons.roomCtrl
    const { round, optEx, playerCntRestrict, additionalOptions, enableIpReport } = boxOpt
    session.sendCreateBox(
      boxId,
      1,
      round || 0,
      0,
      0,
      optEx || '',
      0,
      playerCntRestrict ?? false,
      additionalOptions || '',
      enableIpReport ?? false,
    )
  },
  [CMD.JoinBox]: (session) => session.sendJoinBox(laterSingletons.roomCtrl.boxId),
  [CMD.SitDown]: (session) => session.isConnected() && session.sendSitdown(INVALID_TABLE_ID, INVALID_CHAIR_ID, ''),
  [CMD.MatchCancel]: (session) => session.sendCancelMatchTable(),
  [CMD.Dismiss]: (session) => session.sendDismissBox(),
  [CMD.CheckPlazaStatus]: (session, state) => session.sendCheckPlazaStatus(state),
  [CMD.ContinuePlay]: (session) => session.sendPlazaTeamContinueGame(),
  [CMD.AnswerContinue]: (session, data) => session.sendPlazaTeamContinueGameAnswer(data.target, data.agree),
  [CMD.ClearNegScore]: (session) => session.sendClearNegGameScore(),
  [CMD.UseProp]: (session, data) => session.sendUseItem(data.itemId),
  [CMD.FrameGameMetaData]: (session, data) => session.sendFrameGameMetaData(data),
}

const news: Signals = {
  [SIG.sigSubItemUse](result: number, itemId: number) {
    if (result === EItemUseErr.success) mvc.send(EVT.UseItemSuc, itemId)
    else mvc.send(EVT.UseItemFail, { result, itemId })
  },
  [SIG.sigCancelMatchTable]: () => mvc.send(EVT.MatchTableCancel),
  [SIG.sigUserMatchTableAgain]: () => mvc.send(EVT.MatchTableAgain),
  [SIG.sigSubUpdateQuestProgress]: tell(EVT.QuestUpdated),
  [SIG.sigSubUpdateQuestProgress2]: tell(EVT.QuestUpdated),
  [SIG.sigUserCheckPlazaStatus]: tell(EVT.CheckInTeam),
  [SIG.sigUserPlazaTeamCheckOver]: tell(EVT.TeamCheckOver),
  [SIG.sigSubUserPlazaTeamStatusChanged]: () => mvc.send(EVT.TeamStateChange),
  [SIG.sigSubUserPlazaTeamMemberStatusChanged]: tell(EVT.TeamMemberStateChange),
  [SIG.sigUserPlazaTeamContinueGame]: tell(EVT.TeamPlayContinue),
}

/** The state in which the player is logged in to the room. Only in this state do commands send requests to the room. */
export class RWorkState extends SessionState<RoomSession> {
  override readonly working = true
  private matchStartedAt = 0

  override enter(): void {
    const { owner, session, life } = this
    const seated = () => owner.initFrame()
    const failed = (code: number, text: string, done: () => void) => (code === 0 ? done() : this.seatFailed(text))
    // For a returning player, "room doesn't exist" means that the room was dissolved.
    const privateRoomError = (code: number, text: string) =>
      code === gs_opdata.GAMEBOX_ERR_NOT_EXISTS && laterSingletons.roomCtrl.reconnectEntry
        ? DISSOLVED
        : (BOX_REFUSALS[code] ?? text)
    life.listen(session, {
      ...news,
      [SIG.sigInfoInitFinished]() {
        owner.hasToldPlaces = true
        mvc.send(EVT.RoomInited, true)
      },
      [SIG.sigConnectError]: () => {
        this.hangUp()
        this.reconnect()
      },
      // After an error the session may connect to its next server by itself. The player isn't logged in there, so
      // reconnect.
      [SIG.sigConnectSuccess]: () => this.handle(CMD.Reconnect),
      ...roomDismissals(life),
      // The room exists from now on. If the player loses his connection and his chair, he joins the room again.
      [SIG.sigUserCreateBox]: (code: number) =>
        failed(code, privateRoomError(code, '创建房间失败'), () => {
          laterSingletons.roomCtrl.boxOpt.type = BoxOptType.Join
        }),
      [SIG.sigUserJoinBox]: (code: number) => failed(code, privateRoomError(code, '进入房间失败'), seated),
      [SIG.sigSitDownResult]: (code: number) =>
        failed(code - SIT_DOWN_ERR_SUCCESS, SEAT_REFUSALS[code] ?? '落座失败', seated),
      [SIG.sigMatchTable]: (code: number) => this.matched(code),
      [SIG.sigUserDismissBox](code: number) {
        if (code === 0) {
          toast(DISSOLVED)
          return mvc.send(EVT.BoxRoomDismissed)
        }
        reconnectWaiting.reclaimAlert()
        life.ask(`解散房间失败(${code})`, {}, () => {})
      },
      [SIG.sigUserPlazaTeamContinueGameAnswer]: (userId: number, agree: boolean) => {
        if (!agree) toast('队友拒绝了继续游戏')
        else if (userId === mySelf.team?.getCaptainId()) this.handle(CMD.CheckPlazaStatus, EUserTeamState.Ready)
        mvc.send(EVT.TeamPlayContinueAnswer, agree)
      },
    })
    // The game's frame later replaces the first listener of this signal. So bind an empty listener first: the frame
    // then replaces the empty listener, and the listener below stays.
    session.bindFirst(SIG.sigUserUpdated, () => {})
    life.listen(
      session,
      { [SIG.sigUserUpdated]: tell(EVT.GameUserUpdated), [SIG.sigInfoIPReport]: tell(EVT.InfoIPReport) },
      'bind',
    )
  }

  override handle<C extends Command>(command: C, ...data: Commands[C]): void {
    if (command === CMD.Reconnect) this.lost()
    else if (command === CMD.MatchTable) {
      this.matchStartedAt = clock.now()
      this.owner.matchRefusal = 0
      this.session.sendMatchTable()
    } else requests[command]?.(this.session, ...data)
  }

  private lost(): void {
    if (laterSingletons.logic.sentAway) this.owner.toIdle()
    else this.reconnect()
  }

  private reconnect(): void {
    // Mark the player as returning only if he was already at the table. If he was still entering the room, he needs a
    // seat, as in a first entry.
    if (laterSingletons.logic.gameRunning) laterSingletons.roomCtrl.markReconnectEntry()
    this.owner.toReconnect()
  }

  /**
   * Tells the player that he gets no seat, and takes him out of the room. Does neither if he has been dealt a hand on
   * the chair that he wanted to leave.
   */
  private seatFailed(text: string): void {
    const isPlaying = () => this.owner.self?.inPlay()
    if (isPlaying()) return
    reconnectWaiting.reclaimAlert()
    this.life.ask(text, {}, () => {
      if (isPlaying()) return
      mvc.send(EVT.SitDownFail, text)
      laterSingletons.roomCtrl.exit()
    })
  }

  private matched(code: number): void {
    this.owner.matchRefusal = code
    if (code === 0) {
      mvc.send(EVT.MatchTableStart)
      return
    }
    const { roomCtrl } = laterSingletons
    if (this.matchStartedAt)
      TOVI.Service.instance().dataEvent('c_match_table', {
        game_id: this.owner.info?.getGameId() ?? 0,
        game_name: roomCtrl.gameName ?? '',
        room_id: roomCtrl.roomId,
        room_type: '自动配桌',
        room_name: roomCtrl.name,
        is_success: false,
        match_error_reason: String(code),
        match_time_consuming: (clock.now() - this.matchStartedAt) / 1000,
      })
    mvc.send(EVT.MatchTableInLine, code)
  }
}
