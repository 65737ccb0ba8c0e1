import { mvc } from '../../net/core/mvc'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { clock } from '../../platform/base/clock'
import { guarded } from '../../platform/base/errors'
import { stage } from '../../platform/engine/stage'
import { BRIDGE_EVENT_AUTHLOGIN_START, BRIDGE_EVENT_PLATFORM_LOGOUT_SUCCESS } from '../../sdk/core/bridge-events'
import { TOVI } from '../../sdk/core/service'
import { EVT } from '../core/evt'
import { GameMediator } from '../core/game-mediator'
import { laterSingletons } from '../core/later-singletons'
import { LaunchOpt } from '../core/launch-opt'
import { timer } from '../core/timer'
import { mySelf } from '../managers/my-self'
import { Lifetime } from '../session/lifetime'
import { plazaCtrl } from '../session/plaza-ctrl'
import { reconnectWaiting } from '../session/reconnect-waiting'
import { roomCtrl } from '../session/room-ctrl'
import { app } from './app'
import { BootState } from './boot-state'
import type { GameState, StateMessages } from './game-state'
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

/** Changes the app's state, and updates the connections to lobby and room. */
export class AppLogic {
  private static only: AppLogic | null = null

  static get inst(): AppLogic {
    AppLogic.only ??= new AppLogic()
    return AppLogic.only
  }

  launchOpt: LaunchOpt | null = null
  /** When the platform's login began, in milliseconds; 0 if none is under way. */
  loginStartTime = 0
  /**
   * Whether a server has sent the player away, for example because he has logged in on another device. The app then
   * doesn't log him in again before he presses a button.
   */
  sentAway = false
  /** Whether the lobby has reported, since the app started, that a player was still in an unfinished game. */
  startWithPlay = false
  /** Keeps timers, listeners and alerts that must end when the player logs out. */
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

  /** Whether the player is entering a room or playing in one. */
  get holdsRoom(): boolean {
    return this.state?.holdsRoom ?? false
  }

  /**
   * Whether the app still shows the loading screen or the login page. `mySelf` may then still have the data of the last
   * player.
   */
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

  /** Passes a command or an event on to the current state. */
  handle<Name extends keyof StateMessages>(name: Name, ...data: StateMessages[Name]): void {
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

  /** Updates the connections to the lobby and to the room. An error in one of them doesn't stop the other. */
  update(): void {
    guarded('lobby', () => plazaCtrl.update())
    guarded('room', () => roomCtrl.update())
    reconnectWaiting.update()
  }

  login(autoLogin = false): void {
    TOVI.Service.instance().login(autoLogin)
  }

  /** Logs the player out and starts the app anew, at the login page. */
  logout(): void {
    TOVI.Service.instance().logout()
    plazaCtrl.logout()
    plazaCtrl.destroy()
    roomCtrl.destroy()
    // Only the team must be forgotten here. The next login replaces all other data of the player.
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
laterSingletons.logic = logic
