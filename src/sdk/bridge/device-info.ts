import { random } from '../../platform/base/random'
import { storage } from '../../platform/engine/storage'
import { host } from '../../platform/host/host'
import { md5Hex } from '../../platform/io/digest'
import { getOsName, getOsType } from '../account/platform-codes'
import { sdk } from '../core/ports'
import { getStage } from '../http/quillo'

/** What the server is told about a device before it gives out a device id. */
export interface DeviceInfo {
  uuid?: string
  device_sign?: string
  [field: string]: unknown
}

const SIGN_UUID = 'tovi_device_sign_uuid'

/** Signs the uuid, so that the server can tell that the uuid comes from this app. The server has the same salts. */
export function deviceSign(uuid: string): string {
  const { prod = '', test = '' } = (sdk.core.config.deviceSalts ?? {}) as { prod?: string; test?: string }
  return md5Hex(`uuid:${uuid}salt:${getStage() === 'prod' ? prod : test}`)
}

const digit = (count: number, from = 0): string => Math.floor(from + random() * count).toString(16)

const newUuid = (): string =>
  'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) => (place === 'x' ? digit(16) : digit(4, 8)))

/** The uuid of this browser, which is created once and then stored. */
function signUuid(): string {
  const known = storage.get(SIGN_UUID)
  if (known) return known
  const uuid = newUuid()
  try {
    storage.set(SIGN_UUID, uuid)
  } catch (error) {
    console.warn('ToviBridge.getDeviceInfo: the device sign can only be kept for this run', error)
  }
  return uuid
}

/**
 * The browsers by their marks in the user agent. The first match counts, because browsers also name others that they
 * resemble: Edge says "Chrome" too.
 */
const BROWSERS: [mark: RegExp, name: string, version: RegExp][] = [
  [/Edg\//, 'Edge', /Edg\/([\d.]+)/],
  [/Chrome\//, 'Chrome', /Chrome\/([\d.]+)/],
  [/Firefox\//, 'Firefox', /Firefox\/([\d.]+)/],
  [/^(?!.*Chrome).*Safari\//, 'Safari', /Version\/([\d.]+)/],
]

const SYSTEMS: [mark: RegExp, name: string][] = [
  [/Windows/, 'Windows'],
  [/Mac OS X/, 'macOS'],
  [/^(?!.*Android).*Linux/, 'Linux'],
  [/Android/, 'Android'],
  [/iPhone|iPad/, 'iOS'],
]

export function browserName(agent: string): string {
  const known = BROWSERS.find(([mark]) => mark.test(agent))
  if (!known) return 'Unknown'
  const [, name, version] = known
  return [name, version.exec(agent)?.[1]].filter(Boolean).join(' ')
}

export const systemName = (agent: string): string => SYSTEMS.find(([mark]) => mark.test(agent))?.[1] ?? 'Unknown'

/** The server's code for Windows, also sent for systems that have no code. */
const WINDOWS = 1

export function browserDeviceInfo(): DeviceInfo {
  const { osVersion, userAgent, screen } = host.facts
  const uuid = signUuid()
  return {
    device_sign: deviceSign(uuid),
    os_type: getOsType() || WINDOWS,
    os_name: getOsName(),
    os_version: osVersion,
    device_name: browserName(userAgent),
    device_brand: 'Web',
    device_model: userAgent ? `${systemName(userAgent)} / ${browserName(userAgent)}` : 'Web',
    uuid,
    display_info: screen.width ? `${screen.width}x${screen.height}@${globalThis.devicePixelRatio || 1}` : '',
    ...(host.network !== 'unknown' && { connectivity_wifi: host.network !== 'none' }),
  }
}
