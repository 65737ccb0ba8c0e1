import { bindClass, type ComponentClass, unbindClass } from '../../platform/ui/packages'
import { type PackSpec, packName } from './fui-package-manager'

/**
 * The classes from which components are built. The keys are the addresses of the components (`ui://package/component`).
 */
export type CompLinks = Record<string, ComponentClass>

/** Binds classes to the components of UI packages. */
export class FuiExtensionManager {
  /** The names of the bundles that contain the components. The keys are the addresses of the components. */
  private static readonly bundles = new Map<string, string>()

  static register(links: CompLinks, packs: readonly PackSpec[]): void {
    for (const url in links) {
      bindClass(url, links[url]!)
      const pack = packs.find((spec) => url.startsWith(`ui://${packName(spec)}/`))
      if (pack && typeof pack !== 'string') FuiExtensionManager.bundles.set(url, pack.bundle)
    }
  }

  /**
   * Unbinds the classes of all components in `bundle`. Called when the player leaves the game to which the bundle
   * belongs.
   */
  static clear(bundle: string): void {
    for (const [url, owner] of FuiExtensionManager.bundles) {
      if (owner !== bundle) continue
      unbindClass(url)
      FuiExtensionManager.bundles.delete(url)
    }
  }
}
