import { Severity } from '../../../framework/core/enums'
import { EVT } from '../../../framework/core/evt'
import { logger } from '../../../framework/core/logger'
import { Singleton } from '../../../framework/core/singleton'
import { mySelf } from '../../../framework/managers/my-self'
import { isUncertain } from '../../../framework/services/mall-order'
import { MallPriceType } from '../../../framework/services/mall-prototype'
import type { PurchaseResult } from '../../../framework/services/mall-types'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { toast } from '../../../framework/ui/tell'
import { mallItem, mallService } from '../../../hall/common/purchase'
import { mvc } from '../../../net/core/mvc'
import { clock } from '../../../platform/base/clock'
import { UNCERTAIN_TEXT } from '../../../sdk/http/failure-text'
import { CrashDef, CrashErrorCode } from '../../../shell/report/crash-def'
import { reportFault } from '../../../shell/report/report-fault'
import { currentClient } from '../../client/current-client'
import { BUY_SCENES, beanPrice } from './catalogue'

/**
 * Times in milliseconds. If the player throws the same item several times, the items are bought together. The order is
 * sent when `cacheWindow` has passed without another throw, or when `batchThreshold` items are needed.
 */
const DEFAULT_CONFIG = { cacheWindow: 500, batchThreshold: 10, useInterval: 200, clickCooldown: 100 }
const MAX_BATCH_USE_COUNT = 99
const BALANCE_TOAST_INTERVAL = 1000
const PURCHASE_BLOCK_MS = 2000
const CANT_AFFORD = 1606071

/**
 * After a throw, the lobby may still count the thrown item in the player's bag. So for this many milliseconds at most,
 * the app subtracts the item itself.
 */
const BAG_LAG = 3000

const FAILED = '购买出错，请重试'

const TAG = '[InteractiveItemModule]'

interface Throw {
  itemId: number
  targetUserId: number
  count: number
  /** How the item was bought. Missing if the item comes out of the player's bag. */
  bought?: { mallItemId: number; voucher: string }
}

/** Throws of the same item, for which the items are bought together. */
interface Batch {
  mallItemId: number
  price: number
  throws: Throw[]
  lastUpdateTime: number
  isOrdered: boolean
}

const countOf = (throws: readonly Throw[]) => throws.reduce((sum, { count }) => sum + count, 0)

/**
 * Lets the player throw items ("props") at other players. Items that his bag lacks are bought first, several at once.
 * The throws are sent to the room one after the other.
 */
@Singleton()
export class InteractiveItemModule {
  private static _instance: InteractiveItemModule | undefined
  static get instance(): InteractiveItemModule {
    InteractiveItemModule._instance ??= new InteractiveItemModule()
    return InteractiveItemModule._instance
  }

  private readonly batches = new Set<Batch>()
  private readonly uses: Throw[] = []
  /** Items that the player has already thrown, but that the lobby still counts as being in his bag. */
  private uncounted: { itemId: number; until: number }[] = []
  private timer = 0
  private nextClick = 0
  private nextToast = 0
  private purchaseBlockedUntil = 0
  private isOver = false

  init(): void {
    mvc.on(EVT.UpdateUserItem, this.onCounted, this)
  }

  /**
   * Drops all throws that are still waiting. The player loses nothing: items that weren't ordered yet cost nothing, and
   * the server keeps the items that he has already bought.
   */
  dispose(): void {
    this.isOver = true
    clock.clearTimeout(this.timer)
    mvc.offAll(this)
  }

  /** Returns whether the throw is accepted. A refused throw costs nothing. */
  useInteractiveItem(itemId: number, targetUserId: number, count: number, mallItemId: number): boolean {
    if (clock.now() < this.nextClick) return false
    this.nextClick = clock.now() + DEFAULT_CONFIG.clickCooldown

    const held = Math.min(count, this.available(itemId))
    if (held < count && !this.buyLater({ itemId, targetUserId, count: count - held }, mallItemId)) return false
    this.throwFromBag({ itemId, targetUserId, count: held })
    this.wake()
    return true
  }

  private throwFromBag({ itemId, targetUserId, count }: Throw): void {
    if (count > MAX_BATCH_USE_COUNT)
      logger.warn(`${TAG} Batch use count limit exceeded. Requested: ${count}, Cap: ${MAX_BATCH_USE_COUNT}`)
    for (let i = 0; i < Math.min(count, MAX_BATCH_USE_COUNT); i++) this.uses.push({ itemId, targetUserId, count: 1 })
  }

  /** How many of these items the player's bag holds, without the items that earlier throws still need. */
  private available(itemId: number): number {
    this.uncounted = this.uncounted.filter(({ until }) => until > clock.now())
    const promised = [...this.uses.filter(({ bought }) => !bought), ...this.uncounted]
    return Math.max(0, mySelf.getItemNum(itemId) - promised.filter((each) => each.itemId === itemId).length)
  }

  private onCounted(itemId: number): void {
    const oldest = this.uncounted.findIndex((each) => each.itemId === itemId)
    if (oldest >= 0) this.uncounted.splice(oldest, 1)
  }

  private buyLater(missing: Throw, mallItemId: number): boolean {
    const price = beanPrice(mallItemId)
    if (clock.now() < this.purchaseBlockedUntil || !this.canAfford(price * missing.count)) {
      this.warnOfBalance()
      return false
    }
    const open = [...this.batches].find((batch) => batch.mallItemId === mallItemId && !batch.isOrdered)
    const batch = open ?? { mallItemId, price, throws: [], lastUpdateTime: 0, isOrdered: false }
    batch.throws.push(missing)
    batch.lastUpdateTime = clock.now()
    this.batches.add(batch)
    return true
  }

  /**
   * Whether the player can pay `cost` and all open orders, and then still has the coins that the hand and the room
   * require.
   */
  private canAfford(cost: number): boolean {
    const owed = [...this.batches].reduce((sum, { price, throws }) => sum + price * countOf(throws), cost)
    return owed === 0 || mySelf.happybean - owed >= Math.max(currentClient()?.lockHbNum ?? 0, roomCtrl.scoreMin)
  }

  private async order(batch: Batch): Promise<void> {
    const { mallItemId, price, throws } = batch
    const mallPrototype = mallItem(mallItemId)
    const mall = mallService()
    batch.isOrdered = true
    try {
      if (!mallPrototype || !mall) {
        const code = CrashErrorCode.Game218MallPrototypeNotFound
        return reportFault(CrashDef.xvGamingFail, code, `mallItemId: ${mallItemId}`, Severity.Warning)
      }
      const order = { mallPrototype, price, priceType: MallPriceType.Hpbean, exchangeCount: countOf(throws) }
      const forNow = { isForNow: true, syncPkgFlag: true, fastUseFlag: true }
      const result = await mall.purchaseMall({ ...order, ...forNow }, {}, BUY_SCENES)
      if (this.isOver) return
      if (!result.success) return this.onRefused(result)
      const voucher = result.mallItemResData?.voucher
      for (const each of throws) {
        // If the mall sends no voucher, it has put the items into the player's bag. So the items are thrown from there.
        if (voucher) this.uses.push({ ...each, bought: { mallItemId, voucher } })
        else this.throwFromBag(each)
      }
      this.purchaseBlockedUntil = 0
      this.wake()
    } catch (error) {
      reportFault(CrashDef.xvGamingFail, CrashErrorCode.Game218PurchaseException, String(error))
      toast(FAILED)
    } finally {
      this.batches.delete(batch)
    }
  }

  private onRefused(result: PurchaseResult): void {
    if (result.code === CANT_AFFORD || result.message?.includes('余额不足')) {
      logger.warn(`${TAG} 余额不足，暂停购买`)
      this.purchaseBlockedUntil = clock.now() + PURCHASE_BLOCK_MS
    }
    if (isUncertain(result)) toast(UNCERTAIN_TEXT)
    // If the result has no code, the purchase has failed before the request reached the server. Then `message` gives
    // the reason.
    else if (result.code === undefined) toast(result.message ?? FAILED)
    else this.warnOfBalance()
  }

  private warnOfBalance(): void {
    if (clock.now() < this.nextToast) return
    this.nextToast = clock.now() + BALANCE_TOAST_INTERVAL
    toast('请保留足够的财富在游戏中！')
  }

  private wake(): void {
    this.timer ||= clock.setTimeout(() => this.beat(), DEFAULT_CONFIG.useInterval)
  }

  private beat(): void {
    const { batchThreshold, cacheWindow } = DEFAULT_CONFIG
    this.timer = 0
    for (const batch of this.batches) {
      const isDue = countOf(batch.throws) >= batchThreshold || clock.now() - batch.lastUpdateTime >= cacheWindow
      if (isDue && !batch.isOrdered) this.order(batch)
    }
    const use = this.uses.shift()
    if (use) this.send(use)
    if (this.uses.length > 0 || this.batches.size > 0) this.wake()
  }

  private send({ itemId, targetUserId, count, bought }: Throw): void {
    const client = currentClient()
    if (bought)
      client?.sendConsumeInteractiveItemVoucher(itemId, targetUserId, bought.mallItemId, bought.voucher, count)
    else if (client) {
      client.sendUserInteractiveItem(itemId, targetUserId, false)
      this.uncounted.push({ itemId, until: clock.now() + BAG_LAG })
    }
  }
}
