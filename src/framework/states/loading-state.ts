import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { host } from '../../platform/host/host'
import {
  BRIDGE_EVENT_PLATFORM_LOGIN_SKIP,
  BRIDGE_EVENT_VERIFY_LOGIN_FAIL,
  BRIDGE_EVENT_VERIFY_LOGIN_SUCCESS,
} from '../../sdk/core/bridge-events'
import { LOGIN_GIVEN_UP } from '../../sdk/core/sdk-defs'
import { TOVI } from '../../sdk/core/service'
import { CMD } from '../core/cmd'
import { isGameSupported, site } from '../core/define'
import { GameStateCode, ResServiceEvent } from '../core/enums'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { logger } from '../core/logger'
import { audio } from '../managers/audio'
import { configMgr } from '../managers/config-mgr'
import { questMgr } from '../managers/quest-mgr'
import { plazaCtrl } from '../session/plaza-ctrl'
import { roomCtrl } from '../session/room-ctrl'
import { wayWait } from '../ui/waits'
import { connectLobby } from './connect-lobby'
import { GameState } from './game-state'
import { loadModule, type ModuleEvent, preloadModule } from './modules'
import { PlazaState } from './plaza-state'

enum Step {
  /** The lobby hasn't said yet whether the player is in the hall or still in a game. */
  IDLE = 'idle',
  PLAZA = 'plaza',
}

const HALL = 'plaza'
const CANCEL_AFTER = 8000

/**
 * The app's state while the loading screen or the login page is shown. The next state is the hall, or a game that the
 * player hasn't finished.
 */
export class LoadingState extends GameState {
  private step = Step.IDLE
  private startedAt = 0
  private hallLoaded = false
  private withdrawOffer = () => {}

  protected override readonly commands = {
    // This command is sent when the player has cancelled the reconnecting. Ask him whether to try again.
    [CMD.ExitRoom]: () => this.offerRetry(this.reconnect),
  }

  protected override readonly events = {
    [EVT.GameConfigLoaded]: () => {
      host.isReadyForLogin = true
      site.init(configMgr.getConfig('site'))
      questMgr.init()
    },
    [BRIDGE_EVENT_VERIFY_LOGIN_SUCCESS]: () => {
      this.wait(this.reconnect)
      connectLobby(this.life)
    },
    [BRIDGE_EVENT_VERIFY_LOGIN_FAIL]: (message?: string) => this.notVerified(message),
    [BRIDGE_EVENT_PLATFORM_LOGIN_SKIP]: () => {
      if (this.step !== Step.IDLE) return
      this.wait(this.toHall)
      this.toHall()
    },
    [EVT.LoginError]: () => logger.warn('[gs->Loading] 链接服登录失败，停留 Loading'),
    [EVT.QueryInPlaza]: () => this.step === Step.IDLE && this.toHall(),
    [EVT.QueryInRoom]: () => this.step === Step.IDLE && this.backToGame(),
    [EVT.LoginSuccess]: () => this.openHall(),
    [ResServiceEvent.ResLoadSuccessd]: ({ moduleName }: ModuleEvent) => {
      if (moduleName !== HALL || this.step !== Step.PLAZA) return
      this.hallLoaded = true
      this.openHall()
    },
    [ResServiceEvent.ResLoadFailed]: ({ moduleName }: ModuleEvent) => {
      if (moduleName !== HALL || this.step !== Step.PLAZA) return
      this.report(false, 'plaza资源包加载失败')
      this.life.ask('资源加载失败，请检查网络后重试', { confirmButtonText: '重试' }, this.toHall)
    },
  }

  override enter(): void {
    super.enter()
    PlazaState.sceneMounted = false
    mvc.send(EVT.GameStateChange, { code: GameStateCode.Loading })
    configMgr.init()
    audio.init()
    preloadModule(HALL, { critical: false })
  }

  private readonly toHall = (): void => {
    this.step = Step.PLAZA
    this.startedAt = clock.now()
    this.hallLoaded = false
    loadModule(HALL)
  }

  /**
   * Opens the hall if its resources are loaded and the player is logged in to the lobby. Called whenever one of the two
   * is done.
   */
  private openHall(): void {
    if (this.step !== Step.PLAZA) return
    if (!this.hallLoaded) logger.warn('[gs->Loading] plaza 资源尚未加载完成，暂不进大厅')
    else if (!plazaCtrl.logged) logger.warn('[gs->Loading] plaza 资源就绪但链接服未登录，暂不进大厅')
    else {
      this.report(true, '')
      laterSingletons.logic.go('plaza')
    }
  }

  private report(isSuccess: boolean, reason: string): void {
    TOVI.Service.instance().dataEvent('c_loading_end', {
      is_success: isSuccess,
      loading_error_reason: reason,
      loading_time_consuming: (clock.now() - this.startedAt) / 1000,
    })
  }

  private backToGame(): void {
    const { logic } = laterSingletons
    if (!isGameSupported(roomCtrl.gameId)) {
      logger.warn(`[gs->Loading] 当前项目不支持 gameId=${roomCtrl.gameId},回退大厅`)
      roomCtrl.reset()
      this.wait(this.reconnect)
      this.toHall()
      return
    }
    logic.startWithPlay = true
    roomCtrl.beginEntry()
    if (roomCtrl.box) {
      this.life.first({ [EVT.QBoxJoinSuc]: () => this.awaitRoom(), [EVT.QBoxJoinFail]: this.toHall })
      plazaCtrl.joinBox(roomCtrl.boxId)
    } else this.awaitRoom('正在重新连接到游戏...1s', true)
  }

  private awaitRoom(waitingText?: string, increase?: boolean): void {
    roomCtrl.markReconnectEntry()
    laterSingletons.logic.go('wait', { silence: true, waitingText, increase })
  }

  private notVerified(message?: string): void {
    wayWait.end()
    // A player who has closed the login screens himself needs no message.
    if (message === LOGIN_GIVEN_UP) {
      mvc.send(EVT.LoginReset)
      return
    }
    logger.error('[gs->Loading] 平台账号登录验证失败')
    this.life.ask(message || '登录失败，请尝试重新登录', {}, () => mvc.send(EVT.LoginReset))
  }

  private wait(retry: () => void): void {
    wayWait.begin({ patience: CANCEL_AFTER, onGivenUp: this.life.guard(() => this.offerRetry(retry)) })
  }

  private offerRetry(retry: () => void): void {
    // End the login, which could otherwise take the player to the hall while he reads the question.
    TOVI.Service.instance().logout()
    plazaCtrl.destroy()
    this.withdrawOffer()
    this.withdrawOffer = this.life.ask('连接大厅失败，重试', { buttonMod: 2, confirmButtonText: '重试' }, (agreed) => {
      if (agreed) {
        retry()
        this.wait(retry)
      } else {
        this.step = Step.IDLE
        wayWait.end()
        mvc.send(EVT.LoginReset)
      }
    })
  }

  private readonly reconnect = (): void => connectLobby(this.life, true)
}
