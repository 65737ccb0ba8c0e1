import * as assets from '../../platform/engine/assets'
import { logger } from './logger'

type Kind = assets.AssetKind

/**
 * Loads assets, from the named bundle or else from the built-in resources, and logs each of these loads. `loadRemote`
 * logs nothing. After a failure the same asset can be loaded again.
 */
export class ResLoader {
  private static _instance: ResLoader | undefined

  static get instance(): ResLoader {
    ResLoader._instance ??= new ResLoader()
    return ResLoader._instance
  }

  load<K extends Kind>(path: string, kind: K, bundle?: string): Promise<assets.AssetKinds[K]> {
    return this.loadFrom(path, bundle, (source) => source.load(path, kind))
  }

  loadDir<K extends Kind>(path: string, kind: K, bundle?: string): Promise<assets.AssetKinds[K][]> {
    return this.loadFrom(path, bundle, (source) => source.loadDir(path, kind))
  }

  loadRemote<K extends keyof assets.RemoteKinds>(address: string, kind: K): Promise<assets.RemoteKinds[K]> {
    return assets.loadRemote(address, kind)
  }

  loadBundle(nameOrAddress: string, options?: object): Promise<assets.Bundle> {
    return logged(`加载资源包[${nameOrAddress}]`, assets.loadBundle(nameOrAddress, options))
  }

  private async loadFrom<T>(path: string, bundle: string | undefined, load: (source: assets.Bundle) => Promise<T>) {
    const source = bundle ? await this.loadBundle(bundle) : assets.resources
    return logged(`加载资源[${path}]`, load(source))
  }
}

async function logged<T>(what: string, loading: Promise<T>): Promise<T> {
  try {
    const result = await loading
    // The result isn't logged, because configurations contain secret keys.
    logger.info('[ResLoader]', `${what}成功`)
    return result
  } catch (error) {
    logger.error('[ResLoader]', `${what}失败: `, error)
    throw error
  }
}
