import { apiErrorCode } from './request'

/** Failures of which the server knows nothing: no way to it, no answer in time, or no readable one. */
export const ON_THE_WAY = [2, 3, 4, apiErrorCode.RequestFailed]

/** Why a request failed, in the server's words. Those of the HTTP layer are not meant for players. */
export const failureText = (code: number, message: string, otherwise = '登录失败，请稍后再试。'): string =>
  (!ON_THE_WAY.includes(code) && message) || otherwise
