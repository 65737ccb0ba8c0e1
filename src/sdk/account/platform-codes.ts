import { type HostFacts, host } from '../../platform/host/host'

type System = HostFacts['os']

const OS_TYPES: Partial<Record<System, number>> = { windows: 1, ios: 2, android: 3, openharmony: 5, ohos: 5 }
const OS_NAMES: Partial<Record<System, string>> = {
  openharmony: 'harmonyos',
  ohos: 'harmonyos',
  ios: 'ios',
  android: 'android',
}
const PLATFORMS: Partial<Record<HostFacts['platform'], string>> = {
  android: 'android',
  ios: 'ios',
  macos: 'ios',
  openharmony: 'harmonyos',
}
const BUILDS: Partial<Record<System, string>> = { ios: 'ipa', android: 'apk', windows: 'exe' }

export const getOsType = (): number => OS_TYPES[host.facts.os] ?? 0
export const getOsName = (): string => OS_NAMES[host.facts.os] ?? 'windows'
export const getPlatform = (): string => PLATFORMS[host.facts.platform] ?? 'pc'

/** In which form a new build of the app comes. */
export const buildFormat = (): string => BUILDS[host.facts.os] ?? ''

/** Milliseconds of a date and time in the device's zone. iOS only reads dates with slashes. */
export function getTime(text: unknown): number {
  if (typeof text !== 'string') return 0
  return Date.parse(host.facts.platform === 'ios' ? text.replaceAll('-', '/') : text)
}
