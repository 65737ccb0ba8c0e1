import { apiErrorCode, type Reply } from './transport'

/** The codes of the HTTP layer's own failures: no connection, no reply in time, or an unreadable reply. */
export const TRANSPORT_FAILURES = [2, 3, 4, apiErrorCode.RequestFailed]

/**
 * Shown when the answer to a request is lost. It tells the player to look at his balances, because the server may have
 * carried out the request.
 */
export const UNCERTAIN_TEXT = '网络异常，结果请以实际到账为准'

/**
 * The text that tells the player about a failed request: the server's message, or `otherwise` if there is none.
 * `otherwise` also replaces messages of the HTTP layer, which players wouldn't understand.
 */
export const failureText = (code: number, message: string, otherwise = '登录失败，请稍后再试。'): string =>
  (!TRANSPORT_FAILURES.includes(code) && message) || otherwise

/**
 * Like `failureText`, but for a request that only reads data. Gives "" if the server has refused it without a message.
 */
export const refusalText = ({ code, msg }: Reply): string =>
  TRANSPORT_FAILURES.includes(code) ? '网络异常，请稍后重试' : msg
