import { loadBundle, resources } from '../../platform/engine/assets'
import { addPackage, findPackage, removePackage } from '../../platform/ui/packages'
import { inTime } from '../core/in-time'
import { logger } from '../core/logger'
import { getService } from '../core/service-center'

/** Where a UI package lies: a path in the built-in resources, or in a bundle. */
export type PackSpec = string | { bundle: string; path: string }

/** The packages with these names from the folder "fui" of a bundle. */
export const packsOf = (bundle: string, ...names: string[]): PackSpec[] =>
  names.map((name) => ({ bundle, path: `fui/${name}` }))

const TIMEOUT = 20000

/** The name of a package: the last part of its path. */
export const packName = (spec: PackSpec): string => {
  const path = typeof spec === 'string' ? spec : spec.path
  return path.slice(path.lastIndexOf('/') + 1) || path
}

const address = (spec: PackSpec) => (typeof spec === 'string' ? spec : `${spec.bundle}:${spec.path}`)

async function load(spec: PackSpec): Promise<void> {
  if (typeof spec === 'string') {
    addPackage(await resources.load(spec, 'package'))
    return
  }
  const service = getService('ResService')
  const bundle = await loadBundle(service?.getBundleLoadPath(spec.bundle) ?? spec.bundle)
  addPackage(await bundle.load(spec.path, 'package'))
}

/**
 * Loads UI packages, and counts how often each package is in use. An unused package stays loaded until
 * `flushPendingUnloads`, because the next screen may need it.
 */
export class FuiPackageManager {
  private static readonly users = new Map<string, number>()
  private static readonly loads = new Map<string, Promise<void>>()
  private static readonly unused = new Set<string>()
  /** Names of packages that are never unloaded. */
  private static readonly whitelist = new Set<string>()

  /**
   * Loads packages and marks them as used by the caller. Returns the packages that have loaded, which the caller must
   * release later. A package that can't be loaded is only logged. With `strict`, the whole call fails instead, and
   * there is nothing to release.
   */
  static async ensurePackages(specs: readonly PackSpec[], { strict = false } = {}): Promise<PackSpec[]> {
    const held: PackSpec[] = []
    const results = await Promise.allSettled(
      specs.map(async (spec) => {
        if (!findPackage(packName(spec))) await FuiPackageManager.loadOnce(spec)
        FuiPackageManager.addRefForPackages([spec])
        held.push(spec)
      }),
    )
    const failed = results.find((result) => result.status === 'rejected')
    if (!failed || !strict) return held
    FuiPackageManager.releasePackages(held)
    throw failed.reason
  }

  /**
   * Counts one more user for each of these packages, which must be loaded. The caller must release the packages later.
   */
  static addRefForPackages(specs: readonly PackSpec[]): void {
    for (const name of specs.map(packName)) {
      FuiPackageManager.users.set(name, FuiPackageManager.usersOf(name) + 1)
      FuiPackageManager.unused.delete(name)
    }
  }

  static releasePackages(specs: readonly PackSpec[]): void {
    for (const name of specs.map(packName)) {
      const users = Math.max(0, FuiPackageManager.usersOf(name) - 1)
      FuiPackageManager.users.set(name, users)
      if (users === 0 && !FuiPackageManager.whitelist.has(name)) FuiPackageManager.unused.add(name)
    }
  }

  /** Unloads the packages that aren't in use. Call this when the whole screen changes. */
  static flushPendingUnloads(): void {
    for (const name of FuiPackageManager.unused) {
      if (FuiPackageManager.whitelist.has(name)) continue
      removePackage(name)
      FuiPackageManager.users.delete(name)
      logger.info('[App-UI] 包延迟卸载完成', name)
    }
    FuiPackageManager.unused.clear()
  }

  static addWhitelist(names: string | string[]): void {
    for (const name of [names].flat()) FuiPackageManager.whitelist.add(name)
    logger.info('[App-UI] 白名单添加', names)
  }

  private static usersOf(name: string): number {
    return FuiPackageManager.users.get(name) ?? 0
  }

  /**
   * Loads a package once for all callers that ask for it meanwhile. After `TIMEOUT` milliseconds the load counts as
   * failed, but if the package still arrives, it is kept.
   */
  private static loadOnce(spec: PackSpec): Promise<void> {
    const name = packName(spec)
    const running = FuiPackageManager.loads.get(name)
    if (running) return running
    const loading = inTime(TIMEOUT, `fui load timeout(${TIMEOUT}ms): ${address(spec)}`, load(spec))
      .catch((error) => {
        logger.error('[App-UI] ensurePackages load exception', address(spec), error)
        throw error
      })
      .finally(() => FuiPackageManager.loads.delete(name))
    FuiPackageManager.loads.set(name, loading)
    return loading
  }
}
