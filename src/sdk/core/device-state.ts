/*
 * Reads the battery and network state, by direct calls on HarmonyOS and by other means elsewhere.
 * Missing answers become fixed defaults, so callers don't have to handle null.
 */
import { host } from '../../platform/host/host'
import { BRIDGE_EVENT_GET_BATTERY_INFO } from './bridge-events'
import { askHost, callHarmony, hasMessages, isHarmony } from './host-calls'
import { NetworkType } from './sdk-defs'
import type { Fields } from './sdk-types'

const BATTERY_WAIT = 2000

export interface BatteryInfo {
  /** Percent. */
  level: number
  isCharging: boolean
}

/**
 * Bad input doesn't throw. A level of 130 becomes 100, -5 becomes 0 and 41.6 becomes 42; missing
 * text, invalid JSON or a level that isn't a number gives 0.
 */
export function readBatteryInfo(text: string | null): BatteryInfo {
  try {
    const { level, isCharging } = (text ? JSON.parse(text) : {}) as Fields
    const percent = Number(level)
    return {
      level: Number.isFinite(percent) ? Math.round(Math.min(100, Math.max(0, percent))) : 0,
      isCharging: String(isCharging) === 'true',
    }
  } catch {
    return { level: 0, isCharging: false }
  }
}

export async function batteryInfo(): Promise<BatteryInfo> {
  if (isHarmony()) return readBatteryInfo(callHarmony('getBatteryInfo'))
  const reply = hasMessages() ? await askHost(BRIDGE_EVENT_GET_BATTERY_INFO, BATTERY_WAIT) : null
  // No reply counts as a full battery here, unlike on HarmonyOS, where missing text gives level 0.
  return reply === null ? { level: 100, isCharging: false } : readBatteryInfo(reply)
}

/** Whether the device has a network. If the host can't tell, the answer is true. */
export function isConnected(): boolean {
  if (!isHarmony()) return host.network !== 'none'
  const answer = callHarmony('isNetworkConnected')
  return !answer || answer === 'true'
}

export const networkType = (): NetworkType => (isConnected() ? NetworkType.network_wifi : NetworkType.network_none)
