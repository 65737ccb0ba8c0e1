/*
 * Passes analytics and crash data on to the started plug-ins that have the matching capability.
 * Analytics events logged before such a plug-in runs wait in a module-wide list, which
 * flushPendingAnalyticsEvents empties once one has started. Properties, users, tags and crash
 * events have no such list: without a started plug-in they go nowhere.
 */
import { guarded } from '../../platform/base/errors'
import { getPluginByCapability } from './plugins'
import type { AnalyticsPlugin, Fields } from './sdk-types'

interface WaitingEvent {
  name: string
  json: string
}

/** How many events are kept until the first analytics plug-in starts. Further events are lost. */
const WAITING_CAP = 100

let waiting: WaitingEvent[] = []

function dispatch({ name, json }: WaitingEvent, plugins: readonly AnalyticsPlugin[]): void {
  // Each call is guarded on its own, so a plug-in that throws doesn't keep the event from the
  // plug-ins after it.
  for (const plugin of plugins) guarded(`analytics ${name}`, () => plugin.logEventWithJsonString(name, json))
}

export function logEventWithJsonString(name: string, json: string): void {
  const plugins = getPluginByCapability('analytics')
  // Once a plug-in runs, events bypass the list. Flush right after the first start, or new events
  // overtake the waiting ones.
  if (plugins.length > 0) dispatch({ name, json }, plugins)
  else if (waiting.length < WAITING_CAP) waiting.push({ name, json })
  else console.warn(`analytics buffer is full (${WAITING_CAP}), dropped: ${name}`)
}

/** Sends one analytics event; absent fields are left out. */
export const sendEvent = (name: string, fields: Fields = {}): void =>
  logEventWithJsonString(name, JSON.stringify(fields))

export function flushPendingAnalyticsEvents(): void {
  const plugins = getPluginByCapability('analytics')
  if (plugins.length === 0) return
  const events = waiting
  // Emptied before sending, so a flush after a second plug-in starts doesn't send the same events
  // again.
  waiting = []
  for (const event of events) dispatch(event, plugins)
}

export function setUserProperties(record: Fields): void {
  for (const plugin of getPluginByCapability('analytics')) plugin.setUserProperties(record)
}

export function setShareProperties(record: Fields): void {
  for (const plugin of getPluginByCapability('analytics')) plugin.setShareProperties(record)
}

export function sendCrashEvent(record: Fields): void {
  for (const plugin of getPluginByCapability('crash')) plugin.reportEvent(record)
}

export function setCrashUser(record: Fields): void {
  for (const plugin of getPluginByCapability('crash')) plugin.setUserInfo(record)
}

export function setCrashTags(record: Fields): void {
  for (const plugin of getPluginByCapability('crash')) plugin.setTags(record)
}
