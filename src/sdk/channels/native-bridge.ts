import { clock } from '../../platform/base/clock'
import { nativeBridge } from '../../platform/host/bridge'
import { host } from '../../platform/host/host'
import { onLateNativeEvent } from '../bridge/native-events'
import type { Fields } from '../core/sdk-types'
import type { Vendor } from './vendors'

/** A reply of a vendor's SDK. Further fields are passed on to the caller. */
export interface NativeReply extends Fields {
  action?: string
  code?: number
  msg?: string
  /**
   * The name of the plug-in that replies. All vendors use the same events, so each plug-in ignores replies with another
   * name. A reply without a name is for every plug-in.
   */
  plugin?: string
}

type Argument = string | number

const TEXT = 'Ljava/lang/String;'

/** The type that each kind of call returns, as in a Java signature: V for nothing, Z for a boolean. */
const RESULTS = { callStatic: 'V', callStaticString: TEXT, callStaticBool: 'Z' }

/** Calls the classes of one vendor in the native app, and receives their replies. */
export class NativeBridge {
  /** The functions that remove the listeners, by event. An event has one listener at most. */
  private readonly listening = new Map<string, () => void>()

  constructor(
    readonly plugin: string,
    readonly vendor: Vendor,
  ) {}

  callStatic(role: string, method: string, ...args: Argument[]): void {
    this.call('callStatic', role, method, args)
  }

  /** Returns "" when the call fails or has no result. */
  callStaticString(role: string, method: string): string {
    return String(this.call('callStaticString', role, method) ?? '')
  }

  /** Returns false when the call fails or has no result. */
  callStaticBool(role: string, method: string): boolean {
    return Boolean(this.call('callStaticBool', role, method))
  }

  /**
   * Sets the listener for an event. An event has only one listener, so the earlier listener is removed. The returned
   * function removes `listener`, unless a later listener has already replaced it.
   */
  setNativeListener(event: string, listener: (reply: NativeReply) => void): () => void {
    this.listening.get(event)?.()
    const stop = onLateNativeEvent(event, (data) => {
      const reply = parseRecord(data)
      if (reply && this.isOwn(reply)) listener(reply)
    })
    this.listening.set(event, stop)
    return stop
  }

  /**
   * Calls `hear` with the first reply that has this action, or with null after `limitMs`. Call this before the method
   * that causes the reply.
   */
  waitNativeReply(event: string, action: string, limitMs: number, hear: (reply: NativeReply | null) => void): void {
    const finish = (reply: NativeReply | null) => {
      clock.clearTimeout(timer)
      stop()
      hear(reply)
    }
    const timer = clock.setTimeout(() => finish(null), limitMs)
    const stop = this.setNativeListener(event, (reply) => reply.action === action && finish(reply))
  }

  private isOwn({ plugin }: NativeReply): boolean {
    return !plugin || String(plugin).toLowerCase() === this.plugin
  }

  private call(kind: keyof typeof RESULTS, role: string, method: string, args: Argument[] = []): unknown {
    const { folder = this.plugin, applePrefix, logLevel = 'error', logTag = 'NativeBridge' } = this.vendor
    const signature = `(${args.map((each) => (typeof each === 'number' ? 'I' : TEXT)).join('')})${RESULTS[kind]}`
    const isApple = applePrefix && ['ios', 'macos'].includes(host.facts.platform)
    const type = isApple ? applePrefix + role : `com/qzgame/ozna/${folder}/${role}`
    try {
      // On Apple's systems a method's name ends with a colon for each argument, and `signature` counts as an argument.
      return nativeBridge()?.callStatic(
        type,
        isApple ? method + ':'.repeat(args.length + 1) : method,
        signature,
        ...args,
      )
    } catch {
      // Don't log the error: it may quote the arguments, which contain keys and signed payments.
      console[logLevel](`[${logTag}] ${kind} ${type}.${method} failed`)
      return undefined
    }
  }
}

export function parseRecord(text: string): Fields | null {
  try {
    const value = JSON.parse(text)
    return typeof value === 'object' ? value : null
  } catch {
    return null
  }
}
