import { reportError } from '../../platform/base/errors'
import { resources } from '../../platform/engine/assets'
import { BRIDGE_EVENT_GET_APP_CONFIG } from './bridge-events'
import { askHost, callHarmony, isHarmony } from './host-calls'
import type { Fields, SdkConfig } from './sdk-types'

/**
 * Milliseconds to wait for the native app's configuration. After that, the app uses only the configuration in its own
 * package.
 */
const HOST_WAIT = 10000

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/**
 * Merges `overlay` into a copy of `base`. Records are merged key by key; any other value of `overlay` replaces the
 * value of `base`.
 */
export function mergeConfig(base: Fields, overlay: Fields): Fields {
  const merged = { ...base }
  for (const [key, value] of Object.entries(overlay)) {
    const own = base[key]
    merged[key] = isRecord(own) && isRecord(value) ? mergeConfig(own, value) : value
  }
  return merged
}

/** The packaged configuration, overlaid with that of the native app. */
export async function loadConfig(): Promise<SdkConfig> {
  const [base, text] = [await packagedConfig(), await hostConfig()]
  if (!text) return base
  try {
    return mergeConfig(base, JSON.parse(text))
  } catch {
    // Don't report the error itself: it would quote the text, which contains secrets.
    reportError(new Error('not JSON'), 'configuration of the host')
    return base
  }
}

async function packagedConfig(): Promise<SdkConfig> {
  try {
    const { json } = await resources.load('appconfig/appconfig', 'json')
    return json as SdkConfig
  } catch (error) {
    reportError(error, 'packaged configuration')
    return {}
  }
}

const hostConfig = async (): Promise<string | null> =>
  isHarmony() ? callHarmony('getAppConfig') : askHost(BRIDGE_EVENT_GET_APP_CONFIG, HOST_WAIT)
