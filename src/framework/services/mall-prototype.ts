import { dayStart, monthStart, weekStart } from '../../sdk/http/calendar'
import { serverNow } from '../core/server-time'
import type { GiveItem } from './give-items'
import type { MallItemType, MallPriceType, SaleTarget } from './mall-enums'

export * from './mall-enums'

/** The kind of period for which a purchase limit counts. */
enum LimitPeriod {
  /** A number of days, given in `purchase_limit_days`. */
  Days = 1,
  Day = 2,
  /** Begins on Monday. */
  Week = 3,
  Month = 4,
}

/** A mall item in the operator's files. Any field may be missing. */
export interface MallItemRecord {
  /** The item's id. In purchases the same id is called `mallId`. */
  item_id?: number
  display_name?: string
  display_desc?: string
  item_type?: MallItemType
  /** For a currency, `item_param1` is the amount. For an item, `item_param1` is its id and `item_param2` how many. */
  item_param1?: number
  item_param2?: number
  givepkg?: GiveItem[]
  /** What a purchase gives in addition, as long as the player has discounted purchases left. */
  discount_givepkg?: GiveItem[]
  price_type?: MallPriceType
  price?: number
  /** The price in a second currency. */
  price2_type?: MallPriceType
  price2?: number
  /** How often a player may buy the item in one period; 0 for no limit. */
  purchase_limit_times?: number
  purchase_limit_days?: number
  limit_purchase_period_type?: number
  /** How often a player may buy the item in total; 0 for no limit. */
  purchase_total_limit_times?: number
  discountable_times?: number
  limit_free_times?: number
  sale_target?: SaleTarget
  status?: number
  sort?: number
  /** The categories in which the shops list the item, such as "scene". */
  taxonomy?: string[]
  image_path?: string
  white_channels?: string[]
  black_channels?: string[]
  cert_item_id?: number
  activity_price?: number
  activity_time_range?: string
  activity_discount?: number
  offer_vip_discount?: unknown
  allow_present?: unknown
  price_limit?: number
  price2_limit?: number
  limit_present_times?: number
  limit_present_period?: number
  limit_presented_times?: number
  limit_presented_period?: number
}

const defaults = () => ({
  item_id: 0,
  display_name: '',
  display_desc: '',
  item_type: 0 as MallItemType,
  givepkg: [] as GiveItem[],
  price_type: 0 as MallPriceType,
  price: 0,
  sale_target: 0 as SaleTarget,
  status: 0,
})

type Defaults = ReturnType<typeof defaults>
type Complete = Omit<MallItemRecord, keyof Defaults> & Defaults

type CamelCase<Key extends string> = Key extends `${infer First}_${infer Rest}`
  ? `${First}${Capitalize<CamelCase<Rest>>}`
  : Key

/** The fields of a mall item's record under camel-case names, such as `itemId` for `item_id`. */
type Properties = { readonly [Key in keyof Complete as CamelCase<Key>]: Complete[Key] }

const camelCase = (key: string) => key.replace(/_(.)/g, (_, letter: string) => letter.toUpperCase())

const RecordProperties = class {
  constructor(record: object) {
    for (const [key, value] of [...Object.entries(defaults()), ...Object.entries(record)]) {
      const name = camelCase(key)
      // The record comes from outside, so none of its fields may replace a method.
      const isTaken = name in this && !Object.hasOwn(this, name)
      if (value != null && !isTaken) Object.assign(this, { [name]: value })
    }
  }
} as new (
  record: object,
) => Properties

const limitOf = (times: unknown): number => (typeof times === 'number' ? Math.max(times, 0) : 0)
const within = (left: number, limit: number): number => Math.min(Math.max(left, 0), limit)

/**
 * An item of the mall. Each item has only one `MallPrototype`, even if several of the operator's shops (mall instances)
 * sell the item.
 */
export class MallPrototype extends RecordProperties {
  constructor(private readonly record: MallItemRecord = {}) {
    super(record)
  }

  getRawData(): MallItemRecord {
    return { ...this.record }
  }

  /** Whether the item has a limit, so that the server counts how often the player buys it. */
  get isCounted(): boolean {
    const { purchaseLimitTimes, purchaseTotalLimitTimes, limitFreeTimes, discountableTimes } = this
    return [purchaseLimitTimes, purchaseTotalLimitTimes, limitFreeTimes, discountableTimes].some(
      (times) => Number(times) > 0,
    )
  }

  /**
   * Gives whether the player may buy the item, how many purchases he has left, and how many the limit allows. Without a
   * limit, both numbers are 0.
   */
  getPurchasableTimes(counters?: MallDynData | null): [canBuy: boolean, left: number, limit: number] {
    const inPeriod = limitOf(this.purchaseLimitTimes)
    const inTotal = limitOf(this.purchaseTotalLimitTimes)
    if (!inPeriod && !inTotal) return [true, 0, 0]
    const isFresh = !counters || this.hasPeriodEnded(counters.updateTime)
    const left = Math.min(
      inPeriod ? within(isFresh ? inPeriod : counters.purchasableTimes, inPeriod) : Infinity,
      inTotal ? within(counters ? counters.purchasableTotalTimes : inTotal, inTotal) : Infinity,
    )
    return [left > 0, left, Math.min(inPeriod || Infinity, inTotal || Infinity)]
  }

  /**
   * Starts the counters anew if their period has ended. Call this before a purchase lowers the counters, or the
   * purchase would count for the old period.
   */
  renew(counters: MallDynData): void {
    if (!this.hasPeriodEnded(counters.updateTime)) return
    counters.purchasableTimes = limitOf(this.purchaseLimitTimes)
    counters.updateTime = serverNow()
  }

  /** How many more purchases of the item bring the player the extra gift `discountGivepkg`. */
  getDiscountTimes(counters?: MallDynData | null): number {
    return this.discountGivepkg?.length ? (counters?.discountableTimes ?? 0) : 0
  }

  /** The price in the currency `type`, or the main price if the item has no price in that currency. */
  getPrice(type?: MallPriceType | null): [price: number, type: MallPriceType] {
    const { price, priceType, price2, price2Type } = this
    return type != null && type === price2Type && price2 != null ? [price2, price2Type] : [price, priceType]
  }

  private hasPeriodEnded(since: number): boolean {
    const now = serverNow()
    const period = this.limitPurchasePeriodType
    if (period === LimitPeriod.Days) {
      const days = this.purchaseLimitDays ?? 0
      return days > 0 && now - since >= days * 86400000
    }
    return startOfPeriod(since, period) !== startOfPeriod(now, period)
  }
}

/** The start of the day, week or month that contains `time`; 0 for other periods. */
function startOfPeriod(time: number, period?: LimitPeriod): number {
  if (period === LimitPeriod.Day) return dayStart(time)
  if (period === LimitPeriod.Week) return weekStart(time)
  if (period === LimitPeriod.Month) return monthStart(time)
  return 0
}

/** The counters of an item, as the server sends them: how often the player may still buy the item. */
export interface MallCounterRecord {
  mall_item_id?: number
  mall_inst_id?: number
  purchasable_times?: unknown
  discountable_times?: unknown
  limit_free_times?: unknown
  daily_limit_qty?: unknown
  daily_limit_qty_balance?: unknown
  purchasable_total_times?: unknown
}

const count = (value: unknown): number => (typeof value === 'number' && !Number.isNaN(value) ? value : 0)

/** The counters of an item: how often the player can still buy it, as the server last said. */
export class MallDynData {
  mallItemId?: number
  mallInstId?: number
  /** How many purchases are left in the period that contains `updateTime`. */
  purchasableTimes = 0
  purchasableTotalTimes = 0
  discountableTimes = 0
  limitFreeTimes = 0
  dailyLimitQty = 0
  dailyLimitQtyBalance = 0
  /** When the counters were last known to be right, in milliseconds by the server's clock. */
  updateTime = 0
  /** When a sale last lowered the counters on this device, by the device's clock. */
  loweredAt = 0

  static fromVo(record: MallCounterRecord, time?: number): MallDynData {
    const counters = new MallDynData()
    counters.updateFrom(record, time)
    return counters
  }

  updateFrom(record: MallCounterRecord, time = serverNow()): void {
    this.mallItemId = record.mall_item_id
    this.mallInstId = record.mall_inst_id
    this.purchasableTimes = count(record.purchasable_times)
    this.purchasableTotalTimes = count(record.purchasable_total_times)
    this.discountableTimes = count(record.discountable_times)
    this.limitFreeTimes = count(record.limit_free_times)
    this.dailyLimitQty = count(record.daily_limit_qty)
    this.dailyLimitQtyBalance = count(record.daily_limit_qty_balance)
    this.updateTime = time
  }

  decreaseAllLimitTimes(times = 1): void {
    for (const name of ['purchasableTimes', 'purchasableTotalTimes', 'limitFreeTimes', 'discountableTimes'] as const)
      this[name] = Math.max(this[name] - times, 0)
  }
}
