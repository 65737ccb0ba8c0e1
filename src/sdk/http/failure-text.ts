import { apiErrorCode } from './request'
import type { Reply } from './transport'

/** Failures of which the server knows nothing: no way to it, no answer in time, or no readable one. */
export const ON_THE_WAY = [2, 3, 4, apiErrorCode.RequestFailed]

/** The server may have carried it out; balances tell by themselves. */
export const UNCERTAIN_TEXT = '网络异常，结果请以实际到账为准'

/** Why a request failed, in the server's words. Those of the HTTP layer are not meant for players. */
export const failureText = (code: number, message: string, otherwise = '登录失败，请稍后再试。'): string =>
  (!ON_THE_WAY.includes(code) && message) || otherwise

/** The same for a request that changes nothing. The server may refuse it without a word. */
export const refusalText = ({ code, msg }: Reply): string => (ON_THE_WAY.includes(code) ? '网络异常，请稍后重试' : msg)
