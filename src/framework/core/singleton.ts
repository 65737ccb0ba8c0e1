import { logger } from './logger'

interface Released {
  releaseSingleton(): void
}

interface Managed extends Partial<Released> {
  init?(): void
  dispose?(): void
}

/**
 * Keeps the instances of all classes marked with `@Singleton()`, and releases the instances when the player leaves the
 * game.
 */
export class SingletonManager {
  private static _instance: SingletonManager | undefined
  private singletons = new Set<Released>()

  static get instance(): SingletonManager {
    SingletonManager._instance ??= new SingletonManager()
    return SingletonManager._instance
  }

  register(singleton: object): void {
    if (typeof (singleton as Managed | null)?.releaseSingleton !== 'function')
      throw new Error('[SingletonManager] Invalid singleton: releaseSingleton is required')
    this.singletons.add(singleton as Released)
    logger.debug('[SingletonManager] 注册单例: ', singleton.constructor.name)
  }

  has(singleton: object): boolean {
    return this.singletons.has(singleton as Released)
  }

  /** Releases the newest singleton first, because a singleton may use older singletons. */
  releaseAll(): void {
    const released = [...this.singletons].reverse()
    const failed: string[] = []
    for (const singleton of released) {
      try {
        singleton.releaseSingleton()
      } catch (error) {
        failed.push(singleton.constructor.name)
        logger.error('[SingletonManager] 释放单例异常: ', singleton.constructor.name, error)
      }
    }
    this.singletons.clear()
    const done = released.length - failed.length
    logger.debug(
      `[SingletonManager] 单例释放完成, 本次释放 ${released.length} 个, 成功 ${done} 个, 失败 ${failed.length} 个`,
    )
    if (failed.length > 0) logger.warn('[SingletonManager] 释放失败的单例: ', failed.join(', '))
  }
}

type SingletonClass = { readonly prototype: object; readonly name: string }

/**
 * Makes a class a singleton that is released when the player leaves the game. The class needs a static getter, which
 * creates the instance and keeps it in a static field. `init` of the instance runs at its first use, and
 * `releaseSingleton` or `dispose` when the player leaves the game. The next use then creates a new instance.
 */
export function Singleton() {
  return (marked: SingletonClass, _context?: unknown): void => {
    const statics = marked as unknown as Record<string, unknown>
    const prototype = marked.prototype as Managed
    const release = prototype.releaseSingleton
    prototype.releaseSingleton = function (this: Managed) {
      ;(release ?? this.dispose)?.call(this)
      for (const [name, field] of Object.entries(Object.getOwnPropertyDescriptors(marked))) {
        if (field.value !== this) continue
        statics[name] = undefined
        logger.debug('[Singleton] 释放单例: ', marked.name)
      }
    }

    const starting = new WeakSet<object>()
    const begin = (singleton: Managed) => {
      // If `init` itself uses the getter, don't run `init` a second time.
      if (starting.has(singleton) || SingletonManager.instance.has(singleton)) return
      starting.add(singleton)
      try {
        logger.debug('[Singleton] 创建单例: ', marked.name)
        singleton.init?.()
        SingletonManager.instance.register(singleton)
      } finally {
        starting.delete(singleton)
      }
    }
    for (const [name, accessor] of Object.entries(Object.getOwnPropertyDescriptors(marked))) {
      const { get } = accessor
      if (!get) continue
      Object.defineProperty(marked, name, {
        ...accessor,
        get() {
          const singleton = get.call(this)
          if (singleton) begin(singleton)
          return singleton
        },
      })
    }
  }
}
