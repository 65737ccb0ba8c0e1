import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import { mySelf } from '../../framework/managers/my-self'
import { isUncertain } from '../../framework/services/mall-order'
import { MallPriceType, type MallPrototype } from '../../framework/services/mall-prototype'
import type { PayScenes, PurchaseRequest, PurchaseResult, RechargeRecord } from '../../framework/services/mall-service'
import { AppEmbedModule, type RewardOptions, type RewardRecord } from '../../framework/ui/app-embed-module'
import { toast } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { TOVI } from '../../sdk/core/service'
import { AppAds } from '../../shell/common/app-ads'
import { AppEvent } from '../../shell/common/app-event'
import { MallUtils } from '../../shell/common/mall-utils'
import { lateDelivery } from './late-delivery'

/** One item of the mall. Unless told otherwise: one of it, for premium coin. */
export interface Order
  extends Pick<PurchaseRequest, 'priceType' | 'exchangeCount' | 'syncPkgFlag' | 'aristocrat_scheme_id'> {
  mallId: number
  /** A recharge on the way has the reason "Z币不足" unless another is given. */
  scenes?: PayScenes
  /** Turns the item's rewards face up, with these options. */
  showRewards?: RewardOptions
  /** For an answer without words of its own. */
  texts?: Partial<typeof TEXTS>
  /** The player hasn't asked for it, and isn't told of a failure. */
  silent?: boolean
  /** The order has passed the checks and is on its way: the time for the analytics. */
  onSent?(item: MallPrototype, price: number): void
}

export interface Bought {
  item: MallPrototype
  /** What the item promised, for the whole count, with the discount's extra where this purchase had it. */
  rewards: RewardRecord[]
  result: PurchaseResult
}

const TEXTS = { missing: '购买配置缺失', soldOut: '已达购买上限', refused: '购买出错', failed: '购买出错，请重试' }

/** For what costs nothing but a video or a marker item. */
export const CLAIM_TEXTS = { soldOut: '当前不可购买', refused: '领取失败', failed: '领取出错，请重试' }

/** The server may have carried the order out; balances tell by themselves. */
export const UNCERTAIN_TEXT = '网络异常，结果请以实际到账为准'

/** An answer that takes longer than so many milliseconds is waited for with a sign. */
const SLOW = 500
const WAITING_SOURCE = 'purchase'

/** Player and item of each order that has no answer yet. */
const underWay = new Set<string>()

export const mallService = () => getService('MallService')

export const mallItem = MallUtils.getMallPrototypeBuilt

/** How often the player may still buy it; 0 also for an item without a limit. */
export const timesLeft = (mallId: number): number => mallService()?.getPurchasableTimesByMallId(mallId) ?? 0

/**
 * Buys once, however often it is asked meanwhile, and never fails. Null when nothing was bought, and the player has
 * been told why; or when another player has logged in since, who has no part in it.
 */
export async function buyMallItem(order: Order): Promise<Bought | null> {
  const { mallId, scenes, showRewards, texts: own, silent, onSent, ...request } = order
  const texts = { ...TEXTS, ...own }
  const player = mySelf.UID
  const key = `${player}:${mallId}`
  const isHeard = () => !silent && mySelf.UID === player
  const giveUp = (text: string) => {
    if (isHeard()) toast(text)
    return null
  }

  if (underWay.has(key)) return null
  const mall = mallService()
  const item = mallItem(mallId)
  if (!mall || !item) return giveUp(texts.missing)
  if (!mall.getPurchasableTimes(mallId)[0]) return giveUp(texts.soldOut)

  // The purchase uses the discount up.
  const rewards = rewardsOf(item, request.exchangeCount)
  const [price, priceType] = item.getPrice(request.priceType ?? MallPriceType.ZB)
  const video = priceType === MallPriceType.Advise ? paidByVideo() : {}
  const sign = waitingSign()
  const onOrdered = silent ? undefined : sign.start
  const isRepeated = silent && price === 0
  const late = lateDelivery(mall, item, showRewards ? rewards : [], showRewards?.fromScene ?? scenes?.buyScenes)
  underWay.add(key)
  try {
    const answer = mall.purchaseMall(
      { exchangeCount: 1, ...request, ...video, mallPrototype: item, price, priceType, onOrdered, isRepeated },
      late,
      { rechargeJumpReason: 'Z币不足', ...scenes },
    )
    onSent?.(item, price)
    const result = await answer
    if (!result.success) {
      logger.warn('[App-Mall] 购买未成功', mallId, result.code, result.message)
      if (!result.isRecharge && isUncertain(result)) {
        mall.askCounters([mallId]).then(() => {
          mvc.send(AppEvent.MallDynDataReady)
          if (isHeard()) late.tellIfCounted()
        })
        return giveUp(UNCERTAIN_TEXT)
      }
      if (result.parked && !silent) late.tellWhenSold()
      if (isHeard()) MallUtils.toastPurchaseFailure(result, texts.refused)
    }
    if (!result.success || mySelf.UID !== player) return null
    if (showRewards) AppEmbedModule.instance.showReciveRewardsComp(rewards, showRewards)
    return { item, rewards, result }
  } catch (error) {
    logger.warn('[App-Mall] 购买出错', mallId, error)
    return giveUp(wordsOf(error) || texts.failed)
  } finally {
    sign.end()
    underWay.delete(key)
  }
}

/** Pays money for premium coin. Whether the player who is there now has got it; of a failure he has been told. */
export async function buyRecharge({ id, name, price }: RechargeRecord, scenes: PayScenes): Promise<boolean> {
  const player = mySelf.UID
  try {
    const result = await mallService()?.rechargeZb(String(id), name, Number(price), scenes)
    if (!result || mySelf.UID !== player) return false
    MallUtils.toastPurchaseFailure(result)
    return result.success
  } catch (error) {
    logger.warn('[App-Mall] 充值出错', id, error)
    toast(wordsOf(error) || TEXTS.failed)
    return false
  }
}

const wordsOf = (error: unknown): string => (error instanceof Error ? error.message : '')

/** The discount's extra comes only as often as it is left. */
function rewardsOf(item: MallPrototype, count = 1): RewardRecord[] {
  const usual = MallUtils.parseMallRewards(item, { useDiscount: false }).length
  const extras = Math.min(count, item.getDiscountTimes(mallService()?.getMallDynData(item.itemId)))
  return MallUtils.parseMallRewards(item).map((reward, index) => ({
    ...reward,
    itemNum: reward.itemNum * (index < usual ? count : extras),
  }))
}

function waitingSign() {
  let timer = 0
  const show = () => AppEmbedModule.instance.showWaiting(0, '', 0, null, false, 0, WAITING_SOURCE)
  return {
    start(): void {
      timer = clock.setTimeout(show, SLOW)
    },
    end(): void {
      clock.clearTimeout(timer)
      AppEmbedModule.instance.hideWaiting(WAITING_SOURCE)
    },
  }
}

const paidByVideo = () => ({
  thirdAdId: AppAds.getCommonRewardAdId(),
  thirdAdPlatform: TOVI.Service.instance().getAdPlatform(),
})
