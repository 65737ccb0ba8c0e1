import { EVT } from '../../framework/core/evt'
import { isNetworkReady } from '../../framework/core/server-time'
import { mySelf } from '../../framework/managers/my-self'
import { isOwn, type MallOrder, OrderState } from '../../framework/services/mall-order'
import type { OrderBook } from '../../framework/services/order-book'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { mvc } from '../../net/core/mvc'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { clock } from '../../platform/base/clock'
import { coinsIn } from '../../shell/common/rewards'

/** 'paid': the premium coin has come, but not the item that it was for. */
export type Finding = 'delivered' | 'paid' | 'nothing' | 'unknown'

/** Milliseconds. */
const LOBBY_PATIENCE = 2000

/** Those that were offered. */
const payments: OrderTraces[] = []

/**
 * Reads what has become of an order that nobody reports on. An item shows in the book of orders, premium coin in the
 * balance. Coins and things in the bag prove nothing, since they come from everywhere.
 */
export class OrderTraces {
  private readonly buyer = mySelf.UID
  private readonly coinsBefore = theMyself.getHpBean()
  private readonly bagBefore: number[]
  private zb = mySelf.zb
  private hasZb = false
  private hasZbMoved = false

  /** `rewards` are what the item brings; a payment brings so much premium coin. */
  constructor(
    private readonly book: OrderBook,
    private readonly order: MallOrder,
    private readonly rewards: RewardRecord[],
    readonly zbCount = 0,
  ) {
    this.bagBefore = rewards.map(inBag)
  }

  get isBuyerHere(): boolean {
    return mySelf.UID === this.buyer && isOwn(this.order)
  }

  /** Whether money may have been taken. */
  get isOpen(): boolean {
    return this.order.state !== OrderState.Planned
  }

  open(): void {
    if (!this.isOpen) payments.push(this)
    this.book.enter(this.order, OrderState.Offered)
  }

  async read(): Promise<Finding> {
    const { book, order } = this
    if (!this.isBuyerHere) return 'unknown'
    const isSold = order.mallId ? await book.hasCome(order) : await lobbyIsHeard()
    if (!this.isBuyerHere) return 'unknown'
    if (isSold) return 'delivered'
    if (!isNetworkReady()) return 'unknown'
    this.readBalance()
    if (this.hasZb) return order.mallId ? 'paid' : 'delivered'
    return isSold === false && !this.hasZbMoved && !this.mayHaveRewards() ? 'nothing' : 'unknown'
  }

  private mayHaveRewards(): boolean {
    const coins = coinsIn(this.rewards)
    if (coins > 0) return theMyself.getHpBean() - this.coinsBefore >= coins
    return this.rewards.some((reward, index) => inBag(reward) > this.bagBefore[index]!)
  }

  /**
   * Only a rise by just what the recharge brings is the payment's. It counts for the latest one that brings so much, and
   * so never twice. What is spent again has bought the item.
   */
  private readBalance(): void {
    const rise = mySelf.zb - this.zb
    this.zb = mySelf.zb
    if (rise === 0) return
    this.hasZbMoved = true
    if (rise < 0) this.hasZb = false
    else if (payments.findLast(({ zbCount, isBuyerHere }) => isBuyerHere && zbCount === rise) === this)
      this.hasZb = true
  }
}

/** A number that grows when he gets the thing, whether it is counted or lasts for a time. */
function inBag({ itemId }: RewardRecord): number {
  const held = theMyself.getItemByID(itemId)
  return held ? held.count + held.timeExpired : 0
}

/**
 * A line may have died unnoticed while the player paid. When the lobby answers, all that it said before has come:
 * false then, since it has no more to tell.
 */
export function lobbyIsHeard(): Promise<false | undefined> {
  if (!isNetworkReady()) return Promise.resolve(undefined)
  return new Promise((resolve) => {
    const end = (answer: false | undefined) => {
      mvc.offAll(end)
      clock.clearTimeout(timer)
      resolve(answer)
    }
    const timer = clock.setTimeout(() => end(undefined), LOBBY_PATIENCE)
    mvc.on(EVT.SyncSystemTime, () => end(false), end)
    plazaCtrl.querySystemTime()
  })
}
