import { mvc } from '../../net/core/mvc'
import {
  BRIDGE_EVENT_PLATFORM_ON_SHOW,
  BRIDGE_EVENT_VERIFY_LOGIN_FAIL,
  BRIDGE_EVENT_VERIFY_LOGIN_SUCCESS,
} from '../../sdk/core/bridge-events'
import { CMD } from '../core/cmd'
import { isGameSupported } from '../core/define'
import { GameStateCode } from '../core/enums'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { logger } from '../core/logger'
import { mySelf } from '../managers/my-self'
import { questMgr } from '../managers/quest-mgr'
import { plazaCtrl } from '../session/plaza-ctrl'
import { roomCtrl } from '../session/room-ctrl'
import { connectLobby } from './connect-lobby'
import { GameState } from './game-state'
import type { ReplayParam } from './replaying-state'

export interface PlazaParam {
  /** False if the hall is still on the screen and mustn't be opened again. */
  bInitPlazaScene?: boolean
  /** Where the player comes from: a number of the game's enum `WhereToPlaza`. */
  from?: unknown
}

/**
 * The app's state in the hall (plaza). Takes the player into a room or a replay, and back into a game that he hasn't
 * finished.
 */
export class PlazaState extends GameState {
  /**
   * Whether the hall has been opened. While the player enters a room, the hall then stays open behind the waiting
   * overlay, and needn't be opened again if he returns.
   */
  static sceneMounted = false
  /** Whether the player had already been in the private room that he is joining. */
  private isRejoining = false

  protected override readonly commands = {
    [CMD.EnterRoom]: () => {
      if (mySelf.inTeam) mvc.send(EVT.TeamStartPlazaMatch)
      laterSingletons.logic.go('wait')
    },
    [CMD.EnterReplay]: (replay: ReplayParam) => laterSingletons.logic.go('replaying', replay),
  }

  protected override readonly events = {
    [EVT.QBoxCreateSuc]: () => laterSingletons.logic.handle(CMD.EnterRoom),
    [EVT.QBoxJoinSuc]: () => {
      if (this.isRejoining) roomCtrl.markReconnectEntry()
      laterSingletons.logic.handle(CMD.EnterRoom)
    },
    [EVT.QBoxJoinFail]: () => {
      this.isRejoining = false
    },
    [EVT.QueryInPlaza]: () => logger.debug('[gs->plaza] 玩家在大厅'),
    [EVT.QueryInRoom]: () => this.backToGame(),
    [EVT.QuestCreated]: () => this.life.after(200, () => plazaCtrl.active()),
    [BRIDGE_EVENT_VERIFY_LOGIN_SUCCESS]: () => connectLobby(this.life),
    [BRIDGE_EVENT_VERIFY_LOGIN_FAIL]: () => logger.error('[gs->plaza] 平台账号登录验证失败'),
    [BRIDGE_EVENT_PLATFORM_ON_SHOW]: () => {
      const { launchOpt } = laterSingletons.logic
      launchOpt?.fill()
      if (launchOpt?.valid) plazaCtrl.queryCheck(launchOpt)
    },
  }

  override enter(param?: PlazaParam): void {
    logger.info('[gs->plaza] 进入游戏大厅')
    super.enter()
    roomCtrl.clearReconnectEntry()
    if (param?.bInitPlazaScene !== false) {
      mvc.send(EVT.GameStateChange, { code: GameStateCode.Plaza, data: param })
      PlazaState.sceneMounted = true
    }
    this.checkLobby()
  }

  private checkLobby(): void {
    const { logic } = laterSingletons
    if (plazaCtrl.connect) {
      if (plazaCtrl.working && questMgr.created) plazaCtrl.active()
      // Don't log in a player whom a server has sent away, because an alert is telling him the reason first.
    } else if (!logic.sentAway) plazaCtrl.reLogin()
  }

  private backToGame(): void {
    const { logic } = laterSingletons
    if (!isGameSupported(roomCtrl.gameId)) {
      logger.warn(`[gs->plaza] 当前项目不支持 gameId=${roomCtrl.gameId},停留大厅`)
      roomCtrl.reset()
      return
    }
    logic.startWithPlay = true
    roomCtrl.beginEntry()
    if (roomCtrl.box) {
      this.isRejoining = true
      plazaCtrl.joinBox(roomCtrl.boxId)
    } else {
      roomCtrl.markReconnectEntry()
      logic.go('wait')
    }
  }
}
