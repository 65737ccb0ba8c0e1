import { gDef } from '../../net/defs/g-def'
import type { UserRecord } from '../../sdk/core/sdk-types'
import { TOVI } from '../../sdk/core/service'
import * as api from '../../sdk/http'
import { define, server } from '../core/define'
import { logger } from '../core/logger'
import { serverNow } from '../core/server-time'

/** Tells the signed HTTP API which app sends the requests. */
export function identifyApp(): void {
  api.setAppId(String(define.AppId))
  api.setGameId(String(define.GameId))
  api.setStage(server.stage || 'test')
  const secret = api.getStage() === 'test' ? server.secret?.test : server.secret?.prod
  if (secret) api.setAppSecret(secret)
  else logger.error('[game->app] 头部签名公钥未配置')
}

/** Tells the signed HTTP API which player sends the requests. */
export function identifyPlayer(user: UserRecord): void {
  identifyApp()
  api.setToken(user.oauth_token)
  api.setUserId(String(user.user_id))
  api.setTokenExpireTime(TOVI.Service.instance().getTime(user.oauth_token_expire))
}

/** A token without a readable date counts as expired. */
export const isTokenExpired = (user: UserRecord | null): boolean =>
  !(serverNow() < TOVI.Service.instance().getTime(user?.oauth_token_expire))

/** The data about this client that the app sends to the lobby or to a room before the login. */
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
