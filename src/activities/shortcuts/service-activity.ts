/*
 * Gives the hall a button that opens customer service. The activity counts as active only where
 * `hasCustomerService` allows it, while a press on the button goes straight to `show`.
 */
import { logger } from '../../framework/core/logger'
import { configMgr } from '../../framework/managers/config-mgr'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { BaseActivity } from '../../hall/common/base-activity'
import type { BaseEntry } from '../../hall/common/base-entry'
import { TOVI } from '../../sdk/core/service'
import { entryOf } from '../shared/entry'

export const ServiceEntry = entryOf('Service', '在线客服', 'ui://activities/server_btn')

/**
 * Both conditions must hold. The channel's name is compared in upper case, so its spelling doesn't
 * matter, and a switch that is absent counts as off.
 */
export const hasCustomerService = (): boolean =>
  TOVI.Service.instance().channel().toUpperCase() !== 'XIAOMI' && !!configMgr.appSwitch.customservice

export class ServiceActivity extends BaseActivity {
  override preload(): void {
    logger.info('[App-ServiceActivity] 预加载')
  }

  override isActive(): boolean {
    return hasCustomerService()
  }

  override createEntry(): BaseEntry {
    return new ServiceEntry()
  }

  override show(): void {
    AppEmbedModule.instance.openCustomerService()
  }
}
