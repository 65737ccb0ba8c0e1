import type { GrantedItem } from '../../framework/services/give-items'
import { MallPriceType } from '../../framework/services/mall-prototype'
import { toast } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { AppAds } from '../../shell/common/app-ads'
import { AppEvent } from '../../shell/common/app-event'
import { type Bought, buyMallItem, CLAIM_TEXTS, type Order } from './purchase'

export interface Video {
  /** Where in the app the video is shown, for the analytics. */
  adScene: string
  /** The message when the player has closed the video too early. */
  closedText?: string
  /** The message when the video fails, in place of the ad service's own. */
  errorText?: string
}

/** Shows a rewarded video. Gives whether the player has earned the reward; if not, he has been told why. */
export async function watchVideo({
  adScene,
  closedText = '广告被关闭，未获得奖励',
  errorText,
}: Video): Promise<boolean> {
  if (AppAds.isPlaying) return false
  AppAds.showAdWaitingByWaitSrc()
  const { success, reason, message = '请稍后重试' } = await AppAds.watchRewardVideo(adScene)
  AppAds.hideAdWaitingByWaitSrc()
  if (!success && reason !== 'loggedOut')
    toast(reason === 'closed' ? closedText : (errorText ?? `广告播放出错：${message}`))
  return success
}

/**
 * Orders an item whose price is a video, but doesn't show the video. If the player must watch one, call `watchVideo`
 * first.
 */
export async function claimAdItem(order: Order): Promise<Bought | null> {
  AppAds.showAdWaitingByWaitSrc()
  const texts = { ...CLAIM_TEXTS, ...order.texts }
  const bought = await buyMallItem({ ...order, texts, priceType: MallPriceType.Advise })
  AppAds.hideAdWaitingByWaitSrc()
  return bought
}

/** Shows a video, then orders the item, even if the window that offered it has closed meanwhile. */
export async function claimByVideo({
  adScene,
  closedText,
  errorText,
  ...order
}: Video & Order): Promise<Bought | null> {
  return (await watchVideo({ adScene, closedText, errorText })) ? claimAdItem(order) : null
}

/**
 * Like `claimByVideo`, but returns the rewards that the mall's answer lists, for items whose rewards the app can't know
 * before. If the answer was lost, the player is only told that the item has come, and the result is null, as after a
 * failure.
 */
export async function grantedByVideo(order: Video & Order): Promise<readonly GrantedItem[] | null> {
  const bought = await claimByVideo(order)
  if (!bought) return null
  const { mallItemResData } = bought.result
  if (mallItemResData) return mallItemResData.givepkg_items ?? []
  toast(`${bought.item.displayName}已到账`)
  mvc.send(AppEvent.MallDynDataReady)
  return null
}
