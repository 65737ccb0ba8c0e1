import { mvc } from '../../net/core/mvc'
import type { AssetKind, AssetKinds, Bundle, RemoteKinds } from '../../platform/engine/assets'
import { ResServiceEvent } from '../core/enums'
import { logger } from '../core/logger'
import { ResLoader } from '../core/res-loader'
import type { Service } from '../core/service-center'
import { FuiPackageManager, type PackSpec } from '../ui/fui-package-manager'
import { loadModule, type ResConfigItem } from './module-load'

export type { BundleConfig, ResConfigItem } from './module-load'

/** The data of each `ResServiceEvent`. */
export interface ModuleEvent {
  moduleName: string
  success: boolean
}

interface LoadOptions {
  /**
   * With true (the default), the whole load fails if a part of the module can't be loaded. With false, the failure is
   * only logged, and `loadRes` doesn't load the module's UI packages.
   */
  critical?: boolean
}

/** Loads the app's resources by module and sends the result on the bus. Also loads single assets from any bundle. */
export class ResService implements Service {
  readonly name = 'ResService'
  private readonly items = new Map<string, ResConfigItem>()
  /** The loaded modules, each with the UI packages that `clearRes` must release. */
  private readonly loaded = new Map<string, PackSpec[]>()
  private readonly preloaded = new Set<string>()
  private remoteUrlPrefix = ''
  private remoteActive = true

  /** Adds modules. A module replaces an earlier one of the same name. */
  addResConfigs(items: readonly ResConfigItem[]): void {
    for (const item of items) this.items.set(item.moduleName, item)
  }

  /**
   * Loads a module, and sends `ResLoadSuccessd` or `ResLoadFailed`. Listen before you call this: for a module that is
   * already loaded, the event is sent before the call returns.
   */
  async loadRes(moduleName: string, { critical = true }: LoadOptions = {}): Promise<void> {
    if (!this.loaded.has(moduleName)) {
      const packs = await this.run(moduleName, critical, critical, ResServiceEvent.ResLoadFailed)
      if (!packs) return
      this.loaded.set(moduleName, [...(this.loaded.get(moduleName) ?? []), ...packs])
    }
    tell(ResServiceEvent.ResLoadSuccessd, moduleName, true)
  }

  /** Downloads the module's files in advance. Only a critical `loadRes` loads its UI packages. */
  async preloadRes(moduleName: string, { critical = true }: LoadOptions = {}): Promise<void> {
    if (!(await this.run(moduleName, critical, false, ResServiceEvent.ResPreLoadFailed))) return
    this.preloaded.add(moduleName)
    tell(ResServiceEvent.ResPreLoadSuccessd, moduleName, true)
  }

  /** Releases the module's UI packages. The next `loadRes` loads the module again. */
  clearRes(moduleName: string): void {
    if (!this.items.has(moduleName)) logger.warn('[App-ResService] 清理模块资源失败，未找到模块: ', moduleName)
    FuiPackageManager.releasePackages(this.loaded.get(moduleName) ?? [])
    this.loaded.delete(moduleName)
  }

  isModulePreloaded(moduleName: string): boolean {
    return this.preloaded.has(moduleName)
  }

  /** The address of the remote bundles; '' while it isn't known. */
  setRemoteResUrlPrefix(prefix: string): void {
    this.remoteUrlPrefix = prefix
  }

  /** While `active` is false, remote bundles are loaded from the app's own files. */
  setRemoteActive(active: boolean): void {
    this.remoteActive = active
  }

  getBundleLoadPath(bundleName: string): string {
    const isRemote = [...this.items.values()].some((item) =>
      item.bundles.some((bundle) => bundle.bundleName === bundleName && bundle.remote),
    )
    return isRemote && this.remoteActive && this.remoteUrlPrefix ? `${this.remoteUrlPrefix}/${bundleName}` : bundleName
  }

  /** Without a bundle the asset comes from the built-in resources. */
  load<K extends AssetKind>(path: string, kind: K, bundle?: string): Promise<AssetKinds[K]> {
    return ResLoader.instance.load(path, kind, bundle && this.getBundleLoadPath(bundle))
  }

  loadDir<K extends AssetKind>(path: string, kind: K, bundle?: string): Promise<AssetKinds[K][]> {
    return ResLoader.instance.loadDir(path, kind, bundle && this.getBundleLoadPath(bundle))
  }

  loadRemote<K extends keyof RemoteKinds>(address: string, kind: K): Promise<RemoteKinds[K]> {
    return ResLoader.instance.loadRemote(address, kind)
  }

  loadBundle(bundleName: string, options?: object): Promise<Bundle> {
    return ResLoader.instance.loadBundle(this.getBundleLoadPath(bundleName), options)
  }

  /**
   * Loads a module and gives its UI packages. For an unknown module that isn't critical, gives undefined, and the
   * caller sends no event.
   */
  private async run(
    moduleName: string,
    critical: boolean,
    withPacks: boolean,
    failure: ResServiceEvent,
  ): Promise<PackSpec[] | undefined> {
    const item = this.items.get(moduleName)
    const missing = `[App-ResService] 加载模块资源失败，未找到模块[${moduleName}]的配置项`
    if (!item && !critical) {
      logger.warn(missing)
      return undefined
    }
    try {
      if (!item) throw new Error(missing)
      return await loadModule(item, { critical, withPacks, loadPath: (name) => this.getBundleLoadPath(name) })
    } catch (error) {
      logger.error('[App-ResService] 加载模块资源失败: ', moduleName, error)
      tell(failure, moduleName, false)
      throw error
    }
  }
}

const tell = (event: ResServiceEvent, moduleName: string, success: boolean): void =>
  mvc.send(event, { moduleName, success } satisfies ModuleEvent)

declare module '../../net/core/mvc' {
  interface BusEvents extends Record<ResServiceEvent, ModuleEvent> {}
}
