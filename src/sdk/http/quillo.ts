import type { Reply } from './transport'

/**
 * The settings for requests to the operator's API, such as the user and his token. Each request reads them when it is
 * sent.
 */
export const quillo = {
  appid: '',
  appSecret: '',
  /** "prod", "prev" or a test stage. Decides which server is asked, and whether by HTTPS or by HTTP. */
  stage: '',
  userid: '',
  token: '',
  deviceid: '',
  domain: 'localhost',
  /** When the token expires, in milliseconds. After that, only requests that need no token are sent, such as logins. */
  tokenExpireTime: 0,
  requestTimeout: 6000,
  /** Renews the token. Resolves to true if the renewal has succeeded. Null while no player is logged in. */
  renewToken: null as (() => Promise<boolean>) | null,
  /**
   * Called with the reply to each request, or with a failure if no reply has come. Null while no player is logged in.
   */
  onReply: null as ((reply: Reply) => void) | null,
}

export const getAppSecret = (): string => quillo.appSecret
export const getStage = (): string => quillo.stage

export function setAppId(appid: string): void {
  quillo.appid = appid
}

export function setAppSecret(secret: string): void {
  quillo.appSecret = secret
}

export function setStage(stage: string): void {
  quillo.stage = stage
}

export function setUserId(userid: string): void {
  quillo.userid = userid
}

export function setToken(token: string): void {
  quillo.token = token
}

export function setDeviceId(deviceid: string): void {
  quillo.deviceid = deviceid
}

export function setHost(domain: string): void {
  quillo.domain = domain
}

export function setTokenExpireTime(time: number): void {
  quillo.tokenExpireTime = time
}

/** Does nothing, because the API doesn't need the game's id. */
export function setGameId(_gameId: string | number): void {}
