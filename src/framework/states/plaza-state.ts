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
import { late } from '../core/late'
import { logger } from '../core/logger'
import { mySelf } from '../managers/my-self'
import { questMgr } from '../managers/quest-mgr'
import { plazaCtrl } from '../session/plaza-ctrl'
import { roomCtrl } from '../session/room-ctrl'
import { connectLobby } from './connect-lobby'
import { GameState } from './game-state'
import type { ReplayParam } from './replaying-state'

export interface PlazaParam {
  /** false when the hall still stands on screen. */
  bInitPlazaScene?: boolean
  /** Where the player comes from. */
  from?: unknown
}

/** The hall. */
export class PlazaState extends GameState {
  /** The hall's scene stands, perhaps under the waiting overlay of a room. */
  static sceneMounted = false
  /** The private room that is being joined is one that the player was in. */
  private isRejoining = false

  protected override readonly commands = {
    [CMD.EnterRoom]: () => {
      if (mySelf.inTeam) mvc.send(EVT.TeamStartPlazaMatch)
      late.logic.go('wait')
    },
    [CMD.EnterReplay]: (replay: ReplayParam) => late.logic.go('replaying', replay),
  }

  protected override readonly events = {
    [EVT.QBoxCreateSuc]: () => late.logic.handle(CMD.EnterRoom),
    [EVT.QBoxJoinSuc]: () => {
      if (this.isRejoining) roomCtrl.markReconnectEntry()
      late.logic.handle(CMD.EnterRoom)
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
      const { launchOpt } = late.logic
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
    const { logic } = late
    if (plazaCtrl.connect) {
      if (plazaCtrl.working && questMgr.created) plazaCtrl.active()
      // Who was sent away is being told why.
    } else if (!logic.sentAway) plazaCtrl.reLogin()
  }

  private backToGame(): void {
    const { logic } = late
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
