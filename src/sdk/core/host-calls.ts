import { clock } from '../../platform/base/clock'
import { nativeBridge } from '../../platform/host/bridge'
import { host } from '../../platform/host/host'

export const isHarmony = (): boolean => host.facts.platform === 'openharmony'

/**
 * Whether there is a native app that answers messages. On HarmonyOS the native app is called directly instead
 * (`callHarmony`).
 */
export const hasMessages = (): boolean => nativeBridge() !== null && !isHarmony()

/**
 * Sends a message to the native app and gives its answer; null when none comes within `wait` milliseconds. An answer
 * carries only the message's name, so if several messages of this name wait, all of them get the same answer.
 */
export function askHost(name: string, wait: number, data?: string): Promise<string | null> {
  const bridge = nativeBridge()
  if (!bridge) return Promise.resolve(null)
  return new Promise((resolve) => {
    const finish = (reply: string | null) => {
      clock.clearTimeout(timer)
      bridge.removeListener(name, hear)
      resolve(reply)
    }
    const hear = (reply?: string | null) => finish(reply ?? '')
    const timer = clock.setTimeout(() => finish(null), wait)
    bridge.addListener(name, hear)
    bridge.dispatch(name, data)
  })
}

/** Calls the native app on HarmonyOS. Returns "" if the native app returns nothing, and null if the call fails. */
export function callHarmony(operation: string, data = ''): string | null {
  try {
    const bridge = nativeBridge()
    if (!bridge) throw new Error('no host')
    return String(bridge.callStatic('entry/src/main/ets/ToviBridge', `entry/${operation}`, data, true) ?? '')
  } catch (error) {
    console.warn(`host call ${operation} failed`, error)
    return null
  }
}
