/** Milliseconds between two tries, so that cards can't be guessed at speed. */
const INTERVAL = 30000

/** Why the app doesn't send a gift card's code to the server; '' if it does. */
export function objectionTo(code: string, password: string, sinceLastTry: number): string {
  if (sinceLastTry < INTERVAL) return `操作过于频繁，请${Math.ceil((INTERVAL - sinceLastTry) / 1000)}秒后尝试`
  if (!/^\w+$/.test(code)) return '请输入正确的卡号'
  return /^\w*$/.test(password) ? '' : '请输入正确的密码'
}
