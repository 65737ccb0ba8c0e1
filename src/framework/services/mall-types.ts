import type { PayWitness } from '../../sdk/core/sdk-types'
import type { RewardRecord } from '../ui/app-embed-module'
import type { GrantedItem } from './give-items'
import type { MallOrder } from './mall-order'
import type { MallPriceType, MallPrototype } from './mall-prototype'

/** What the player wants to buy, and how he pays for it. */
export interface PurchaseRequest {
  mallId?: number
  mallPrototype?: MallPrototype
  priceType?: MallPriceType
  /**
   * The price of one item. Ignored if the operator's content lists the item, because `mallPrototype` then has the
   * price.
   */
  price?: number
  /** How many of the item to buy; 1 when missing. */
  exchangeCount?: number
  syncPkgFlag?: boolean
  fastUseFlag?: boolean
  mallInstId?: number
  /** The rewarded video with which the player pays. */
  thirdAdId?: string | number
  thirdAdPlatform?: string | number
  lotteryId?: string | number
  aristocrat_scheme_id?: number
  /**
   * The id of the recharge (premium coin for money) that the player is offered when his balance is too low. If missing,
   * the service chooses a recharge that is large enough.
   */
  rechargeId?: number
  /**
   * If true, the order fails while the app isn't connected to the lobby, instead of waiting for the connection. Meant
   * for goods that are worth nothing later, and for orders that the app repeats by itself at each login.
   */
  isForNow?: boolean
  /** Called for an order without a payment, after the player has agreed and before the order is sent. */
  onOrdered?(order: MallOrder): void
  /**
   * Called when the order needs a payment. This function has to start the payment, and gives the result of the
   * purchase.
   */
  watchPayment?: WatchPayment
}

/** `pay` asks the player to pay `recharge`, and resolves with the result that the payment SDK reports. */
export type WatchPayment = (
  request: PurchaseRequest,
  recharge: RechargeRecord,
  pay: (witness?: PayWitness) => Promise<PurchaseResult>,
) => Promise<PurchaseResult>

/**
 * Any object of the caller. The event `MallExchangeSuc` contains the same object, so that the caller recognises his
 * order.
 */
export type PurchaseOption = object | null

/** Where in the app the player has ordered, and why: for the analytics of the payment. */
export interface PayScenes {
  openScenes?: string
  buyScenes?: string
  rechargeJumpReason?: string
}

/** What the mall answers when it has carried out an order. */
export interface MallItemResData {
  givepkg_items?: GrantedItem[]
  /** What a VIP gets in addition. */
  aristocrat_extra_pkg_infos?: GrantedItem[]
  /**
   * Proves to the room that the player has bought the item. Needed if the player uses the item right after the
   * purchase.
   */
  voucher?: string
}

/** How a purchase has ended. */
export interface PurchaseResult {
  /** Whether the player had to pay money, because his balance was too low or because he wanted to buy premium coin. */
  isRecharge: boolean
  success: boolean
  message?: string
  code?: number
  /** The player was asked whether he agrees to the price, and said no. */
  declined?: boolean
  /**
   * Whether the order waits until the app is connected to the lobby again. `MallExchangeSuc` is sent when the mall has
   * carried out the order.
   */
  parked?: boolean
  /** The player has closed the payment without paying, as far as the SDK knows. */
  cancelled?: boolean
  /** If true, show the player no message about the result, for example because he pays outside the app. */
  handedOver?: boolean
  /**
   * The rewards that the player has got. Set only if they differ from the promised ones and `mallItemResData` is
   * missing.
   */
  rewards?: RewardRecord[]
  mallItemResData?: MallItemResData
}

export interface RechargeRecord {
  id: number
  name: string
  /** In yuan. */
  price: number | string
  /** The premium coin that the recharge brings. */
  zbCount: number
  [more: string]: unknown
}
