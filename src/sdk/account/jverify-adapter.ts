import { clock } from '../../platform/base/clock'
import { nativeBridge } from '../../platform/host/bridge'
import { host } from '../../platform/host/host'
import { onNativeEvent } from '../bridge/native-events'
import { ErrorCode } from '../core/sdk-defs'
import type { Callbacks, Fields } from '../core/sdk-types'

interface Reply {
  action: string
  success: boolean
  token?: string
  operator?: string
  reason?: string
  code?: number
  msg?: string
}

export interface Verified {
  token?: string
  operator?: string
  /** True if the native app continues the login by itself. Then the result has no token. */
  extension?: true
}

const ANDROID_CLASS = 'com/qzgame/ozna/jverification/VerificationAdapter'
const APPLE_CLASS = 'PluginJVerificationAdapter'

/**
 * Waits for a message of the native app that `read` accepts, and resolves to the result of `read`. Resolves to null if
 * no such message comes within `limitMs`.
 */
export function listenNativeOnce<T>(
  event: string,
  read: (data: string) => T | null,
  limitMs: number,
): Promise<T | null> {
  return new Promise((resolve) => {
    const finish = (reply: T | null) => {
      clock.clearTimeout(timer)
      stop()
      resolve(reply)
    }
    const timer = clock.setTimeout(() => finish(null), limitMs)
    const stop = onNativeEvent(event, (data) => {
      const reply = read(data)
      if (reply) finish(reply)
    })
  })
}

const readReply = (action: string) => (data: string) => {
  try {
    const reply = JSON.parse(data) as Reply | null
    return reply?.action === action ? reply : null
  } catch {
    return null
  }
}

/** Calls a method of the native app's class for one-click logins. Returns undefined if the call fails. */
function callStatic(method: string, signature: string, ...args: unknown[]): unknown {
  try {
    const isApple = ['ios', 'macos'].includes(host.facts.platform)
    // On Apple's systems a method's name ends with a colon for each argument, and `signature` counts as an argument.
    const [type, name] = isApple ? [APPLE_CLASS, method + ':'.repeat(args.length + 1)] : [ANDROID_CLASS, method]
    return nativeBridge()?.callStatic(type, name, signature, ...args)
  } catch (error) {
    console.warn(`jverification ${method} failed`, error)
    return undefined
  }
}

/** Verifies the phone's number at its carrier, through the native app. */
export class JVerifyAdapter {
  private ready = false
  private readonly pending = new Set<string>()

  async init(params: Fields): Promise<void> {
    if (this.ready || this.pending.has('init')) return
    const reply = await this.ask('init', 15000, 'staticInit', '(Ljava/lang/String;)V', JSON.stringify(params))
    if (reply?.success) this.ready = true
  }

  isInited(): boolean {
    return this.ready
  }

  isSupportVerify(): boolean {
    return Boolean(callStatic('staticIsSupportVerify', '()Z'))
  }

  /** Opens the carrier's page, on which the player agrees to log in with his phone number. */
  async verify({ success, fail }: Callbacks<Verified>): Promise<void> {
    if (!this.ready) return fail(ErrorCode.AUTH_LOGIN_FAILED, 'please init sdk first')
    if (this.pending.has('verify')) return fail(ErrorCode.AUTH_LOGIN_FAILED, 'verify already in progress')
    const reply = await this.ask('verify', 20000, 'staticVerify', '()V')
    if (!reply) fail(ErrorCode.AUTH_LOGIN_TIMEOUT, 'verify timeout')
    else if (reply.success) success({ token: reply.token, operator: reply.operator })
    else if (reply.reason === 'extension') success({ extension: true })
    else if (reply.reason === 'cancel') fail(ErrorCode.AUTH_LOGIN_CANCEL, reply.msg || 'cancel')
    else fail(ErrorCode.AUTH_LOGIN_FAILED, reply.msg || 'verify failed')
  }

  private async ask(action: string, limitMs: number, method: string, signature: string, ...args: unknown[]) {
    this.pending.add(action)
    const answer = listenNativeOnce(`jverification_${action}`, readReply(action), limitMs)
    callStatic(method, signature, ...args)
    const reply = await answer
    this.pending.delete(action)
    return reply
  }
}
