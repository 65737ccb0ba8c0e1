import { clock } from '../../platform/base/clock'
import { nativeBridge } from '../../platform/host/bridge'
import { host } from '../../platform/host/host'
import { onLateNativeEvent } from '../bridge/native-events'
import type { Fields } from '../core/sdk-types'
import type { Vendor } from './vendors'

/** What a vendor's SDK answers. Further fields pass through to the caller. */
export interface NativeReply extends Fields {
  action?: string
  code?: number
  msg?: string
  /** Whose it is: all vendors answer under the same events. One without a name is for whoever waits. */
  plugin?: string
}

type Argument = string | number

const TEXT = 'Ljava/lang/String;'

/** What each kind of call returns, as a signature writes it. */
const RESULTS = { callStatic: 'V', callStaticString: TEXT, callStaticBool: 'Z' }

/** The way to one vendor's classes in the phone's app, and back. */
export class NativeBridge {
  /** Stops the one listener that an event has. */
  private readonly listening = new Map<string, () => void>()

  constructor(
    readonly plugin: string,
    readonly vendor: Vendor,
  ) {}

  callStatic(role: string, method: string, ...args: Argument[]): void {
    this.call('callStatic', role, method, args)
  }

  /** "" when there is no answer. */
  callStaticString(role: string, method: string): string {
    return String(this.call('callStaticString', role, method) ?? '')
  }

  /** False when there is no answer. */
  callStaticBool(role: string, method: string): boolean {
    return Boolean(this.call('callStaticBool', role, method))
  }

  /** Takes the place of the event's listener. The returned function ends this one only. */
  setNativeListener(event: string, listener: (reply: NativeReply) => void): () => void {
    this.listening.get(event)?.()
    const stop = onLateNativeEvent(event, (data) => {
      const reply = parseRecord(data)
      if (reply && this.isOwn(reply)) listener(reply)
    })
    this.listening.set(event, stop)
    return stop
  }

  /** Hears the first reply with this action, or null when the time is up. Comes before the call that is answered. */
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
      // A selector has a colon for each argument, and the signature is one.
      return nativeBridge()?.callStatic(
        type,
        isApple ? method + ':'.repeat(args.length + 1) : method,
        signature,
        ...args,
      )
    } catch {
      // Not the error: it may quote the arguments, in which there are keys and signed orders.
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
