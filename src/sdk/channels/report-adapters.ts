import type { AnalyticsPlugin, CrashPlugin, Fields } from '../core/sdk-types'
import { Adapter } from './adapter'

const json = (value: unknown): string => (value ? JSON.stringify(value) : '')

/** Reports go out whether or not the vendor's SDK has said that it is ready. */
export class CrashAdapter extends Adapter implements CrashPlugin {
  protected readonly capability = 'crash'
  protected readonly role = 'CrashAdapter'

  setUserInfo(user: Fields): void {
    this.tell('staticSetUserInfo', json(user))
  }

  setTags(tags: Fields): void {
    this.tell('staticSetTags', json(tags))
  }

  reportEvent({ message, event_id, level, extra, tags, errorCode }: Fields): void {
    const allTags = errorCode ? Object.assign({}, tags, { 'error.code': errorCode }) : tags
    this.tell('staticSendEvent', String(message ?? event_id ?? ''), String(level ?? 'info'), json(extra), json(allTags))
  }
}

/** What can be done to a property of the player; an update names it by its place here, or by the native name. */
const USER_ACTIONS = ['set', 'setOnce', 'add', 'unset', 'delete', 'append', 'uniqAppend']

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

  logEventWithJsonString(name: string, fields: string): void {
    this.tell('staticLogEventWithJsonString', name, fields)
  }

  setShareProperties(properties: Fields): void {
    this.tell('staticSetSuperProperties', json(properties))
  }

  setUserProperties(update: Fields): void {
    this.tell('staticSetUserProperties', userAction(update), json(update))
  }

  getDistinctId(): string {
    return this.ask('staticGetDistinctId')
  }
}
