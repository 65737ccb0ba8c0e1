import { clock } from '../../platform/base/clock'
import { nativeBridge } from '../../platform/host/bridge'
import { host } from '../../platform/host/host'

export const isHarmony = (): boolean => host.facts.platform === 'openharmony'

/** A phone's app that answers by messages: the synchronous calls of HarmonyOS are a way of their own. */
export const hasMessages = (): boolean => nativeBridge() !== null && !isHarmony()

/**
 * Asks the phone's app; the answer comes under the name of the question. Null when it doesn't answer in
 * time. Answers carry no number, so the first one ends every question that waits under its name.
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

/** Calls the app of a HarmonyOS phone. "" when it answers nothing, null when the call fails. */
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
