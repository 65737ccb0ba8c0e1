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
 * Loads a module, and reports the result by a `ResServiceEvent` on the bus. If the module is already loaded, the event
 * is sent before this call returns.
 */
export const loadModule = (name: string, options?: Options): void => run((service) => service.loadRes(name, options))

export const preloadModule = (name: string, options?: Options): void =>
  run((service) => service.preloadRes(name, options))
