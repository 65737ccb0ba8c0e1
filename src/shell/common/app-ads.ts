import { late } from '../../framework/core/late'
import { logger } from '../../framework/core/logger'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import {
  BRIDGE_EVENT_PLATFORM_VIDEO_CLOSE,
  BRIDGE_EVENT_PLATFORM_VIDEO_ERROR,
  BRIDGE_EVENT_PLATFORM_VIDEO_LOAD,
  BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD,
  BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD_ERROR,
} from '../../sdk/core/bridge-events'
import { AdType } from '../../sdk/core/sdk-defs'
import { TOVI } from '../../sdk/core/service'
import { AppConstants } from '../start/app-constants'
import { Utils } from './utils'

export interface AdResult {
  /** The player has earned the reward. */
  success: boolean
  /** Absent also when the video couldn't be loaded. */
  reason?: 'noAdId' | 'busy' | 'closed' | 'error'
  /** What came with the event that ended it. */
  data?: unknown
}

/** Channels whose videos have to be loaded before they are shown. */
const PRELOADING = ['release', 'appstore']

/** An ad that says nothing for so long would block all others. */
const MAX_WAIT = 300000

let isPlaying = false

export const AppAds = {
  isSupportAd: (): boolean => !!late.configMgr.appSwitch.ad,

  getCommonRewardAdId: (): string => TOVI.Service.instance().getAdId(),

  showAdWaitingByWaitSrc(): void {
    AppEmbedModule.instance.showWaiting(0, '', 0, null, false, 0, AppConstants.AD_WAITING_SOURCE)
  },

  hideAdWaitingByWaitSrc(): void {
    AppEmbedModule.instance.hideWaiting(AppConstants.AD_WAITING_SOURCE)
  },

  /** One at a time. Never fails: the result says how it went. */
  async watchRewardVideo(scene: string): Promise<AdResult> {
    const adId = AppAds.getCommonRewardAdId()
    if (!adId) return { success: false, reason: 'noAdId' }
    if (isPlaying) return { success: false, reason: 'busy' }
    isPlaying = true
    const owner = {}
    try {
      return await new Promise<AdResult>((resolve) => {
        const ends: [event: string, result: AdResult][] = [
          [BRIDGE_EVENT_PLATFORM_VIDEO_LOAD, { success: true }],
          [BRIDGE_EVENT_PLATFORM_VIDEO_CLOSE, { success: false, reason: 'closed' }],
          [BRIDGE_EVENT_PLATFORM_VIDEO_ERROR, { success: false, reason: 'error' }],
        ]
        for (const [event, result] of ends) mvc.on(event, (data?: unknown) => resolve({ ...result, data }), owner)
        clock.setTimeout(() => resolve({ success: false, reason: 'error' }), MAX_WAIT)

        const service = TOVI.Service.instance()
        const ad = { adId, adType: AdType.rewarded, adData: { scenes: scene } }
        if (!PRELOADING.includes(Utils.getChannel())) {
          service.showAd(ad)
          return
        }
        mvc.on(BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD, () => service.showAd(ad), owner)
        mvc.on(BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD_ERROR, () => resolve({ success: false }), owner)
        service.preloadAd(ad)
      })
    } catch (error) {
      logger.warn('[AppAds] 播放激励视频异常', error)
      return { success: false, reason: 'error' }
    } finally {
      mvc.offAll(owner)
      isPlaying = false
    }
  },
}
