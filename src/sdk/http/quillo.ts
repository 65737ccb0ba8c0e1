import type { Reply } from './transport'

/** What every request of the operator's API reads when it is sent. */
export const quillo = {
  appid: '',
  appSecret: '',
  /** "prod", "prev" or a test stage; decides the server's name and whether the line is encrypted. */
  stage: '',
  userid: '',
  token: '',
  deviceid: '',
  domain: 'localhost',
  /** Milliseconds since the epoch. Once it has passed, only logins and the like are sent. */
  tokenExpireTime: 0,
  requestTimeout: 6000,
  /** Gets a new token, and answers whether it has. Each login puts its own here, and takes it away when it ends. */
  renewToken: null as (() => Promise<boolean>) | null,
  /** Hears each reply, or why there is none. Set and taken away with `renewToken`. */
  hearReply: null as ((reply: Reply) => void) | null,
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

/** The API doesn't ask for the game. */
export function setGameId(_gameId: string | number): void {}
