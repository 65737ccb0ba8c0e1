import { logger } from '../../framework/core/logger'
import { mySelf } from '../../framework/managers/my-self'
import { mvc } from '../../net/core/mvc'
import { gDef } from '../../net/defs/g-def'
import { clock, type TimerId } from '../../platform/base/clock'
import { AppConfigMgr } from '../common/app-config-mgr'
import { UIEvents } from '../common/ui-events'

/** A short broadcast of the lobby. */
export interface PlazaMessage {
  msgType: number
  flag: number
  /** The text; for the login of a VIP, JSON with `{ userId, level, nickname }`. */
  strMsg: string
}

const { MSG_FLAG_SHOW_SCROLLER, MSG_FLAG_SHOW_CHANNEL } = gDef
const { MSG_TYPE_SYSTEM, MSG_TYPE_ARISTOCRAT_LOGIN } = gDef.MessageType
const TYPE_NAMES: Record<number, string> = {
  [MSG_TYPE_SYSTEM]: 'SYSTEM',
  [MSG_TYPE_ARISTOCRAT_LOGIN]: 'ARISTOCRAT_LOGIN',
}

/**
 * The marquees wait this many milliseconds after the hall has opened. Otherwise the player would miss the beginning of
 * the first message.
 */
const HALL_READY_DELAY = 1000

const has = (flags: number, flag: number) => (flags & flag) === flag

function isOwnLogin({ msgType, strMsg }: PlazaMessage): boolean {
  if (msgType !== MSG_TYPE_ARISTOCRAT_LOGIN) return false
  try {
    return JSON.parse(strMsg)?.userId === mySelf.UID
  } catch {
    return false
  }
}

/** Collects the lobby's messages for the hall's marquees, in a queue for each type. */
export class PlazaMessageMgr {
  private static _instance: PlazaMessageMgr | undefined

  static get instance(): PlazaMessageMgr {
    PlazaMessageMgr._instance ??= new PlazaMessageMgr()
    return PlazaMessageMgr._instance
  }

  private readonly queues = new Map<number, PlazaMessage[]>()
  private pending: PlazaMessage[] = []
  private queued = 0
  private initialised = false
  private hallReady = false
  private start: TimerId = 0

  insertPlazaMsg(message: PlazaMessage): void {
    if (this.isShowPlazaMessage(message.msgType, message.flag)) this.onGetFloatMsg(message)
  }

  /**
   * Holds messages back until the hall is open. If the message about the player's own login comes before that, drops
   * this message, because `setHallReady` announces the login.
   */
  onGetFloatMsg(message: PlazaMessage): void {
    if (this.hallReady) this.queue(message)
    else if (!isOwnLogin(message)) this.pending.push(message)
  }

  /**
   * Called when the hall opens or closes. When the hall opens for the first time after a login, the player's own login
   * is announced, and then the messages that were held back. When the hall opens again later, the messages that came
   * while it was closed aren't shown.
   */
  setHallReady(ready: boolean): void {
    if (!ready) {
      this.clean()
      return
    }
    this.hallReady = true
    if (this.initialised) return
    this.initialised = true
    const first = [...this.ownLogin(), ...this.pending]
    this.start = clock.setTimeout(() => {
      this.pending = []
      for (const message of first) this.queue(message)
    }, HALL_READY_DELAY)
  }

  clean(): void {
    clock.clearTimeout(this.start)
    this.hallReady = false
    this.pending = []
    this.clearAllQueues()
  }

  /** Called at the logout, so that `setHallReady` makes its announcements again for the next player. */
  release(): void {
    this.clean()
    this.initialised = false
  }

  private queue(message: PlazaMessage): void {
    const queue = this.queues.get(message.msgType)
    if (queue) queue.push(message)
    else this.queues.set(message.msgType, [message])
    this.queued++
    mvc.send(UIEvents.EVENT_PLAZA_MESSAGE, message)
  }

  private ownLogin(): PlazaMessage[] {
    const scheme = AppConfigMgr.instance.getAppConfig().aristocratSchemeId ?? 0
    const { level, isFrozen } = mySelf.getAristocratInfoById(scheme) ?? { level: 0 }
    if (isFrozen || !this.getMarqueeCfg(level)) return []
    const strMsg = JSON.stringify({ userId: mySelf.UID, level, nickname: mySelf.name })
    return [{ msgType: MSG_TYPE_ARISTOCRAT_LOGIN, flag: MSG_FLAG_SHOW_SCROLLER, strMsg }]
  }

  next(type: number): PlazaMessage | undefined {
    return this.queues.get(type)?.shift()
  }
  nextSystemMessage(): PlazaMessage | undefined {
    return this.next(MSG_TYPE_SYSTEM)
  }
  nextAristocratMessage(): PlazaMessage | undefined {
    return this.next(MSG_TYPE_ARISTOCRAT_LOGIN)
  }
  getMessages(type: number, count = Number.POSITIVE_INFINITY): PlazaMessage[] {
    return this.queues.get(type)?.splice(0, count) ?? []
  }
  peek(type: number): PlazaMessage | undefined {
    return this.queues.get(type)?.[0]
  }

  getQueueLength(type: number): number {
    return this.queues.get(type)?.length ?? 0
  }
  getSystemMessageCount(): number {
    return this.getQueueLength(MSG_TYPE_SYSTEM)
  }
  getAristocratMessageCount(): number {
    return this.getQueueLength(MSG_TYPE_ARISTOCRAT_LOGIN)
  }
  /** Whether messages of this type are waiting. Without `type`, whether messages of any type are waiting. */
  hasMessages(type?: number): boolean {
    const types = type === undefined ? this.getAllMessageTypes() : [type]
    return types.some((each) => this.getQueueLength(each) > 0)
  }
  getAllMessageTypes(): number[] {
    return [...this.queues.keys()]
  }

  clearQueue(type: number): void {
    this.queues.delete(type)
  }
  clearSystemMessages(): void {
    this.clearQueue(MSG_TYPE_SYSTEM)
  }
  clearAristocratMessages(): void {
    this.clearQueue(MSG_TYPE_ARISTOCRAT_LOGIN)
  }
  clearAllQueues(): void {
    this.queues.clear()
  }

  /** Whether a message runs through the marquee. Messages for a chat channel don't. */
  isShowPlazaMessage(_type: number, flag: number): boolean {
    return has(flag, MSG_FLAG_SHOW_SCROLLER) && !has(flag, MSG_FLAG_SHOW_CHANNEL)
  }
  isSystemMessage({ msgType }: PlazaMessage): boolean {
    return msgType === MSG_TYPE_SYSTEM
  }
  isAristocratMessage({ msgType }: PlazaMessage): boolean {
    return msgType === MSG_TYPE_ARISTOCRAT_LOGIN
  }

  /**
   * The marquee that announces the login of a VIP of this level. If the level has no marquee, the next lower level that
   * has one counts.
   */
  getMarqueeCfg(level: number): { type?: number } | undefined {
    const levels = AppConfigMgr.instance.getAristocratConfig<Record<number, { Marquee?: { type?: number } }>>()
    while (level > 0 && !levels?.[level]?.Marquee) level--
    return levels?.[level]?.Marquee
  }

  getQueueStats(): { type: number; count: number; typeName: string }[] {
    return [...this.queues].map(([type, { length }]) => ({
      type,
      count: length,
      typeName: TYPE_NAMES[type] ?? `UNKNOWN_${type}`,
    }))
  }
  printQueueStatus(): void {
    logger.info('[App-PlazaMessageMgr]', this.getQueueStats(), this.queued)
  }
}
