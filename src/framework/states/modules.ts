import { logger } from '../core/logger'
import { getService } from '../core/service-center'
import type { ModuleEvent, ResService } from '../services/res-service'

export type { ModuleEvent }

type Options = Parameters<ResService['loadRes']>[1]

const run = (load: (service: ResService) => Promise<void>) => {
  const service = getService('ResService')
  if (service) load(service).catch((error) => logger.warn('[gs] 资源加载失败', error))
  else logger.error('[gs] ResService 未注册')
}

/**
 * Loads a module. The result comes as a `ResServiceEvent`: for a module that is already loaded, before this call
 * returns.
 */
export const loadModule = (name: string, options?: Options): void => run((service) => service.loadRes(name, options))

export const preloadModule = (name: string, options?: Options): void =>
  run((service) => service.preloadRes(name, options))
