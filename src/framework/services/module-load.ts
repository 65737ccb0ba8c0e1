import { type Bundle, loadBundle } from '../../platform/engine/assets'
import { inTime } from '../core/in-time'
import { logger } from '../core/logger'
import { FuiPackageManager, type PackSpec } from '../ui/fui-package-manager'

/** A named group of bundles, with the files that are loaded from each bundle. */
export interface ResConfigItem {
  moduleName: string
  bundles: BundleConfig[]
}

export interface BundleConfig {
  bundleName?: string
  /** Whether the bundle is downloaded from the remote address, if there is one. */
  remote?: boolean
  /** Paths of assets; one that ends in a slash is a folder. */
  preload?: string[]
  /** Paths of UI packages. */
  fui?: string[]
}

export interface ModuleLoadOptions {
  loadPath(bundleName: string): string
  /** Whether the module's UI packages are loaded, too. */
  withPacks: boolean
  /** Whether the whole load fails if a part of the module can't be loaded. With false, the failure is only logged. */
  critical: boolean
}

const TIMEOUT = 30000

const timed = <T>(label: string, work: Promise<T>) =>
  inTime(TIMEOUT, `res transaction timeout(${TIMEOUT}ms): ${label}`, work)

const preload = (bundle: Bundle, path: string): Promise<void> =>
  /[\\/]$/.test(path)
    ? timed(`preloadDir:${bundle.name}/${path.replace(/[\\/]+$/, '')}`, bundle.preloadDir(path))
    : timed(`preload:${bundle.name}/${path}`, bundle.preload(path))

/**
 * Loads all bundles of a module at the same time. Returns the UI packages that the caller must release later. When the
 * load fails, there is nothing to release.
 */
export async function loadModule(item: ResConfigItem, options: ModuleLoadOptions): Promise<PackSpec[]> {
  const held: PackSpec[] = []
  let failed = false

  const takePack = async (pack: PackSpec) => {
    const taken = await FuiPackageManager.ensurePackages([pack], { strict: true })
    if (failed) FuiPackageManager.releasePackages(taken)
    else held.push(...taken)
  }

  const fetchBundle = async ({ bundleName, preload: paths = [], fui = [] }: BundleConfig) => {
    if (!bundleName) return
    const packs = options.withPacks ? fui.map((path) => ({ bundle: bundleName, path })) : []
    try {
      const bundle = await timed(`bundle:${bundleName}`, loadBundle(options.loadPath(bundleName)))
      await Promise.all([...paths.map((path) => preload(bundle, path)), ...packs.map(takePack)])
    } catch (error) {
      if (options.critical) throw error
      logger.warn('[App-ResService] 非关键资源加载失败: ', bundleName, error)
    }
  }

  try {
    await Promise.all(item.bundles.map(fetchBundle))
    return held
  } catch (error) {
    failed = true
    FuiPackageManager.releasePackages(held)
    throw error
  }
}
