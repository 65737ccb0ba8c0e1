import { poll } from '../../framework/core/in-time'
import { logger } from '../../framework/core/logger'
import { isNetworkReady, serverNow } from '../../framework/core/server-time'
import { getService } from '../../framework/core/service-center'
import { mySelf } from '../../framework/managers/my-self'
import { isUncertain, type MallOrder } from '../../framework/services/mall-order'
import { MallItemType, MallPriceType, MallPrototype } from '../../framework/services/mall-prototype'
import type {
  MallService,
  PayScenes,
  PurchaseRequest,
  PurchaseResult,
  RechargeRecord,
  WatchPayment,
} from '../../framework/services/mall-service'
import { AppEmbedModule, type RewardOptions, type RewardRecord } from '../../framework/ui/app-embed-module'
import { toast } from '../../framework/ui/tell'
import { beginWait } from '../../framework/ui/waits'
import { clock } from '../../platform/base/clock'
import { TOVI } from '../../sdk/core/service'
import { daysBetween } from '../../sdk/http/calendar'
import { UNCERTAIN_TEXT } from '../../sdk/http/failure-text'
import { AppAds } from '../../shell/common/app-ads'
import { MallUtils } from '../../shell/common/mall-utils'
import { ICON_ZB } from '../../shell/common/rewards'
import { Delivery, type Goods, tellWhenSold } from './late-delivery'
import { PayWindow } from './pay-window'
import { refreshCounters, type Terms, whyNotSold } from './why-not-sold'

/**
 * An order that a screen gives to `buyMallItem`. Unless the fields say otherwise, the player buys one piece of the item
 * for premium coin.
 */
export interface Order
  extends Terms,
    Pick<PurchaseRequest, 'priceType' | 'exchangeCount' | 'syncPkgFlag' | 'aristocrat_scheme_id' | 'isForNow'> {
  mallId: number
  /** The item's name and price. With this field the player can buy an item that is missing in the operator's files. */
  unlisted?: { name: string; price: number }
  /** Names for the analytics of a payment. If `rechargeJumpReason` is missing, "Z币不足" is reported. */
  scenes?: PayScenes
  /**
   * The options of the window that shows the rewards after the purchase. Without these options, the caller shows the
   * rewards.
   */
  showRewards?: RewardOptions
  /** Messages about a failure, in place of those in `TEXTS`. */
  texts?: Partial<typeof TEXTS>
  /** If true, the player sees no waiting sign, and isn't told of a failure or of a late delivery. */
  silent?: boolean
  /**
   * Called when the order has passed all checks. The player may not have agreed to the price yet. For the analytics of
   * taps on an offer.
   */
  onChecksPassed?(item: MallPrototype, price: number): void
  /** What the player is shown when the goods come late, in place of the item's own rewards. */
  lateRewards?: RewardRecord[]
  /**
   * Says which rewards the player is shown if the mall's answer doesn't list them. Without this function the player is
   * shown what the item promises. See `describe` in `Goods`.
   */
  describe?: Goods['describe']
  /**
   * Called when the goods come late, after `buyMallItem` has returned null. The player has then been told of the goods.
   */
  onLate?(): void
}

export interface Bought {
  item: MallPrototype
  /**
   * All rewards of the purchase, also if the player has bought several pieces. If `result` doesn't list the rewards,
   * these are the ones that the item promises.
   */
  rewards: RewardRecord[]
  result: PurchaseResult
}

const TEXTS = {
  missing: '购买配置缺失',
  unknown: '商品信息获取失败',
  soldOut: '已达购买上限',
  ended: '当前不可购买',
  refused: '购买出错',
  failed: '购买出错，请重试',
}

/** Messages for the field `texts` of an order, if the item costs nothing or only a video. */
export const CLAIM_TEXTS = { soldOut: '当前不可购买', refused: '领取失败', failed: '领取出错，请重试' }

/** The waiting sign appears if there is no answer after this many milliseconds. */
const SLOW = 500

/**
 * The purchases that are running, each as "player id:item id". `buyMallItem` starts no second purchase with the same
 * ids.
 */
const underWay = new Set<string>()

export const mallService = () => getService('MallService')

export const mallItem = MallUtils.getMallPrototypeBuilt

/** How often the player may still buy the item. For an item without a limit the result is 0 too. */
export const timesLeft = (mallId: number): number => mallService()?.getPurchasableTimesByMallId(mallId) ?? 0

/**
 * Buys an item, and never rejects. While a purchase runs, further calls for the same item do nothing and return null. A
 * purchase also returns null when
 * - nothing was bought: the player has been told why;
 * - the app doesn't know yet how the order has ended: the player has been told so, and `Delivery` tells him when the
 *   goods come;
 * - another player has logged in since: he must see nothing of this purchase.
 */
export async function buyMallItem(order: Order): Promise<Bought | null> {
  const { mallId, unlisted, rivals, checkOffer, scenes, showRewards, texts: own, silent, ...more } = order
  const { onChecksPassed, lateRewards, describe, onLate, isForNow, ...request } = more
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
  const item = mallItem(mallId) ?? standInFor(order)
  if (!mall || !item) return giveUp(texts.missing)

  const { exchangeCount = 1 } = request
  const [price, priceType] = item.getPrice(request.priceType ?? MallPriceType.ZB)
  const video = priceType === MallPriceType.Advise ? paidByVideo() : {}
  const sign = waitingSign()
  underWay.add(key)
  try {
    const total = mall.costOf({ mallId, price, priceType, exchangeCount })
    const hindrance = await whyNotSold(mall, item, order, total)
    if (hindrance === 'left' || mySelf.UID !== player) return null
    if (hindrance) return giveUp(texts[hindrance])

    const promised = promiseOf(item)
    const rewards = promised(exchangeCount)
    const goods: Goods = {
      name: item.displayName,
      rewards: lateRewards ?? (showRewards || priceType === MallPriceType.ZB ? rewards : []),
      describe,
      fromScene: showRewards?.fromScene ?? scenes?.buyScenes,
      silent,
      onLate,
    }
    let ordered: Delivery | undefined
    const onOrdered = (order: MallOrder) => {
      ordered = new Delivery(mall, order, goods)
      if (!silent) sign.start()
    }
    const paidFor = exchangeCount > 1 ? firstOf(mall, { ...request, mallId, price, priceType }, goods, promised) : goods
    const watchPayment: WatchPayment = (one, { zbCount }, pay) => new PayWindow(mall, one, paidFor, zbCount).pay(pay)
    const answer = mall.purchaseMall(
      {
        ...request,
        ...video,
        mallPrototype: item,
        exchangeCount,
        priceType,
        onOrdered,
        watchPayment,
        isForNow: isForNow ?? (silent && price === 0),
      },
      goods,
      { rechargeJumpReason: 'Z币不足', ...scenes },
    )
    onChecksPassed?.(item, price)
    const answered = await answer
    const result = (await ordered?.endOf(answered)) ?? answered
    if (!result.success) {
      logger.warn('[App-Mall] 购买未成功', mallId, result.code, result.message)
      if (!result.isRecharge && isUncertain(result)) return giveUp(UNCERTAIN_TEXT)
      if (result.parked && !silent) tellWhenSold(goods)
      if (isHeard()) MallUtils.toastPurchaseFailure(result, texts.refused)
      // Asks for new counters, because the player may have bought the item on another device. Open windows then stop
      // offering the item.
      if (isHeard() && result.code && !result.isRecharge) refreshCounters(mall, [item], true)
    }
    if (!result.success || mySelf.UID !== player) return null
    const { rewards: completed = rewards } = result
    if (showRewards) AppEmbedModule.instance.showReciveRewardsComp(completed, showRewards)
    return { item, rewards: completed, result }
  } catch (error) {
    logger.warn('[App-Mall] 购买出错', mallId, error)
    return giveUp(wordsOf(error) || texts.failed)
  } finally {
    sign.end()
    underWay.delete(key)
  }
}

/**
 * Sells premium coin for money. When the premium coin has arrived, the player is shown how much he has got. If the
 * payment fails, he is told why.
 */
export async function buyRecharge(recharge: RechargeRecord, scenes: PayScenes, fromScene: string): Promise<void> {
  const { id, name, price, zbCount } = recharge
  const player = mySelf.UID
  const mall = mallService()
  if (!mall) return
  const rewards = [{ itemType: -1, itemId: 0, itemName: 'Z币', itemNum: zbCount, icon: ICON_ZB }]
  try {
    const payWindow = new PayWindow(mall, {}, { name, rewards, fromScene }, zbCount)
    const result = await payWindow.pay((witness) => mall.rechargeZb(String(id), name, Number(price), scenes, witness))
    if (mySelf.UID !== player) return
    if (result.success) AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene })
    else MallUtils.toastPurchaseFailure(result)
  } catch (error) {
    logger.warn('[App-Mall] 充值出错', id, error)
    toast(wordsOf(error) || TEXTS.failed)
  }
}

/** Makes an item from `unlisted`, for an order whose item is missing in the operator's files. */
function standInFor({ mallId, unlisted, priceType = MallPriceType.ZB }: Order): MallPrototype | null {
  if (!mallId || !unlisted) return null
  const { name, price } = unlisted
  return new MallPrototype({
    item_id: mallId,
    item_type: MallItemType.Gift,
    display_name: name,
    price,
    price_type: priceType,
  })
}

const wordsOf = (error: unknown): string => (error instanceof Error ? error.message : '')

/**
 * Returns a function that lists the rewards of `count` pieces of the item. On some pieces the player gets an extra
 * gift, which the mall calls a discount. How many such pieces he has left is read before the purchase, because the
 * purchase uses them up.
 */
function promiseOf(item: MallPrototype): (count: number) => RewardRecord[] {
  const all = MallUtils.parseMallRewards(item)
  const usual = MallUtils.parseMallRewards(item, { useDiscount: false }).length
  const extras = item.getDiscountTimes(mallService()?.getMallDynData(item.itemId))
  return (count) =>
    all.map((reward, index) => ({
      ...reward,
      itemNum: reward.itemNum * (index < usual ? count : Math.min(count, extras)),
    }))
}

/**
 * Used when the player pays money for several pieces of an item. The payment buys only the first piece. When this piece
 * has come, `complete` orders as many of the other pieces as the player's premium coin pays for. On a later day
 * `complete` orders none, because offers and prices are valid for one day.
 */
function firstOf(
  mall: MallService,
  request: PurchaseRequest & { price: number },
  goods: Goods,
  promised: (count: number) => RewardRecord[],
): Goods {
  const ordered = serverNow()
  const first = promised(1)
  const { price, exchangeCount = 1 } = request
  let others = exchangeCount - 1
  const complete = async (isPaid: boolean) => {
    const player = mySelf.UID
    // The other pieces are ordered only once. If the player pays again from the same window, he gets one more piece.
    const wanted = others
    others = 0
    const isToday = isPaid && daysBetween(ordered, serverNow()) === 0
    // Waits for the payment's premium coin, which the lobby may report two seconds late. Without a connection to the
    // lobby the app doesn't know the balance, and orders all the other pieces.
    if (isToday) await poll(() => mySelf.zb >= price * wanted, 4, 500)
    const affordable = isNetworkReady() ? Math.floor(mySelf.zb / price) : wanted
    const count = isToday ? Math.min(wanted, affordable) : 0
    if (mySelf.UID !== player) return first
    const all = promised(1 + count)
    const rewards = all.map((each, index) => ({ ...each, itemNum: each.itemNum - first[index]!.itemNum }))
    const rest: Goods = { ...goods, rewards: rewards.filter(({ itemNum }) => itemNum > 0) }
    let delivery: Delivery | undefined
    const onOrdered = (order: MallOrder) => (delivery = new Delivery(mall, order, rest))
    const answer = count > 0 ? await mall.exchange({ ...request, exchangeCount: count, onOrdered }, rest) : null
    const result = answer && (await delivery?.endOf(answer))
    const mayCome = !!result && !result.success && (result.parked || isUncertain(result))
    if (result?.parked) tellWhenSold(rest)
    const bought = result?.success ? 1 + count : 1
    const end = mayCome ? '可能延迟到账，未购得的部分留作Z币余额' : '未购得，款项留作Z币余额'
    const missing = 1 + wanted - bought
    if (missing > 0 && mySelf.UID === player) toast(`已购得${bought}组${goods.name}，其余${missing}组${end}`, 4)
    return result?.success ? all : first
  }
  return { ...goods, rewards: first, complete }
}

/** The sign that the player has to wait. It appears `SLOW` milliseconds after `start`, unless `end` comes before. */
function waitingSign() {
  let timer = 0
  let endWait = () => {}
  return {
    start(): void {
      timer = clock.setTimeout(() => {
        endWait = beginWait()
      }, SLOW)
    },
    end(): void {
      clock.clearTimeout(timer)
      endWait()
    },
  }
}

const paidByVideo = () => ({
  thirdAdId: AppAds.getCommonRewardAdId(),
  thirdAdPlatform: TOVI.Service.instance().getAdPlatform(),
})
