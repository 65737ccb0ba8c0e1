import { gs_opdata } from '../../net/defs/gs-opdata'
import { clock } from '../../platform/base/clock'
import { TOVI } from '../../sdk/core/service'
import { CMD, type Command } from '../core/cmd'
import { ELoginErr, ReconnectSource, SIG } from '../core/define'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { logger } from '../core/logger'
import { traceReconnectGame } from '../core/trace'
import { clientInfo, isTokenExpired } from './identity'
import { lookForServers } from './moved-servers'
import { reconnectWaiting } from './reconnect-waiting'
import { Reconnecting } from './reconnecting'
import type { RoomSession } from './room-session'
import { roomDismissals } from './sent-away'
import { LOGIN_PATIENCE, RENEWAL_PAUSE, SessionState } from './session-state'

/** The error code when a room doesn't answer. */
const NO_ANSWER = -4
/** The codes with which a room may refuse an expired token. A room may send the same codes for other reasons. */
const TOKEN_REFUSALS: number[] = [
  gs_opdata.LOGIN_ERR_FAILED,
  gs_opdata.LOGIN_ERR_PASS_WRONG,
  ELoginErr.AccessTokenWrong,
]

const roomClientInfo = (adPlatform: string) => ({
  ...clientInfo(adPlatform),
  openId: TOVI.Service.instance().getUserInfo()?.open_id ?? '',
})

export class RConnectState extends SessionState<RoomSession> {
  override enter(): void {
    const { owner, session } = this
    this.life.listen(session, {
      [SIG.sigConnectSuccess]: () => {
        owner.numReconnect = 0
        session.sendClientInfo(roomClientInfo(''))
        owner.toLogin(false)
      },
      [SIG.sigConnectError]: (code: number) => this.fail(code),
    })
    if (!session.connect(session.getLastOkIndex())) this.life.after(1, () => this.fail(NO_ANSWER))
  }

  /**
   * Called when the room can't be reached. If the player returns to a game in this room, tries the same room again.
   * Otherwise takes him to a similar room, if there is one.
   */
  private fail(code: number): void {
    if (laterSingletons.roomCtrl.reconnectEntry) this.owner.toReconnect()
    else laterSingletons.roomCtrl.unreachable(code)
  }

  override handle(command: Command, ..._data: unknown[]): void {
    if (command === CMD.Reconnect) this.owner.toReconnect()
  }
}

export class RLoginState extends SessionState<RoomSession> {
  private cancelTimeout = () => {}

  constructor(
    owner: RoomSession,
    private readonly isReconnect = false,
  ) {
    super(owner)
  }

  override enter(): void {
    const { owner } = this
    this.doubtServer()
    this.life.listen(this.session, {
      [SIG.sigLoginSuccess]: () => {
        this.trustServer()
        laterSingletons.roomCtrl.clearInvalidId()
        owner.toWork()
      },
      [SIG.sigLoginError]: (code: number, message: string) => this.fail(code, message),
      ...roomDismissals(this.life),
    })
    if (isTokenExpired(TOVI.Service.instance().getUserInfo()) && !owner.lobbyRenewed) this.renewLobby()
    else this.login()
  }

  override handle(command: Command, ..._data: unknown[]): void {
    if (command === CMD.Reconnect) this.owner.toReconnect()
  }

  private login(): void {
    const user = TOVI.Service.instance().getUserInfo()
    if (user) this.session.sendOAuthTokenLogin(user.user_id, user.oauth_token, '', '', laterSingletons.roomCtrl.roomId)
    this.cancelTimeout = this.life.after(LOGIN_PATIENCE, () => {
      const { owner, session } = this
      this.hangUp()
      if (this.isReconnect) owner.toReconnect()
      else if (++owner.silentHosts < session.getServerConfigCount()) owner.toConnect()
      else laterSingletons.roomCtrl.unreachable(NO_ANSWER)
    })
  }

  /** Logs in to the lobby again, because that renews the token, and then continues the login to the room. */
  private renewLobby(): void {
    const { owner, isReconnect } = this
    owner.lobbyRenewed = true
    this.life.first({
      [EVT.PlazaInited]: () => {
        if (owner.connected) this.login()
        else if (isReconnect) owner.toReconnect()
        else owner.toConnect()
      },
      [EVT.LoginError]: () => laterSingletons.roomCtrl.exit(),
    })
    laterSingletons.plazaCtrl.reLogin()
  }

  private fail(code: number, message: string): void {
    const { owner } = this
    this.cancelTimeout()
    this.trustServer()
    // The room may not have noticed yet that the player's previous connection is closed. So repeat the login until the
    // room accepts it.
    const isBack = this.isReconnect || laterSingletons.roomCtrl.reconnectEntry
    if (code === gs_opdata.LOGIN_ERR_LOCKED_IN_GAME && isBack) {
      owner.numReconnect = 0
      this.life.after(5000, () => this.login())
      return
    }
    // After a refusal the room closes the connection, and the app would then reconnect. So close the connection here
    // first.
    this.hangUp()
    if (TOKEN_REFUSALS.includes(code) && !owner.tokenRenewed) this.renewToken()
    else owner.setState(new RRefusedState(owner, message))
  }

  private renewToken(): void {
    const { owner } = this
    const { token } = laterSingletons.plazaCtrl
    const goOn = (isRenewed?: boolean) => {
      if (isRenewed) {
        owner.tokenRenewed = true
        if (this.isReconnect) owner.toReconnect()
        else owner.toConnect()
      }
      // The player can't get a new token, so leave the room. The alert of `TokenKeeper` already tells him to log in
      // again.
      else if (!token || token.isOver) laterSingletons.roomCtrl.exit()
      else {
        void lookForServers()
        this.life.after(RENEWAL_PAUSE, () => this.renewToken())
      }
    }
    Promise.resolve(token?.renew()).then(this.life.guard(goOn))
  }
}

/**
 * The state after the room has refused the login. An alert tells the player why. Until he closes the alert, the app
 * doesn't log in to the room, even if the connection to the lobby is restored.
 */
class RRefusedState extends SessionState<RoomSession> {
  constructor(
    owner: RoomSession,
    private readonly reason: string,
  ) {
    super(owner)
  }

  override enter(): void {
    reconnectWaiting.finish(ReconnectSource.Room)
    reconnectWaiting.reclaimAlert()
    this.life.ask(this.reason || '房间进入失败,请联系客服!', {}, () => laterSingletons.roomCtrl.exit())
  }
}

/**
 * The state of the connection to the room after a server has sent the player away, for example because he has logged in
 * on another device. The connection stays closed until the lobby has accepted the player again. The command `Reconnect`
 * then takes him back to his table.
 */
export class RIdleState extends SessionState<RoomSession> {
  override enter(): void {
    this.hangUp()
  }

  override handle(command: Command, ..._data: unknown[]): void {
    if (!laterSingletons.plazaCtrl.connect) logger.error('[gs->room] 大厅未连接，忽略命令', command)
    else if (command === CMD.Reconnect) {
      laterSingletons.roomCtrl.markReconnectEntry()
      this.owner.toConnect()
    }
  }
}

export class RReconncetState extends SessionState<RoomSession> {
  private startedAt = 0
  private readonly reconnecting = new Reconnecting(
    {
      source: ReconnectSource.Room,
      line: this.owner,
      delay: () => 500,
      postponement: (times) => Math.min(1500 * 2 ** times, 30000),
      isHopeless: () => !TOVI.Service.instance().inNet(),
      attempt: () => this.attempt(),
    },
    this.life,
  )

  override enter(): void {
    const { owner, session } = this
    this.life.listen(session, {
      [SIG.sigConnectSuccess]: () => {
        this.trace(true)
        session.sendClientInfo(roomClientInfo('s'))
        owner.toLogin(true)
        // Show the waiting overlay again until the player is back at the table, because the reconnect alert may have
        // replaced the overlay.
        reconnectWaiting.show(ReconnectSource.Room)
      },
      [SIG.sigConnectError]: (code: number, message: string) => {
        if (this.reconnecting.isAsking) return
        this.trace(false, message || String(code))
        this.reconnecting.retry()
      },
    })
    this.reconnecting.start()
  }

  override handle(command: Command, ..._data: unknown[]): void {
    if (command === CMD.Reconnect) this.reconnecting.again()
  }

  private attempt(): void {
    const { session } = this
    this.startedAt = clock.now()
    if (session.connect(session.getLastOkIndex())) return
    // `connect` has failed because the session still has a connection. If that connection is open, the session has
    // connected to its next server by itself after an error. The player isn't logged in on that server, so close the
    // connection.
    if (session.isConnected()) this.hangUp()
    this.reconnecting.wait(500, () => this.attempt())
  }

  private trace(isSuccess: boolean, reason = ''): void {
    traceReconnectGame({
      is_success: isSuccess,
      reconnect_cost: clock.now() - this.startedAt,
      reconnect_error_reason: reason,
      reconnect_scenes: laterSingletons.roomCtrl.enterScene || 'room',
      reconnect_times: this.owner.numReconnect,
    })
  }
}
