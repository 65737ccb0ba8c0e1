import { TOVI } from '../../sdk/core/service'
import { mayHaveMoved, refusesSignature } from '../../sdk/http/ending'
import { quillo, setTokenExpireTime } from '../../sdk/http/quillo'
import { laterSingletons } from '../core/later-singletons'
import { logger } from '../core/logger'
import { serverNow } from '../core/server-time'
import { Lifetime } from './lifetime'
import { lookForServers } from './moved-servers'
import { reconnectWaiting } from './reconnect-waiting'

/** The token is renewed this many milliseconds before it expires. */
const MARGIN = 600000

/**
 * When the server refuses the app's signature, the app looks for a new secret at most once in this many milliseconds.
 * Such a refusal hardly comes from a bad network, and the operator may publish the new secret a little later.
 */
const SECRET_SEARCH_EVERY = 10000

/**
 * Renews a player's token from his login to the lobby until his logout. If no new token can be had, sends him to the
 * login page.
 */
export class TokenKeeper {
  private readonly life = new Lifetime()
  /** Closes the alert which says that the login has expired; null while that alert isn't shown. */
  private withdrawNotice: (() => void) | null = null

  constructor() {
    quillo.renewToken = () => this.renew()
    quillo.onReply = (reply) => {
      if (refusesSignature(reply)) void lookForServers('web side', SECRET_SEARCH_EVERY)
      else if (mayHaveMoved(reply)) void lookForServers('web side')
    }
    this.life.add(() => Object.assign(quillo, { renewToken: null, onReply: null }))
  }

  /** Whether the account service has refused a new token. If so, an alert tells the player to log in again. */
  get isOver(): boolean {
    return this.withdrawNotice !== null
  }

  /** Renews a token that a server has refused. Resolves to true if there is a new token. */
  renew(): Promise<boolean> {
    return this.ask(() => true)
  }

  /** If the token expires soon, renews it before a server refuses a request. Returns whether the token expires soon. */
  renewIfEnding(): boolean {
    const isEnding = timeLeft() < MARGIN
    if (isEnding) this.ask(() => timeLeft() <= 0)
    return isEnding
  }

  /** Called when the lobby has accepted the token. Closes the alert which says that the login has expired. */
  accepted(): void {
    this.withdrawNotice?.()
    this.withdrawNotice = null
  }

  end(): void {
    this.life.end()
  }

  /**
   * Asks the account service for a new token. If the service refuses, and `isDead` says that the old token can't be
   * used any more, the player must log in again. If the service can't be reached, a later call tries again.
   */
  private ask(isDead: () => boolean): Promise<boolean> {
    // If the player has logged in on another device, don't renew the token, because the renewal could log him out
    // there.
    if (this.isOver || laterSingletons.logic.sentAway) return Promise.resolve(false)
    const sdk = TOVI.Service.instance()
    return new Promise((resolve) => {
      let isRenewed = false
      // After a logout, the SDK calls neither `success` nor `fail`. But a logout also ends `life`, which then resolves
      // this promise to false.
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
    // Close the user centre, because it would cover the alert, and because the player may not change the account any
    // more.
    sdk.closeUserCenterView()
    this.withdrawNotice = this.life.ask(
      '登录已过期，请重新登录',
      { notWhile: () => laterSingletons.roomCtrl.isInGame },
      () => {
        sdk.clearUserInfo()
        laterSingletons.logic.logout()
      },
    )
  }
}

function timeLeft(): number {
  const sdk = TOVI.Service.instance()
  return sdk.getTime(sdk.getUserInfo()?.oauth_token_expire) - serverNow()
}
