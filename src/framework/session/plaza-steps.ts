import { mvc } from '../../net/core/mvc'
import { gDef } from '../../net/defs/g-def'
import { clock } from '../../platform/base/clock'
import { TOVI } from '../../sdk/core/service'
import { CMD, type Command } from '../core/cmd'
import { ELoginErr, MAX_RECONNECT_NUM, ReconnectSource, SIG } from '../core/define'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { traceReconnectGame } from '../core/trace'
import { clientInfo, identifyPlayer, isTokenExpired } from './identity'
import { lookForServers } from './moved-servers'
import type { PlazaSession } from './plaza-session'
import { reconnectWaiting } from './reconnect-waiting'
import { Reconnecting } from './reconnecting'
import { lobbyDismissals } from './sent-away'
import { LOGIN_PATIENCE, RENEWAL_PAUSE, SessionState } from './session-state'

/** If the login takes longer than this many milliseconds, `EVT.LoginTimeout` is sent. The login isn't stopped. */
const LOGIN_TIMEOUT = 8000

const isInGame = () => laterSingletons.roomCtrl.isInGame

export class PConnectState extends SessionState<PlazaSession> {
  constructor(
    owner: PlazaSession,
    private readonly isReconnect = false,
  ) {
    super(owner)
  }

  override enter(): void {
    const { owner, session, isReconnect } = this
    const start = clock.now()
    const trace = (isSuccess: boolean, reason = '') => {
      if (!laterSingletons.plazaCtrl.logged) return
      traceReconnectGame({
        is_success: isSuccess,
        reconnect_cost: clock.now() - start,
        reconnect_error_reason: reason,
        reconnect_scenes: 'plaza',
        reconnect_times: owner.numReconnect,
      })
    }
    this.life.listen(session, {
      [SIG.sigConnectSuccess]: () => {
        trace(true)
        if (!isReconnect) owner.numReconnect = 0
        session.sendPlazaInfo(clientInfo())
        mvc.send(EVT.PlazaConnectSuc)
        this.handle(CMD.PlazaLogin)
      },
      [SIG.sigConnectError]: (code: number, message: string) => {
        trace(false, message || String(code))
        owner.toReconnect()
      },
    })
    // Close the previous connection first, because `connect` does nothing while a connection is open or opening. After
    // an error, the session may have opened a connection to its next server by itself.
    this.hangUp()
    session.connect(session.getLastOkIndex())
  }

  override handle(command: Command, ..._data: unknown[]): void {
    if (command === CMD.PlazaLogin) this.owner.toLogin(this.isReconnect)
    else if (command === CMD.Reconnect) this.owner.toReconnect()
  }
}

/** Removes links from a message of the lobby but keeps their text, because alerts show no links. */
const withoutLinks = (message: string) => message.replace(/<a\s[^>]*>(.*?)<\/a>/gis, '$1')

export class PLoginState extends SessionState<PlazaSession> {
  /**
   * Whether the token is being renewed. If the connection is lost meanwhile, the app reconnects only after the renewal.
   */
  private renewing = false
  /** Whether the lobby has refused the login. The next command then starts a new login. */
  private refused = false
  private cancelPatience = () => {}

  constructor(
    owner: PlazaSession,
    private readonly isReconnect = false,
  ) {
    super(owner)
  }

  override enter(): void {
    this.doubtServer()
    this.life.listen(this.session, {
      [SIG.sigLoginSuccess]: () => this.succeed(),
      [SIG.sigLoginError]: (code: number, message: string) => this.fail(code, message),
      ...lobbyDismissals(this.owner),
    })
    this.life.after(LOGIN_TIMEOUT, () => this.refused || mvc.send(EVT.LoginTimeout))
    const isExpired = isTokenExpired(TOVI.Service.instance().getUserInfo())
    // If the renewal fails, try the login with the old token. On a device with a wrong clock the renewal fails, and the
    // token may only seem to have expired.
    if (isExpired && !this.owner.tokenRenewed) this.renewToken(() => this.goOn())
    else this.login()
  }

  override handle(command: Command, ..._data: unknown[]): void {
    if (this.refused) this.owner.toConnect()
    else if (command === CMD.Reconnect && !this.renewing) this.owner.toReconnect()
  }

  private login(): void {
    this.cancelPatience()
    this.cancelPatience = this.life.after(LOGIN_PATIENCE, () => this.owner.toReconnect())
    const user = TOVI.Service.instance().getUserInfo()
    if (!user) return
    identifyPlayer(user)
    this.session.sendOAuthTokenLogin(user.user_id, user.oauth_token, '')
  }

  private succeed(): void {
    const { owner } = this
    this.trustServer()
    laterSingletons.plazaCtrl.logged = true
    laterSingletons.plazaCtrl.keepToken()
    owner.toWork()
    mvc.send(EVT.LoginSuccess)
  }

  private fail(code: number, message: string): void {
    const { owner } = this
    this.trustServer()
    laterSingletons.plazaCtrl.logged = false
    if (code === ELoginErr.AccessTokenWrong && !this.owner.tokenRenewed) this.renewToken()
    else if (this.isReconnect && owner.numReconnect < MAX_RECONNECT_NUM) owner.toReconnect()
    else {
      owner.numReconnect = 0
      this.stop()
      this.refused = true
      // Allow another renewal, because the next login may be with another token.
      owner.tokenRenewed = false
      mvc.send(EVT.LoginError, withoutLinks(message))
    }
  }

  /**
   * Renews the token, and then continues the login. If the account service can't be reached, calls `otherwise` after a
   * pause. By default, `otherwise` tries the renewal again. If the service refuses a new token, ends the login.
   */
  private renewToken(otherwise = () => this.renewToken()): void {
    this.renewing = true
    this.cancelPatience()
    let cancelRetry = () => {}
    TOVI.Service.instance().renewToken({
      success: this.life.guard(() => this.renewed()),
      fail: this.life.guard(() => {
        reconnectWaiting.show(ReconnectSource.Plaza)
        void lookForServers()
        cancelRetry = this.life.after(RENEWAL_PAUSE, otherwise)
      }),
      refused: this.life.guard(() => {
        cancelRetry()
        this.renewalRefused()
      }),
    })
  }

  private renewed(): void {
    // Renew the token only once until a login succeeds. A server that refuses every token would otherwise be asked
    // without end.
    this.owner.tokenRenewed = true
    laterSingletons.plazaCtrl.loginType = gDef.LoginType.LOGIN_T_OAUTH_TOKEN
    this.goOn()
  }

  private goOn(): void {
    this.renewing = false
    if (this.owner.connected) this.login()
    else this.owner.toConnect(this.isReconnect)
  }

  private renewalRefused(): void {
    this.stop()
    reconnectWaiting.reclaimAlert()
    this.life.ask('授权信息错误，请重新启动游戏', { buttonMod: 2, notWhile: isInGame }, (agreed) => {
      if (agreed) TOVI.Service.instance().exit()
      else laterSingletons.logic.logout()
    })
  }

  /**
   * Ends the login and closes the connection. If the server closed the connection first, the app would take the
   * connection for lost and reconnect.
   */
  private stop(): void {
    this.cancelPatience()
    this.hangUp()
    reconnectWaiting.finish(ReconnectSource.Plaza)
  }
}

export class PReconnectState extends SessionState<PlazaSession> {
  private readonly reconnecting = new Reconnecting(
    {
      source: ReconnectSource.Plaza,
      line: this.owner,
      delay: (attempts) => (attempts === 0 ? 1 : 500),
      postponement: () => 1500,
      isPlayerAway: () => this.owner.isPlayerAway,
      isAlertUnwelcome: isInGame,
      attempt: () => this.owner.toConnect(true),
    },
    this.life,
  )

  override enter(): void {
    this.life.listen(this.session, {
      [SIG.sigConnectSuccess]: () => {
        this.owner.toConnect(true)
        reconnectWaiting.show(ReconnectSource.Plaza)
      },
    })
    this.reconnecting.start()
  }

  override handle(command: Command, ..._data: unknown[]): void {
    if (command === CMD.Reconnect) this.reconnecting.again()
  }
}
