/*
 * Passes crash reports and analytics on to a vendor's native classes. Structured values travel as
 * JSON text, because the bridge takes only strings and numbers as arguments. These methods have no
 * callbacks, so a caller doesn't learn whether a report has arrived.
 */
import type { AnalyticsPlugin, CrashPlugin, Fields } from '../core/sdk-types'
import { Adapter } from './adapter'

/**
 * A missing value becomes "", but an empty object still becomes "{}".
 */
const json = (value: unknown): string => (value ? JSON.stringify(value) : '')

/** Sends crash reports at once. Doesn't wait until the vendor's SDK has reported that it is ready. */
export class CrashAdapter extends Adapter implements CrashPlugin {
  protected readonly capability = 'crash'
  protected readonly role = 'CrashAdapter'

  getSDKVersion(): string {
    return this.ask('staticGetSDKVersion')
  }

  setUserInfo(user: Fields): void {
    this.tell('staticSetUserInfo', json(user))
  }

  setTags(tags: Fields): void {
    this.tell('staticSetTags', json(tags))
  }

  /**
   * Keys and tags share one native method, so the native app can't tell them apart.
   */
  setCustomKeys(keys: Fields): void {
    this.setTags(keys)
  }

  /**
   * A string is itself the message and has no stack. An object without a message is sent as
   * String(error), and one without a stack sends "".
   */
  reportException(error: string | { message?: string; stack?: string }): void {
    const { message = String(error), stack = '' } = typeof error === 'string' ? {} : error
    this.tell('staticReportException', message, stack)
  }

  addBreadcrumb({ message = '', category = '', level = 'info' }: Partial<Record<string, string>>): void {
    this.tell('staticAddBreadcrumb', message, category, level)
  }

  reportEvent({ message, event_id, level, extra, tags, errorCode }: Fields): void {
    // The code is merged last, so it wins over a tag that is already named "error.code". Merging
    // into a new object leaves the caller's `tags` unchanged.
    const allTags = errorCode ? Object.assign({}, tags, { 'error.code': errorCode }) : tags
    this.tell('staticSendEvent', String(message ?? event_id ?? ''), String(level ?? 'info'), json(extra), json(allTags))
  }
}

/**
 * What an update can do with a property of the player in the analytics. The `action` of an update is an index in this
 * list, or a native name such as "user_set".
 */
const USER_ACTIONS = ['set', 'setOnce', 'add', 'unset', 'delete', 'append', 'uniqAppend']

/**
 * A missing action counts as index 0 and gives "user_set", and "2" gives "user_add". "user_append"
 * isn't a number, so it is returned as it is. The number 99 is outside the list and falls back to
 * "user_set".
 */
function userAction({ action }: Fields): string {
  const known = USER_ACTIONS[Number(action ?? 0)]
  if (known) return `user_${known}`
  return typeof action === 'string' ? action : 'user_set'
}

export class AnalyticsAdapter extends Adapter implements AnalyticsPlugin {
  protected readonly capability = 'analytics'
  protected readonly role = 'AnalyticsAdapter'

  login(userId: string): void {
    this.tell('staticLogin', userId)
  }

  logout(): void {
    this.tell('staticLogout')
  }

  logEvent(name: string, properties: Fields): void {
    this.tell('staticLogEvent', name, json(properties))
  }

  /**
   * `fields` is JSON text already. Passing it through `json` would quote it a second time.
   */
  logEventWithJsonString(name: string, fields: string): void {
    this.tell('staticLogEventWithJsonString', name, fields)
  }

  logEventInstanceId(event: { instanceId: string; eventId: string; data: Fields }): void {
    this.tell('staticLogEventInstance', event.instanceId, event.eventId, json(event.data))
  }

  logEventInstanceIdWithJsonString(event: { instanceId: string; eventId: string; dataStr: string }): void {
    this.tell('staticLogEventInstanceWithJsonString', event.instanceId, event.eventId, event.dataStr)
  }

  updateEvent(event: { eventId: string; trackId: string; data: Fields }): void {
    this.tell('staticUpdateEvent', event.eventId, event.trackId, json(event.data))
  }

  setDynamicSuperProperties(properties: Fields): void {
    this.tell('staticSetDynamicSuperProperties', json(properties))
  }

  setShareProperties(properties: Fields): void {
    this.tell('staticSetSuperProperties', json(properties))
  }

  /**
   * The JSON holds the whole update, including its `action`.
   */
  setUserProperties(update: Fields): void {
    this.tell('staticSetUserProperties', userAction(update), json(update))
  }

  getDistinctId(): string {
    console.info('[ThinkingData] getDistinctId is called')
    return this.ask('staticGetDistinctId')
  }
}
