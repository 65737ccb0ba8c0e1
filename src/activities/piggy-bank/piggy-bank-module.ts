import { ask } from '../../framework/core/ask'
import { logger } from '../../framework/core/logger'
import { configMgr } from '../../framework/managers/config-mgr'
import { mySelf } from '../../framework/managers/my-self'
import { ConditionUtils } from '../../framework/services/condition-utils'
import { MallPriceType } from '../../framework/services/mall-prototype'
import { buyMallItem, mallItem, timesLeft } from '../../hall/common/purchase'
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { getSavingBoxByIds } from '../../sdk/http'
import { createRedTip } from '../../shell/common/red-tip'
import {
  defaultTierIndex,
  isAlmostFull,
  labelNamesOf,
  type PiggyBankConfig,
  redTipOf,
  type Tier,
  tiersOf,
} from './tiers'

/** The bus event that is sent when the amounts in the piggy banks may have changed. */
export const SAVINGS_CHANGED = 'piggy_bank_savings_changed'

declare module '../../net/core/mvc' {
  interface BusEvents extends Record<typeof SAVINGS_CHANGED, undefined> {}
}

/** The server's record of a piggy bank. Older servers use the shorter names. */
type BoxRecord = Partial<Record<'saving_box_id' | 'sav_box_id' | 'saving_value' | 'save_value', number | string>>

/**
 * After the player has broken a piggy bank, the server may go on reporting the old amount. For this many milliseconds
 * the app ignores the old amount and shows the piggy bank as empty.
 */
const LONGEST_LAG = 60000

const config = () => configMgr.getConfig<PiggyBankConfig>('piggyBank') ?? {}

/** The player's piggy banks, with the amounts that the server last reported. */
export class PiggyBankModule {
  static readonly instance = new PiggyBankModule()

  readonly redTip = createRedTip(0)
  tiers: readonly Tier[] = []
  private upLevel = false
  private uid = 0
  /**
   * The piggy banks that the player has broken, for as long as the server may report their old amounts. `counted` is
   * the old amount, and `heardAt` is when the app learned that the piggy bank was broken.
   */
  private readonly broken = new Map<Tier, { counted: number; heardAt: number }>()
  /** The latest request for the amounts. Answers to earlier ones are ignored. */
  private request: Promise<boolean> | null = null

  /**
   * Prepares the piggy banks at each login. If the player has only reconnected, the amounts in them stay until the
   * server's next answer, because the window may be open.
   */
  welcome(uid: number): void {
    this.request = null
    if (uid === this.uid && this.tiers.length > 0) return
    const { upLevel, tiers, missing } = tiersOf(config(), uid)
    if (missing.length > 0) logger.warn(`[PiggyBankModule] 分组配置缺失档位 id=${missing}，实际组内 ${tiers.length} 档`)
    this.uid = uid
    this.upLevel = upLevel
    this.tiers = tiers
    this.broken.clear()
    this.announce()
  }

  getRuleContent = (): string => config().ruleContent ?? ''
  getTips = (): string[] => config().tips ?? []

  isPopActive(): boolean {
    return this.tiers.some((tier) => isAlmostFull(tier) && timesLeft(tier.piggyBankMallId) > 0)
  }

  getDefaultTierIndex(): number {
    return this.upLevel ? defaultTierIndex(this.tiers, ConditionUtils.checkLabelCondition) : 0
  }

  getDefaultTierUserTag(): { item_name: string; item_num: number }[] {
    const tier = this.tiers[this.getDefaultTierIndex()]
    const names = tier ? labelNamesOf(tier) : []
    return names.map((name) => ({ item_name: name, item_num: Number(ConditionUtils.resolveVar(name)?.value) || 0 }))
  }

  /**
   * Asks the server for the amounts in the piggy banks. If a request is already under way, its answer is used. False if
   * the request fails; the amounts then stay as they were.
   */
  requestAllTierInfo(): Promise<boolean> {
    return this.request ?? this.forceRequestAllTierInfo()
  }

  forceRequestAllTierInfo(): Promise<boolean> {
    const request: Promise<boolean> = this.askBoxes().then((boxes) => {
      if (this.request !== request) return this.request ?? false
      this.request = null
      for (const box of boxes ?? []) this.take(box)
      this.announce()
      return boxes !== null
    })
    this.request = request
    return request
  }

  /**
   * Empties a piggy bank that the player has broken. `counted` is the amount that the piggy bank held. If the server
   * later reports less than `counted`, these are coins that the player has saved since.
   */
  clearTierSaveValue(tier: Tier, counted: number): void {
    this.broken.set(tier, { counted, heardAt: clock.now() })
    tier.savingValue = 0
    this.announce()
  }

  /** Whether the server may still report the old amount of a piggy bank that the player has broken. */
  get isServerLate(): boolean {
    return this.broken.size > 0
  }

  /**
   * Gets the free items that the larger piggy banks require, without telling the player. Stops at the first failure.
   */
  async checkAndPurchaseQualification(): Promise<void> {
    const granted = new Set<number>()
    for (const { qualificationMallId: mallId, qualificationItemId: itemId } of this.tiers) {
      if (!mallId || !itemId || granted.has(mallId) || mySelf.getItemNum(itemId) > 0) continue
      if (!(await grant(mallId))) return
      granted.add(mallId)
    }
  }

  private async askBoxes(): Promise<BoxRecord[] | null> {
    const saving_box_ids = this.tiers.map(({ piggyBankId }) => piggyBankId)
    if (saving_box_ids.length === 0) return []
    try {
      const boxes = await ask<BoxRecord[]>((hear) => getSavingBoxByIds({ saving_box_ids }, hear))
      return Array.isArray(boxes) ? boxes : null
    } catch (error) {
      logger.warn('[PiggyBankModule] 拉取档位失败', error)
      return null
    }
  }

  private take(box: BoxRecord): void {
    const tier = this.tiers.find(({ piggyBankId }) => piggyBankId === Number(box.saving_box_id ?? box.sav_box_id))
    const value = Number(box.saving_value ?? box.save_value)
    if (!tier || !Number.isFinite(value)) return
    const sale = this.broken.get(tier)
    const isLate = !!sale && value >= sale.counted && clock.now() - sale.heardAt < LONGEST_LAG
    if (!isLate) this.broken.delete(tier)
    tier.savingValue = isLate ? 0 : value
  }

  private announce(): void {
    const words = redTipOf(this.tiers)
    if (words) this.redTip.showTextTip(words)
    else this.redTip.clear()
    mvc.send(SAVINGS_CHANGED)
  }
}

async function grant(mallId: number): Promise<boolean> {
  const priceType = mallItem(mallId)?.priceType
  if (priceType !== MallPriceType.Free) {
    const fault = priceType === undefined ? `原型缺失 mallId=${mallId}` : `非免费 priceType=${priceType}`
    logger.warn(`[PiggyBankModule] 资格商城项${fault}，静默跳过`)
    return false
  }
  const bought = await buyMallItem({ mallId, priceType, syncPkgFlag: true, silent: true })
  logger.info(`[PiggyBankModule] 资格商城项${bought ? '补齐成功' : '购买失败'} mallId=${mallId}`)
  return bought !== null
}
