import { mvc } from '../../net/core/mvc'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { clock } from '../../platform/base/clock'
import { guarded } from '../../platform/base/errors'
import { stage } from '../../platform/engine/stage'
import { BRIDGE_EVENT_AUTHLOGIN_START, BRIDGE_EVENT_PLATFORM_LOGOUT_SUCCESS } from '../../sdk/core/bridge-events'
import { TOVI } from '../../sdk/core/service'
import { EVT } from '../core/evt'
import { GameMediator } from '../core/game-mediator'
import { late } from '../core/late'
import { LaunchOpt } from '../core/launch-opt'
import { timer } from '../core/timer'
import { mySelf } from '../managers/my-self'
import { Lifetime } from '../session/lifetime'
import { plazaCtrl } from '../session/plaza-ctrl'
import { reconnectWaiting } from '../session/reconnect-waiting'
import { roomCtrl } from '../session/room-ctrl'
import { app } from './app'
import { BootState } from './boot-state'
import type { GameState, Told } from './game-state'
import { IdleState } from './idle-state'
import { LoadingState } from './loading-state'
import { PlazaState } from './plaza-state'
import { ReplayingState } from './replaying-state'
import { RoomState } from './room-state'
import { WaitState } from './wait-state'

const states = {
  idle: IdleState,
  boot: BootState,
  loading: LoadingState,
  plaza: PlazaState,
  wait: WaitState,
  room: RoomState,
  replaying: ReplayingState,
}

/** Carries the app from state to state, and polls the connections. */
export class AppLogic {
  private static only: AppLogic | null = null

  static get inst(): AppLogic {
    AppLogic.only ??= new AppLogic()
    return AppLogic.only
  }

  launchOpt: LaunchOpt | null = null
  /** Milliseconds; 0 when no login of the platform is on its way. */
  loginStartTime = 0
  /** A server has sent the player away: he comes back only by his own press. */
  sentAway = false
  /** The app found the player in a game when it started. */
  startWithPlay = false
  /** From start to logout. */
  life = new Lifetime()
  mediator: GameMediator | null = null
  private state: GameState | null = null
  private tickId = ''

  constructor() {
    if (AppLogic.only) throw new Error('The instantiation of GameLogic is forbidden.')
    AppLogic.only = this
    mvc.on(BRIDGE_EVENT_PLATFORM_LOGOUT_SUCCESS, this.logout, this)
  }

  get GameId(): number {
    return this.state?.gameId ?? 0
  }

  get gameRunning(): boolean {
    return this.state instanceof RoomState
  }

  /** The player enters a room or plays in one. */
  get holdsRoom(): boolean {
    return this.state?.holdsRoom ?? false
  }

  /** Nobody is logged in to the lobby, although the last player is still known. */
  get isBeforeLogin(): boolean {
    return this.state instanceof BootState || this.state instanceof LoadingState
  }

  init(): void {
    this.mediator = new GameMediator(this, '_GameLogic')
    this.state = new IdleState()
    this.launchOpt = new LaunchOpt()
    this.life = new Lifetime()
  }

  start(): void {
    this.mediator?.addEvents([BRIDGE_EVENT_AUTHLOGIN_START, EVT.PlazaUserCreate])
    this.mediator?.start()
    this.launchOpt?.fill()
    this.tickId = timer.setInterval(this.update, this, Math.floor(1000 / stage.frameRate))
    this.handle('')
  }

  /** A command for the current state. */
  handle<Name extends keyof Told>(name: Name, ...data: Told[Name]): void {
    if (name === EVT.PlazaUserCreate) this.reportLogin()
    else if (name === BRIDGE_EVENT_AUTHLOGIN_START) this.loginStartTime = clock.now()
    else this.state?.handle(name, ...data)
  }

  go(name: keyof typeof states, param?: unknown): void {
    this.setState(new states[name](), param)
  }

  setState(state: GameState, param?: unknown): void {
    this.state?.exit()
    this.state = state
    state.enter(param)
  }

  /** What one connection can't digest doesn't stop the other. */
  update(): void {
    guarded('lobby', () => plazaCtrl.update())
    guarded('room', () => roomCtrl.update())
    reconnectWaiting.update()
  }

  login(autoLogin = false): void {
    TOVI.Service.instance().login(autoLogin)
  }

  /** Everything begins anew, at the login page. */
  logout(): void {
    TOVI.Service.instance().logout()
    plazaCtrl.logout()
    plazaCtrl.destroy()
    roomCtrl.destroy()
    // The next login forgets the rest of the player.
    theMyself.clearTeam()
    this.destroy()

    app.init()
    this.init()
    app.start()
    this.start()
    mvc.send(EVT.LoginOut)
  }

  destroy(): void {
    timer.clear(this.tickId)
    this.tickId = ''
    this.state?.exit()
    this.state = null
    this.life.end()
    this.launchOpt = null
    this.mediator?.destroy()
    this.mediator = null
  }

  private reportLogin(): void {
    if (!this.loginStartTime) return
    const { firstLogin, wealth, happybean, zb } = mySelf
    const service = TOVI.Service.instance()
    service.dataEvent('c_user_login', {
      is_first: firstLogin,
      login_time_consuming: (clock.now() - this.loginStartTime) / 1000,
      enter_wealth: wealth,
      enter_hb: happybean,
      enter_gold: zb,
    })
    service.userSet({ wealth })
    service.userSet({ hb: happybean })
    service.userSet({ gold: zb })
    this.loginStartTime = 0
  }
}

export const logic = AppLogic.inst
late.logic = logic
