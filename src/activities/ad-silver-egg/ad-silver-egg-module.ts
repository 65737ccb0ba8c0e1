import { configMgr } from '../../framework/managers/config-mgr'
import { timesLeft } from '../../hall/common/purchase'

export const ADSilverEggModule = {
  /** The item of the mall; 0 for none. */
  getADSilverEgg: (): number => configMgr.getConfig<number>('adSilverEgg.videoSliverMallId') ?? 0,

  isPopupActive: (): boolean => timesLeft(ADSilverEggModule.getADSilverEgg()) > 0,
}
