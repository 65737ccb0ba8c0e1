import { gDef } from '../../net/defs/g-def'
import { clock } from '../../platform/base/clock'
import type { UserRecord } from '../../sdk/core/sdk-types'
import { TOVI } from '../../sdk/core/service'
import * as api from '../../sdk/http'
import { define, server } from '../core/define'
import { logger } from '../core/logger'

/** Tells the signed HTTP API which app asks. */
export function identifyApp(): void {
  api.setAppId(String(define.AppId))
  api.setGameId(String(define.GameId))
  api.setStage(server.stage || 'test')
  const secret = api.getStage() === 'test' ? server.secret?.test : server.secret?.prod
  if (secret) api.setAppSecret(secret)
  else logger.error('[game->app] 头部签名公钥未配置')
}

/** Tells the signed HTTP API who asks. */
export function identifyPlayer(user: UserRecord): void {
  identifyApp()
  api.setToken(user.oauth_token)
  api.setUserId(String(user.user_id))
  api.setTokenExpireTime(TOVI.Service.instance().getTime(user.oauth_token_expire))
}

/** A token without a readable date counts as expired. */
export const isTokenExpired = (user: UserRecord | null): boolean =>
  !(clock.now() < TOVI.Service.instance().getTime(user?.oauth_token_expire))

/** So many milliseconds before its end a token is renewed. */
const TOKEN_MARGIN = 600000

/**
 * For a player who stays so long that his token runs out: no request is to meet its end. Whether it was due.
 * `onLoginOver` comes when the token is over and the server gives no other.
 */
export function renewEndingToken(onLoginOver: () => void): boolean {
  const sdk = TOVI.Service.instance()
  const isEnding = sdk.getTime(sdk.getUserInfo()?.oauth_token_expire) - clock.now() < TOKEN_MARGIN
  if (!isEnding) return false
  sdk.renewToken({
    success: ({ oauth_token_expire }) => api.setTokenExpireTime(sdk.getTime(oauth_token_expire)),
    fail: (code, message) => logger.warn('[game->app] 用户凭证续期失败', code, message),
    refused: () => isTokenExpired(sdk.getUserInfo()) && onLoginOver(),
  })
  return true
}

/** What lobby and rooms want to know of the client before its login. */
export const clientInfo = (adPlatform = '') => ({
  clientId: server.tree,
  clientVer: define.Version || '',
  clientType: gDef.ClientType.CLIENT_TYPE_MOBILE,
  deviceName: '',
  appId: define.AppId || 0,
  osname: TOVI.Service.instance().os(),
  tongdunriskinfo: '',
  channel: TOVI.Service.instance().channel(),
  adPlatform,
  adId: '',
})
