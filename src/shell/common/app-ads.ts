import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import { configMgr } from '../../framework/managers/config-mgr'
import { beginWait } from '../../framework/ui/waits'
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
import { Utils } from './utils'

export interface AdResult {
  /** The player has earned the reward. */
  success: boolean
  /** Why there is no reward. Missing after a success, and if the video couldn't be loaded. */
  reason?: 'noAdId' | 'busy' | 'closed' | 'error' | 'loggedOut'
  /** What the ad service says about a failure. */
  message?: string
}

/** Channels whose videos have to be loaded before they are shown. */
const PRELOADING = ['release', 'appstore']

/** Milliseconds after which a video without any answer counts as failed, so that the player can watch another one. */
const MAX_WAIT = 300000

/** Ends the call of `watchRewardVideo` that is under way; null if there is none. */
let finish: ((result: AdResult) => void) | null = null

let endWait = () => {}

export const AppAds = {
  get isPlaying(): boolean {
    return finish !== null
  },

  isSupportAd: (): boolean => !!configMgr.appSwitch.ad,

  getCommonRewardAdId: (): string => TOVI.Service.instance().getAdId(),

  showAdWaitingByWaitSrc(): void {
    endWait()
    endWait = beginWait({ onGivenUp: () => finish?.({ success: false, reason: 'closed' }) })
  },

  hideAdWaitingByWaitSrc(): void {
    endWait()
  },

  /**
   * Shows a video ad and resolves to its result. Never rejects. If another video is playing, fails with the reason
   * "busy".
   */
  async watchRewardVideo(scene: string): Promise<AdResult> {
    const adId = AppAds.getCommonRewardAdId()
    if (!adId) return { success: false, reason: 'noAdId' }
    if (finish) return { success: false, reason: 'busy' }
    const owner = {}
    let giveUp = 0
    try {
      return await new Promise<AdResult>((resolve) => {
        finish = resolve
        const fail = (reason?: AdResult['reason']) => (end?: { message?: string }) =>
          resolve({ success: false, reason, message: end?.message })
        mvc.on(BRIDGE_EVENT_PLATFORM_VIDEO_LOAD, () => resolve({ success: true }), owner)
        mvc.on(BRIDGE_EVENT_PLATFORM_VIDEO_CLOSE, fail('closed'), owner)
        mvc.on(BRIDGE_EVENT_PLATFORM_VIDEO_ERROR, fail('error'), owner)
        // The video may play on after a logout. Don't give its reward then, because another player may log in.
        mvc.on(EVT.LoginOut, fail('loggedOut'), owner)
        giveUp = clock.setTimeout(() => resolve({ success: false, reason: 'error' }), MAX_WAIT)

        const service = TOVI.Service.instance()
        const ad = { adId, adType: AdType.rewarded, adData: { scenes: scene } }
        if (!PRELOADING.includes(Utils.getChannel())) {
          service.showAd(ad)
          return
        }
        mvc.on(BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD, () => service.showAd(ad), owner)
        mvc.on(BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD_ERROR, fail(), owner)
        service.preloadAd(ad)
      })
    } catch (error) {
      logger.warn('[AppAds] 播放激励视频异常', error)
      return { success: false, reason: 'error' }
    } finally {
      clock.clearTimeout(giveUp)
      mvc.offAll(owner)
      finish = null
    }
  },
}
