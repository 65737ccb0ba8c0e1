import { TOVI } from '../../sdk/core/service'
import { mayHaveMoved } from '../../sdk/http/ending'
import { quillo, setTokenExpireTime } from '../../sdk/http/quillo'
import { late } from '../core/late'
import { logger } from '../core/logger'
import { serverNow } from '../core/server-time'
import { Lifetime } from './lifetime'
import { lookForServers } from './moved-servers'
import { reconnectWaiting } from './reconnect-waiting'

/** So many milliseconds before its end a token is renewed. */
const MARGIN = 600000

/** Keeps one player's token alive from his login to the lobby until he leaves. Without one he is sent to log in. */
export class TokenKeeper {
  private readonly life = new Lifetime()
  private withdrawNotice: (() => void) | null = null

  constructor() {
    quillo.renewToken = () => this.renew()
    quillo.hearReply = (reply) => {
      if (mayHaveMoved(reply)) void lookForServers('web side')
    }
    this.life.add(() => Object.assign(quillo, { renewToken: null, hearReply: null }))
  }

  /** The server has given no other token, and the player is being told. */
  get isOver(): boolean {
    return this.withdrawNotice !== null
  }

  /** For a token that a server has refused. Answers whether there is a new one. */
  renew(): Promise<boolean> {
    return this.ask(() => true)
  }

  /** For a player who stays so long that his token runs out: no request is to meet its end. Whether it was due. */
  renewIfEnding(): boolean {
    const isEnding = timeLeft() < MARGIN
    if (isEnding) this.ask(() => timeLeft() <= 0)
    return isEnding
  }

  /** The lobby has taken the token, so the login isn't over after all. */
  accepted(): void {
    this.withdrawNotice?.()
    this.withdrawNotice = null
  }

  end(): void {
    this.life.end()
  }

  /** A server that can't be reached ends no login: the next refusal asks again. */
  private ask(isDead: () => boolean): Promise<boolean> {
    // A renewal could take the token from the device that has the account now.
    if (this.isOver || late.logic.sentAway) return Promise.resolve(false)
    const sdk = TOVI.Service.instance()
    return new Promise((resolve) => {
      let isRenewed = false
      // After a logout the SDK says nothing more, and who waits must hear a no.
      const answer = this.life.add(() => resolve(isRenewed))
      sdk.renewToken({
        success: ({ oauth_token_expire }) => {
          setTokenExpireTime(sdk.getTime(oauth_token_expire))
          isRenewed = true
          answer()
        },
        fail: (code, message) => {
          logger.warn('[game->app] 用户凭证续期失败', code, message)
          answer()
        },
        refused: () => isDead() && this.sendToLogin(),
      })
    })
  }

  private sendToLogin(): void {
    if (this.isOver) return
    const sdk = TOVI.Service.instance()
    reconnectWaiting.reclaimAlert()
    // It would hide the alert, and the account is no longer his to change.
    sdk.closeUserCenterView()
    this.withdrawNotice = this.life.ask('登录已过期，请重新登录', { notWhile: () => late.roomCtrl.isInGame }, () => {
      sdk.clearUserInfo()
      late.logic.logout()
    })
  }
}

function timeLeft(): number {
  const sdk = TOVI.Service.instance()
  return sdk.getTime(sdk.getUserInfo()?.oauth_token_expire) - serverNow()
}
