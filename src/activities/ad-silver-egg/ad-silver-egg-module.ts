import { configMgr } from '../../framework/managers/config-mgr'
import { timesLeft } from '../../hall/common/purchase'

export const ADSilverEggModule = {
  /** The id of the mall item that the video gives; 0 if there is none. */
  getADSilverEgg: (): number => configMgr.getConfig<number>('adSilverEgg.videoSliverMallId') ?? 0,

  isPopupActive: (): boolean => timesLeft(ADSilverEggModule.getADSilverEgg()) > 0,
}
