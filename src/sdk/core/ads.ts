/*
 * Passes requests to preload, show and hide ads to the ads plug-in of the current channel, and
 * turns its answers into analytics events and bus events. Preloading stores an instance id under
 * the ad's id, and showing takes it out again, so that the analytics can join both steps. The
 * progress of an ad arrives as an `action` through `success`, whereas its end, be it a closing or
 * a fault, arrives as a code through `fail`.
 */
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import {
  BRIDGE_EVENT_PLATFORM_BANNER_ERROR,
  BRIDGE_EVENT_PLATFORM_BANNER_LOAD,
  BRIDGE_EVENT_PLATFORM_VIDEO_CLOSE,
  BRIDGE_EVENT_PLATFORM_VIDEO_ERROR,
  BRIDGE_EVENT_PLATFORM_VIDEO_LOAD,
  BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD,
  BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD_ERROR,
} from './bridge-events'
import { sendEvent } from './fan-out'
import { getPlugin } from './plugins'
import { sdk } from './ports'
import { AdType, ErrorCode } from './sdk-defs'
import type { AdRequest, Callbacks, Fields, PluginAdRequest } from './sdk-types'

/** The codes that mean that the player has closed the ad. All other codes are faults. */
const AD_CLOSED_CODES: readonly number[] = [
  ErrorCode.ADS_BANNER_CLOSED,
  ErrorCode.ADS_INTERSTITIAL_DISMISSED,
  ErrorCode.ADS_REWARD_VIDEO_CLOSED,
  ErrorCode.ADS_SPLASH_CLOSED,
]

/** The ads that were preloaded and not shown yet. Maps an ad's id to its instance id, which the analytics use. */
const preloaded = new Map<string, string>()

const channel = () => (sdk.core.config.channel || 'release').toLowerCase()

/** The id of the channel's ads, from the configuration. */
export function getAdId(): string {
  const plugins = sdk.core.config.tovi?.plugins ?? []
  const own = plugins.find(({ name, modules }) => name.toLowerCase() === channel() && modules?.includes('ads'))
  const { HuaweiRewardVideoAdID, posId, adId } = own?.params ?? {}
  // The first id that isn't empty wins: with `posId` 'p/1' and `adId` 'a' the result is 'p/1'.
  return String(HuaweiRewardVideoAdID || posId || adId || 'temp-ad-id')
}

/**
 * A banner's own `bannerId` goes before the request's `adId`, and the configured id is the last
 * resort. Empty strings count as missing.
 */
const effectiveAdId = ({ adId, adType, adData }: AdRequest): string =>
  (adType === AdType.banner && adData?.bannerId) || adId || getAdId()

/** The analytics' id for one appearance of an ad, from its loading to its end. */
const newInstanceId = (adId: string): string =>
  adId.replaceAll('/', '').slice(-16) + String(Math.floor(clock.now() / 1000))

const typeName = (type: number | undefined): string =>
  type === AdType.rewarded ? 'rewardVideo' : (AdType[type ?? -1] ?? 'Unknown')

const adBaseData = (ad: AdRequest, instanceId: string): Fields => ({
  tovi_ad_id: effectiveAdId(ad),
  tovi_ad_type: typeName(ad.adType),
  tovi_ad_instance_id: instanceId,
  tovi_ad_scenes: ad.adData?.scenes || undefined,
})

const failure = (code: number, message: string): Fields => ({
  tovi_is_success: false,
  tovi_error_id: code,
  tovi_error_reason: message || undefined,
})

const request = (ad: AdRequest, callback: Callbacks<{ action?: string }>): PluginAdRequest => ({
  adUnitId: ad.adId,
  adType: ad.adType,
  adInfo: ad.adData,
  callback,
})

/** Reports a failure for a channel without ads, because the caller would wait for ever otherwise. */
const noAds = ({ callback }: PluginAdRequest) =>
  clock.setTimeout(() => callback.fail(ErrorCode.ADS_REWARD_VIDEO_PLAY_ERROR, '广告插件未配置'), 0)

export function preloadAd(ad: AdRequest): void {
  const id = effectiveAdId(ad)
  // An id from the caller goes first. Otherwise, ad 'p/1' at 7900 ms gives 'p1' plus '7', so
  // 'p17'.
  const instanceId = ad.adData?.instanceId || newInstanceId(id)
  // Stored before the plug-in answers and kept if loading fails, so a later showing still reports
  // under this id. A second preload of the same ad replaces it.
  preloaded.set(id, instanceId)
  const base = adBaseData(ad, instanceId)
  const pluginRequest = request(ad, {
    success() {
      sendEvent('tovi_preload_ad', { ...base, tovi_is_success: true })
      if (ad.adType === AdType.rewarded) mvc.send(BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD)
    },
    fail(code, message) {
      sendEvent('tovi_preload_ad', { ...base, ...failure(code, message) })
      mvc.send(BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD_ERROR, { code, message })
    },
  })
  const plugin = getPlugin(channel(), 'ads')
  if (plugin) plugin.preloadAds(pluginRequest)
  else noAds(pluginRequest)
}

export function showAd(ad: AdRequest): void {
  const id = effectiveAdId(ad)
  const base = adBaseData(ad, ad.adData?.instanceId || preloaded.get(id) || newInstanceId(id))
  // The id must be read before this line. One preload covers one showing, and the next showing
  // makes a new id.
  preloaded.delete(id)
  const isRewarded = ad.adType === AdType.rewarded
  const isBanner = ad.adType === AdType.banner
  let isReported = false
  let isFullyShown = false

  const reportShow = (result: Fields) => {
    // A plug-in may say `show` twice, or fail after `show`. The analytics get the first outcome
    // alone, while a banner's bus event is still sent each time.
    if (isReported) return
    isReported = true
    const position = isBanner ? ad.adData?.bannerPosition : undefined
    sendEvent('tovi_show_ad', { ...base, ...result, tovi_ad_position: position })
  }
  const steps: Record<string, () => void> = {
    show() {
      reportShow({ tovi_is_success: true })
      if (isBanner) mvc.send(BRIDGE_EVENT_PLATFORM_BANNER_LOAD)
    },
    click: () => sendEvent('tovi_click_ad', base),
    reward() {
      if (isRewarded) mvc.send(BRIDGE_EVENT_PLATFORM_VIDEO_LOAD)
    },
    complete() {
      isFullyShown = true
      if (ad.adType !== undefined) sendEvent('tovi_fully_display_ad', base)
    },
  }
  const pluginRequest = request(ad, {
    success: ({ action = '' }) => steps[action]?.(),
    fail(code, message) {
      if (AD_CLOSED_CODES.includes(code)) {
        // `isFullyShown` is true only if `complete` came before the closing. A rewarded ad closed
        // without it also counts as skipped.
        reportClose(base, '用户关闭', isFullyShown)
        if (isRewarded && !isFullyShown) sendEvent('tovi_skip_ad', base)
      } else {
        reportShow(failure(code, message))
      }
      // Sent for closings and faults alike, so a listener may have to look at `code` to tell them
      // apart.
      mvc.send(endEvent(code, isRewarded), { code, message })
    },
  })
  const plugin = getPlugin(channel(), 'ads')
  if (plugin) plugin.showAds(pluginRequest)
  else noAds(pluginRequest)
}

/**
 * Only the closing of a reward video has an event of its own. Closing a banner, an interstitial or
 * a splash ad gives the banner error event, with the closing code in the payload.
 */
function endEvent(code: number, isRewarded: boolean) {
  if (code === ErrorCode.ADS_REWARD_VIDEO_CLOSED) return BRIDGE_EVENT_PLATFORM_VIDEO_CLOSE
  return isRewarded ? BRIDGE_EVENT_PLATFORM_VIDEO_ERROR : BRIDGE_EVENT_PLATFORM_BANNER_ERROR
}

const reportClose = (base: Fields, closeType: string, isFullyShown: boolean) =>
  sendEvent('tovi_close_ad', { ...base, tovi_ad_close_type: closeType, tovi_is_fully_display: isFullyShown })

/**
 * Hides a banner at the app's request, and reports it as closed by the app, not by the player.
 * With an empty `adId` nothing is reported, but the plug-in still gets the call.
 */
export function hideAd(adId: string): void {
  if (adId) reportClose(adBaseData({ adId, adType: AdType.banner }, newInstanceId(adId)), '业务调用关闭', false)
  getPlugin(channel(), 'ads')?.hideAds(adId)
}
