import type { PayWitness } from '../../sdk/core/sdk-types'
import type { RewardRecord } from '../ui/app-embed-module'
import type { GrantedItem } from './give-items'
import type { MallOrder } from './mall-order'
import type { MallPriceType, MallPrototype } from './mall-prototype'

export interface PurchaseRequest {
  mallId?: number
  mallPrototype?: MallPrototype
  priceType?: MallPriceType
  /** For one; a template's own price counts before it. */
  price?: number
  /** 1 when absent. */
  exchangeCount?: number
  syncPkgFlag?: boolean
  fastUseFlag?: boolean
  mallInstId?: number
  /** The rewarded video with which the player pays. */
  thirdAdId?: string | number
  thirdAdPlatform?: string | number
  lotteryId?: string | number
  aristocrat_scheme_id?: number
  /** The recharge to take when the balance is short. */
  rechargeId?: number
  /**
   * While the lobby is away it fails instead of waiting: for what is worth nothing later, and for what the app asks for
   * by itself at each login.
   */
  isForNow?: boolean
  /** The player has answered all questions; from now on he waits for the server. */
  onOrdered?(order: MallOrder): void
  /** Runs the payment, where one is needed, and has the last word on how it has ended. */
  watchPayment?: WatchPayment
}

export type WatchPayment = (
  request: PurchaseRequest,
  recharge: RechargeRecord,
  pay: (witness?: PayWitness) => Promise<PurchaseResult>,
) => Promise<PurchaseResult>

/** The caller's own; it comes back with the `MallExchangeSuc` event. */
export type PurchaseOption = object | null

/** Where the player came from, for the payment's reports. */
export interface PayScenes {
  openScenes?: string
  buyScenes?: string
  rechargeJumpReason?: string
}

/** What the server has granted. */
export interface MallItemResData {
  givepkg_items?: GrantedItem[]
  /** On top, for VIPs. */
  aristocrat_extra_pkg_infos?: GrantedItem[]
  /** Proves the purchase when the item is used at once. */
  voucher?: string
}

/** How a purchase went. */
export interface PurchaseResult {
  /** It went by way of a payment. */
  isRecharge: boolean
  success: boolean
  message?: string
  code?: number
  /** The player said no when he was asked. */
  declined?: boolean
  /** The order waits for the lobby; `MallExchangeSuc` tells when it has gone through. */
  parked?: boolean
  /** The player left the payment. */
  cancelled?: boolean
  /** The payment goes on outside the app. There is nothing to tell yet. */
  handedOver?: boolean
  /** What he has got, where neither the order nor an answer says it. */
  rewards?: RewardRecord[]
  mallItemResData?: MallItemResData
}

export interface RechargeRecord {
  id: number
  name: string
  /** In yuan. */
  price: number | string
  /** The premium coin that it brings. */
  zbCount: number
  [more: string]: unknown
}
