import { logger } from '../../../framework/core/logger'
import { getService } from '../../../framework/core/service-center'
import { mySelf } from '../../../framework/managers/my-self'
import { MallPriceType, type MallPrototype } from '../../../framework/services/mall-prototype'
import type { RewardRecord } from '../../../framework/ui/app-embed-module'
import { gDef } from '../../../net/defs/g-def'
import type { AristocratInfo } from '../../../net/defs/user-def'
import { theMyself } from '../../../net/lobby/model/plaza-user'
import { AppConfigMgr } from '../../../shell/common/app-config-mgr'
import { MallUtils } from '../../../shell/common/mall-utils'
import { Utils } from '../../../shell/common/utils'
import { buyMallItem, mallService } from '../../common/purchase'

export const MAX_LEVEL = 15

export interface Privilege {
  /** The description for the player. It may contain markup for colours. */
  des?: string
}

export interface Decoration extends Privilege {
  preview?: boolean
  itemId?: number
  /**
   * The id of a free mall item that gives the decoration to players who reached this level before the level had a
   * decoration.
   */
  retroactiveMallId?: number
}

/** The operator's settings for one VIP level. */
export interface CfgAristocrat {
  /** The total of VIP points that a player needs for this level. */
  lvPt: number
  freeMallId?: number
  rechargeMallId?: number
  lvUpGift?: Privilege
  frame?: Decoration
  table?: Decoration
  task?: Privilege
  Marquee?: Privilege & { type: number }
  relief?: Privilege
  kickOut?: Privilege
  /** The bonus on the shop's coin packs. Its percentage stands only in the text `des`. */
  shopBean?: Privilege
}

export interface GiftInfo {
  id: number
  rewards: RewardRecord[]
  zbPrice: number
  /** How often the player can still buy the item. */
  purchaseTotalLimitTimes: number
}

const levelsUpTo = (level: number) => Array.from({ length: Math.min(level, MAX_LEVEL) }, (_, index) => index + 1)

function findPack(mallId?: number) {
  const mall = mallService()
  const item = mallId && getService('AppContentService')?.getMallPrototypeByItemId(mallId)
  if (!mall || !item) return null
  const [canBuy, left] = item.getPurchasableTimes(mall.getMallDynData(mallId))
  return { item, canBuy, left }
}

/** The VIP programme: the player's level, and what each level gives. All of it is read anew at each call. */
export class AristocratModule {
  static readonly instance = new AristocratModule()

  private isClaiming = false

  /** The id of this app's VIP programme. A player can have records of several programmes. */
  get schemeId(): number {
    return AppConfigMgr.instance.getAppConfig().aristocratSchemeId ?? 0
  }

  getMyAristocratInfo(): AristocratInfo | null {
    return mySelf.getAristocratInfoById(this.schemeId)
  }

  getAristocratLevel(): number {
    return this.getMyAristocratInfo()?.level ?? 0
  }

  getAristocratCfgByLevel(level: number): CfgAristocrat | null {
    return AppConfigMgr.instance.getAristocratConfig<Record<number, CfgAristocrat>>()?.[level] ?? null
  }

  getLevelNeedPoint(level: number): number {
    return this.getAristocratCfgByLevel(level)?.lvPt ?? 0
  }

  /**
   * Whether the player has enough points for a higher level than his present one. This happens when his VIP status is
   * frozen and a month card lends him a lower level. The app then mustn't tell him how much he has to pay for the next
   * level.
   */
  isLent({ level, point }: Pick<AristocratInfo, 'level' | 'point'>): boolean {
    return level < MAX_LEVEL && point >= this.getLevelNeedPoint(level + 1)
  }

  getGiftInfoByLevel(level: number, isFree: boolean): GiftInfo | null {
    const pack = findPack(this.getAristocratCfgByLevel(level)?.[isFree ? 'freeMallId' : 'rechargeMallId'])
    if (!pack) return null
    const { item, left } = pack
    const [zbPrice] = item.getPrice(MallPriceType.ZB)
    return { id: item.itemId, rewards: MallUtils.parseMallRewards(item), zbPrice, purchaseTotalLimitTimes: left }
  }

  /**
   * Whether a free VIP gift is left for the player. Also true while his VIP status is frozen, although he can't claim
   * then.
   */
  hasClaimableFreeGift(): boolean {
    const isLeft = (level: number) => (this.getGiftInfoByLevel(level, true)?.purchaseTotalLimitTimes ?? 0) > 0
    return levelsUpTo(this.getAristocratLevel()).some(isLeft)
  }

  /** The bonus on coin packs at the player's level, or at the next higher level that has one. */
  getShopBeanAristocratInfo(): { level: number; percentage: number } | null {
    const info = this.getMyAristocratInfo()
    if (!info) return null
    for (const level of levelsUpTo(MAX_LEVEL)) {
      const bonus = level >= info.level && this.getAristocratCfgByLevel(level)?.shopBean
      if (bonus) return { level, percentage: Number(/(\d+(?:\.\d+)?)%/.exec(bonus.des ?? '')?.[1] ?? 0) }
    }
    return null
  }

  /**
   * Estimates the VIP bonus that the player gets on a coin pack, for a purchase whose answer hasn't come. Null if his
   * level has no bonus.
   */
  getShopBeanExtraReward(item: MallPrototype): RewardRecord | null {
    const info = this.getMyAristocratInfo()
    const bonus = this.getShopBeanAristocratInfo()
    if (!info || info.isFrozen || !bonus || bonus.level > info.level) return null
    const amount = Math.round((MallUtils.getRawRewardCount(item) * bonus.percentage) / 100)
    const type = item.givepkg[0]?.item_type ?? gDef.GiveItemType.GIVE_ITEM_TYPE_HB
    return amount > 0 ? Utils.createReward(type, 0, amount) : null
  }

  isItemOwned(itemId: number): boolean {
    return theMyself.getItemByID(itemId)?.isHold()[0] ?? false
  }

  /**
   * Returns the id of the free mall item with which the player can still get this decoration. Null if he already has
   * the decoration, or can't get it.
   */
  checkRetroactiveItem({ itemId, retroactiveMallId }: Decoration = {}): number | null {
    if (!itemId || !retroactiveMallId || this.isItemOwned(itemId)) return null
    const pack = findPack(retroactiveMallId)
    return pack?.canBuy && pack.left !== 0 ? retroactiveMallId : null
  }

  /**
   * Claims a decoration that was added to a VIP level after the player had reached the level. He isn't told of a
   * failure, because the VIP page tries again when it opens the next time.
   */
  async purchaseRetroactive(mallId: number): Promise<void> {
    const order = { mallId, priceType: MallPriceType.Free, aristocrat_scheme_id: this.schemeId, silent: true }
    if (!(await buyMallItem(order))) logger.warn(`[AristocratModule] 贵族装扮补购失败 mallId=${mallId}`)
  }

  async autoRetroactivePurchase(): Promise<void> {
    const info = this.getMyAristocratInfo()
    if (this.isClaiming || !info || info.isFrozen) return
    const due = levelsUpTo(info.level)
      .map((level) => this.getAristocratCfgByLevel(level))
      .flatMap((row) => [row?.frame, row?.table])
      .flatMap((decoration) => this.checkRetroactiveItem(decoration) ?? [])
    if (due.length === 0) return
    this.isClaiming = true
    await Promise.all(due.map((mallId) => this.purchaseRetroactive(mallId)))
    this.isClaiming = false
  }
}
