import { gs_opdata } from '../../net/defs/gs-opdata'
import { clock } from '../../platform/base/clock'
import { TOVI } from '../../sdk/core/service'
import { CMD, type Command } from '../core/cmd'
import { ELoginErr, ReconnectSource, SIG } from '../core/define'
import { EVT } from '../core/evt'
import { late } from '../core/late'
import { logger } from '../core/logger'
import { traceReconnectGame } from '../core/trace'
import { clientInfo, isTokenExpired } from './identity'
import { reconnectWaiting } from './reconnect-waiting'
import { Reconnecting } from './reconnecting'
import type { RoomSession } from './room-session'
import { roomDismissals } from './sent-away'
import { LOGIN_PATIENCE, RENEWAL_PAUSE, SessionState } from './session-state'

const NO_ANSWER = -4
/** A room has no code of its own for a token that is over: any of these may mean it. */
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

  /** Who comes back may have a hand there that is still on, and no other room has it. */
  private fail(code: number): void {
    if (late.roomCtrl.reconnectEntry) this.owner.toReconnect()
    else late.roomCtrl.unreachable(code)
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
        late.roomCtrl.clearInvalidId()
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
    if (user) this.session.sendOAuthTokenLogin(user.user_id, user.oauth_token, '', '', late.roomCtrl.roomId)
    this.cancelTimeout = this.life.after(LOGIN_PATIENCE, () => {
      const { owner, session } = this
      this.hangUp()
      if (this.isReconnect) owner.toReconnect()
      else if (++owner.silentHosts < session.getServerConfigCount()) owner.toConnect()
      else late.roomCtrl.unreachable(NO_ANSWER)
    })
  }

  /** The lobby's login renews the token. */
  private renewLobby(): void {
    const { owner, isReconnect } = this
    owner.lobbyRenewed = true
    this.life.first({
      [EVT.PlazaInited]: () => {
        if (owner.connected) this.login()
        else if (isReconnect) owner.toReconnect()
        else owner.toConnect()
      },
      [EVT.LoginError]: () => late.roomCtrl.exit(),
    })
    late.plazaCtrl.reLogin()
  }

  private fail(code: number, message: string): void {
    const { owner } = this
    this.cancelTimeout()
    this.trustServer()
    // The room may not have noticed yet that the player's last connection is gone.
    const isBack = this.isReconnect || late.roomCtrl.reconnectEntry
    if (code === gs_opdata.LOGIN_ERR_LOCKED_IN_GAME && isBack) {
      owner.numReconnect = 0
      this.life.after(5000, () => this.login())
      return
    }
    // The room closes the line after a refusal, which would start the reconnecting.
    this.hangUp()
    if (TOKEN_REFUSALS.includes(code) && !owner.tokenRenewed) this.renewToken()
    else owner.setState(new RRefusedState(owner, message))
  }

  private renewToken(): void {
    const { owner } = this
    const { token } = late.plazaCtrl
    const goOn = (isRenewed?: boolean) => {
      if (isRenewed) {
        owner.tokenRenewed = true
        if (this.isReconnect) owner.toReconnect()
        else owner.toConnect()
      }
      // The player is about to be sent to the login page, and one alert is enough.
      else if (!token || token.isOver) late.roomCtrl.exit()
      else this.life.after(RENEWAL_PAUSE, () => this.renewToken())
    }
    Promise.resolve(token?.renew()).then(this.life.guard(goOn))
  }
}

/** The room doesn't want the player. He reads why before anything else: it isn't asked again because the lobby is back. */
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
    this.life.ask(this.reason || '房间进入失败,请联系客服!', {}, () => late.roomCtrl.exit())
  }
}

/** The player was sent away from his table: nothing happens before the lobby has taken him again. */
export class RIdleState extends SessionState<RoomSession> {
  override enter(): void {
    this.hangUp()
  }

  override handle(command: Command, ..._data: unknown[]): void {
    if (!late.plazaCtrl.connect) logger.error('[gs->room] 大厅未连接，忽略命令', command)
    else if (command === CMD.Reconnect) {
      late.roomCtrl.markReconnectEntry()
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
      patience: (times) => Math.min(1500 * 2 ** times, 30000),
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
        // After an alert there is no overlay, and the table isn't back yet.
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
    // Still closing or connecting; or open, after an error, at a server where nobody is logged in.
    if (session.isConnected()) this.hangUp()
    this.reconnecting.wait(500, () => this.attempt())
  }

  private trace(isSuccess: boolean, reason = ''): void {
    traceReconnectGame({
      is_success: isSuccess,
      reconnect_cost: clock.now() - this.startedAt,
      reconnect_error_reason: reason,
      reconnect_scenes: late.roomCtrl.enterScene || 'room',
      reconnect_times: this.owner.numReconnect,
    })
  }
}
