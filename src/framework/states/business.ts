import { type BusEvent, mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { ResServiceEvent } from '../core/enums'
import { EVT } from '../core/evt'
import { logger } from '../core/logger'
import { roomCtrl } from '../session/room-ctrl'
import { loadModule, type ModuleEvent } from './modules'

/** A task on the way into a room, such as loading the game. The task ends as soon as one of `events` is sent. */
export class Business {
  readonly id: number = 0
  done = false
  failed = false

  /** When the task ends, `trigger` is called with `caller` as `this`. */
  constructor(
    events: BusEvent[],
    private trigger: (() => void) | null,
    private caller: object | null,
  ) {
    if (!trigger || !caller) throw new Error('business can not be used without trigger!')
    for (const event of events) mvc.on(event, this.handle, this)
    clock.setTimeout(() => {
      if (this.trigger) this.start()
    }, 0)
  }

  protected start(): void {}

  handle(_data?: unknown): void {
    this.done = true
    mvc.offAll(this)
    if (this.caller) this.trigger?.call(this.caller)
  }

  dispose(): void {
    this.trigger = null
    this.caller = null
    mvc.offAll(this)
  }
}

export class RoomInitBns extends Business {
  override readonly id = 1

  constructor(trigger: () => void, caller: object) {
    super([EVT.RoomInited], trigger, caller)
  }

  override handle(isInited: unknown): void {
    this.failed = isInited === false
    super.handle()
  }
}

/** Loads the game's module, and then opens the connection to the room. */
export class RoomResLoadBns extends Business {
  override readonly id = 2
  private readonly moduleName = `game${roomCtrl.gameId}`

  constructor(trigger: () => void, caller: object) {
    super([ResServiceEvent.ResLoadSuccessd, ResServiceEvent.ResLoadFailed], trigger, caller)
  }

  protected override start(): void {
    loadModule(this.moduleName)
  }

  override handle({ moduleName, success }: ModuleEvent): void {
    if (moduleName !== this.moduleName) return
    mvc.send(EVT.GamePkgLoadResult, success)
    this.failed = !success || !this.openRoom()
    super.handle()
  }

  private openRoom(): boolean {
    try {
      roomCtrl.init()
      return true
    } catch (error) {
      logger.error('[waitstate] 创建房间会话失败', error)
      return false
    }
  }
}
