/*
 * Holds the app's services in one registry and passes the half-second tick and each login on to
 * them. Services are registered under their names, and `start` then connects the center to the
 * timer and the bus. Both paths end in `each`, which calls one hook on all services in turn. The
 * service classes are imported only as types, so this module doesn't load them.
 */
import { mvc } from '../../net/core/mvc'
import { theMyself } from '../../net/lobby/model/plaza-user'
import type { ActivityService } from '../services/activity-service'
import type { AppContentService } from '../services/app-content-service'
import type { CloudKVService } from '../services/cloud-kv-service'
import type { DataStorageService } from '../services/data-storage-service'
import type { MallService } from '../services/mall-service'
import type { PopupService } from '../services/popup-service'
import type { ReliefService } from '../services/relief-service'
import type { ReplayService } from '../services/replay-service'
import type { ResService } from '../services/res-service'
import type { SessionStateService } from '../services/session-state-service'
import { EVT } from './evt'
import { logger } from './logger'
import { timer } from './timer'

/** A long-lived part of the app, which `getService` finds by its name. */
export interface Service {
  readonly name: string
  /** Called after every login to the lobby, also after a reconnect. */
  onLogin?(uid: number): void
  onLogout?(): void
  /** Called every half second. */
  onUpdate?(seconds: number): void
}

/** The type that `getService` returns for each service name. */
export interface Services {
  ActivityService: ActivityService
  AppContentService: AppContentService
  CloudKVService: CloudKVService
  DataStorageService: DataStorageService
  MallService: MallService
  PopupService: PopupService
  ReliefService: ReliefService
  ReplayService: ReplayService
  ResService: ResService
  SessionStateService: SessionStateService
}

/**
 * In milliseconds, while the hooks get seconds: 500 becomes 0.5. The log text in `start` states
 * the interval separately, so change both together.
 */
const TICK = 500

/** Keeps the services by name and calls their hooks. */
export class ServiceCenter {
  private static _instance: ServiceCenter | undefined
  private readonly services = new Map<string, Service>()
  /**
   * The id of the running interval; '' means that the center isn't ticking.
   */
  private tickId = ''

  static get instance(): ServiceCenter {
    ServiceCenter._instance ??= new ServiceCenter()
    return ServiceCenter._instance
  }

  /**
   * A service with a name already in use replaces the earlier one, which isn't told about it. A
   * service without a name is logged and ignored.
   */
  register(service: Service): void {
    const { name } = service
    if (!name) {
      logger.error('[ServiceCenter] 服务名称不能为空')
      return
    }
    logger.info(`[ServiceCenter] ${this.services.has(name) ? '替换已存在服务' : '注册服务'}: `, name)
    this.services.set(name, service)
  }

  unregister(name: string): boolean {
    const removed = this.services.delete(name)
    if (removed) logger.info('[ServiceCenter] 注销服务: ', name)
    return removed
  }

  /** Undefined until the shell has registered the service. */
  getService<Name extends keyof Services>(name: Name): Services[Name] | undefined {
    // The cast relies on whoever registers: `register` accepts any service under any name, so the
    // compiler can't check that the object fits the type listed in `Services`.
    return this.services.get(name) as Services[Name] | undefined
  }

  hasService(name: string): boolean {
    return this.services.has(name)
  }

  listServiceNames(): (keyof Services)[] {
    return [...this.services.keys()] as (keyof Services)[]
  }

  start(): void {
    // A second interval would call every `onUpdate` twice as often, and `stop` could clear only
    // the newer one.
    if (this.tickId) {
      logger.warn('[ServiceCenter] 定时器已启动，无需重复启动')
      return
    }
    logger.info('[ServiceCenter] 定时器已启动，间隔500ms')
    this.tickId = timer.setInterval(this.tick, this, TICK)
    mvc.on(EVT.LoginSuccess, this.onLogin, this)
  }

  stop(): void {
    if (!this.tickId) return
    timer.clear(this.tickId)
    this.tickId = ''
    logger.info('[ServiceCenter] 定时器已停止')
  }

  onLogin(): void {
    // The id is read when the event arrives, so it must be set before `LoginSuccess` is sent.
    const uid = theMyself.getId()
    this.each('onLogin', (service) => service.onLogin?.(uid))
  }

  onLogout(): void {
    this.each('onLogout', (service) => service.onLogout?.())
  }

  onUpdate(seconds: number): void {
    this.each('onUpdate', (service) => service.onUpdate?.(seconds))
  }

  // A tick always counts as half a second, even if the app was paused for long.
  private tick(): void {
    this.onUpdate(TICK / 1000)
  }

  /**
   * Calls the services in the order of their registration. The `try` is inside the loop, so that a
   * service that throws doesn't keep the later ones from their turn. `hook` serves only for the
   * log.
   */
  private each(hook: string, call: (service: Service) => void): void {
    for (const service of this.services.values()) {
      try {
        call(service)
      } catch (error) {
        logger.error(`[ServiceCenter] ${hook} 调用失败: `, service.name, error)
      }
    }
  }
}

export const getService = <Name extends keyof Services>(name: Name) => ServiceCenter.instance.getService(name)

/**
 * A function and not a constant, because the service may be registered after this module has
 * loaded.
 */
export const dataStorage = () => getService('DataStorageService')
