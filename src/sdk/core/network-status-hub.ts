/*
 * Turns network changes from the native app or the page into one status shape and hands it to the
 * registered listeners. The first listener makes the hub subscribe to the source that suits the
 * platform, and the subscription leaves behind a release function that runs when the last listener
 * goes. Messages from the native app pass through readNetworkStatus first, and unreadable ones
 * reach nobody.
 */
import { guarded } from '../../platform/base/errors'
import { nativeBridge } from '../../platform/host/bridge'
import { HOST_EVENT, host, type Network } from '../../platform/host/host'
import { BRIDGE_EVENT_PLATFORM_NETCHANGE } from './bridge-events'
import { hasMessages, isHarmony } from './host-calls'
import { NetworkType } from './sdk-defs'
import type { Fields } from './sdk-types'

export interface NetworkStatus {
  isConnected: boolean
  networkType: string
}

export type NetworkListener = (status: NetworkStatus) => void

/** Reads the native app's message about the network. Returns null if the message can't be read. */
export function readNetworkStatus(message: string | null | undefined): NetworkStatus | null {
  try {
    const { isConnected, networkType } = (message ? JSON.parse(message) : {}) as Fields
    // Only the boolean true counts as connected: the text "true" gives false, and so does a
    // missing field.
    return {
      isConnected: isConnected === true,
      networkType: typeof networkType === 'string' ? networkType : NetworkType.network_unknown,
    }
  } catch {
    return null
  }
}

/** Tells its listeners when the network changes. Watches the network only while it has listeners. */
export class NetworkStatusHub {
  private static readonly only = new NetworkStatusHub()
  static instance = (): NetworkStatusHub => NetworkStatusHub.only

  private readonly listeners = new Set<NetworkListener>()
  /**
   * Not null exactly while a watch is active, even on HarmonyOS, where the release function does
   * nothing.
   */
  private release: (() => void) | null = null

  on(listener: NetworkListener): void {
    this.listeners.add(listener)
    // Subscribes for the first listener only. A second subscription would report every change
    // twice.
    this.release ??= this.watch()
  }

  off(listener: NetworkListener): void {
    this.listeners.delete(listener)
    if (this.listeners.size > 0) return
    this.release?.()
    this.release = null
  }

  notifyPlatform(status: NetworkStatus): void {
    // Loops over a copy, so listeners may add or remove listeners meanwhile; such changes count
    // from the next status on.
    for (const listener of [...this.listeners]) guarded('NetworkStatusHub listener', () => listener(status))
  }

  private watch(): () => void {
    // HarmonyOS doesn't report changes of the network, so there is nothing to listen to.
    if (isHarmony()) return () => {}
    if (hasMessages()) {
      const bridge = nativeBridge()
      const hear = (message: string) => {
        const status = readNetworkStatus(message)
        if (status) this.notifyPlatform(status)
      }
      bridge?.addListener(BRIDGE_EVENT_PLATFORM_NETCHANGE, hear)
      // Removal needs the same bridge and the same function that were registered, so both are held
      // in this closure.
      return () => bridge?.removeListener(BRIDGE_EVENT_PLATFORM_NETCHANGE, hear)
    }
    // The page's event separates only "none" from the rest, so wifi is reported as connected with
    // an unknown type.
    const hear = (network: Network) =>
      this.notifyPlatform(
        network === 'none'
          ? { isConnected: false, networkType: NetworkType.network_none }
          : { isConnected: true, networkType: NetworkType.network_unknown },
      )
    host.on(HOST_EVENT.network, hear)
    return () => host.off(HOST_EVENT.network, hear)
  }
}
