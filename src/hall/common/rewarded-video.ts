import type { GrantedItem } from '../../framework/services/give-items'
import { MallPriceType } from '../../framework/services/mall-prototype'
import { toast } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { AppAds } from '../../shell/common/app-ads'
import { AppEvent } from '../../shell/common/app-event'
import { type Bought, buyMallItem, CLAIM_TEXTS, type Order } from './purchase'

export interface Video {
  /** What the analytics call the place. */
  adScene: string
  closedText?: string
  /** In place of the ad service's own words. */
  errorText?: string
}

/** Shows a rewarded video. Whether the player has earned its reward; if not, he has been told why. */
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

/** Takes an item whose price is a video, with none or after one. */
export async function claimAdItem(order: Order): Promise<Bought | null> {
  AppAds.showAdWaitingByWaitSrc()
  const texts = { ...CLAIM_TEXTS, ...order.texts }
  const bought = await buyMallItem({ ...order, texts, priceType: MallPriceType.Advise })
  AppAds.hideAdWaitingByWaitSrc()
  return bought
}

/** A video, and then its item: also when the window that offered it has gone meanwhile. */
export async function claimByVideo({
  adScene,
  closedText,
  errorText,
  ...order
}: Video & Order): Promise<Bought | null> {
  return (await watchVideo({ adScene, closedText, errorText })) ? claimAdItem(order) : null
}

/** The same where only the answer says what he gets. When that was lost he reads that it has come, and it gives null. */
export async function grantedByVideo(order: Video & Order): Promise<readonly GrantedItem[] | null> {
  const bought = await claimByVideo(order)
  if (!bought) return null
  const { mallItemResData } = bought.result
  if (mallItemResData) return mallItemResData.givepkg_items ?? []
  toast(`${bought.item.displayName}已到账`)
  mvc.send(AppEvent.MallDynDataReady)
  return null
}
