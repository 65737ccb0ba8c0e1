import { type HostFacts, host } from '../../platform/host/host'
import { timeOf } from '../http/calendar'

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

/** The file format in which a new build of the app comes. */
export const buildFormat = (): string => BUILDS[host.facts.os] ?? ''

/** Converts a date and time that a server has written to milliseconds. Returns 0 if the value isn't a text. */
export const getTime = (text: unknown): number => (typeof text === 'string' ? timeOf(text) : 0)
