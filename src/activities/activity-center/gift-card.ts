/** Milliseconds that the player must wait before he can try another gift card. This keeps him from guessing codes. */
const INTERVAL = 30000

/** Why the player can't redeem this gift card now, as a message to him; '' if he can try. */
export function objectionTo(code: string, password: string, sinceLastTry: number): string {
  if (sinceLastTry < INTERVAL) return `操作过于频繁，请${Math.ceil((INTERVAL - sinceLastTry) / 1000)}秒后尝试`
  if (!/^\w+$/.test(code)) return '请输入正确的卡号'
  return /^\w*$/.test(password) ? '' : '请输入正确的密码'
}
