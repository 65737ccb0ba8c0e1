import { EVT } from '../../framework/core/evt'
import { isNetworkReady, serverNow } from '../../framework/core/server-time'
import { mySelf } from '../../framework/managers/my-self'
import { salesOf } from '../../framework/services/mall-order'
import type { MallService } from '../../framework/services/mall-service'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { mvc } from '../../net/core/mvc'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { clock } from '../../platform/base/clock'
import { TOVI } from '../../sdk/core/service'
import { quillo } from '../../sdk/http'
import { coinsIn } from '../../shell/common/rewards'

/** 'paid': the premium coin has come, but not the item that it was for. */
export type Finding = 'delivered' | 'paid' | 'nothing' | 'unknown'

/** Yes, no, or undefined from who can't say. */
type Answer = boolean | undefined

/** Milliseconds. */
const LOBBY_PATIENCE = 2000
/** The log of sales may be so late. A time that is further off is one of another time zone. */
const LOG_LAG = 600000

/** Premium coin doesn't tell which payment it is from. It counts for the latest one only, and so never twice. */
let latestPayment: OrderTraces | undefined

/**
 * Reads what has become of an order that nobody reports on. An item shows in the log of sales and in its counters,
 * premium coin in the balance. Coins and things in the bag prove nothing, since they come from everywhere.
 */
export class OrderTraces {
  private readonly buyer = mySelf.UID
  private readonly account = quillo.userid
  private readonly stock: number
  private readonly coinsBefore = theMyself.getHpBean()
  private readonly bagBefore: number[]
  /** By the server's clock, in whole seconds like the log. */
  private readonly since = Math.floor(serverNow() / 1000) * 1000
  private salesBefore: string[] | null = null
  private paymentBefore?: OrderTraces
  private zbCount = 0
  private zb = mySelf.zb
  private hasZb = false
  private hasZbMoved = false
  private isOpened = false

  /** `mallId` is 0 for premium coin alone; `rewards` are what the item brings. */
  constructor(
    private readonly mall: MallService,
    private readonly mallId: number,
    private readonly rewards: RewardRecord[],
  ) {
    this.stock = mall.stockOf(mallId)
    this.bagBefore = rewards.map(inBag)
  }

  get isBuyerHere(): boolean {
    return mySelf.UID === this.buyer && quillo.userid === this.account
  }

  /** Whether money may have been taken. */
  get isOpen(): boolean {
    return this.isOpened
  }

  /** The player is about to choose how he pays for so much premium coin. */
  beginPayment(zbCount: number): void {
    this.zbCount = zbCount
    this.paymentBefore = latestPayment
    if (latestPayment !== this) this.zb = mySelf.zb
    latestPayment = this
    if (this.mallId && !this.isOpened) this.noteSales()
  }

  /** What the log holds before anything can be paid or sold spares comparing clocks. */
  async noteSales(): Promise<void> {
    const sales = await salesOf({ mallId: this.mallId })
    if (!this.isOpened) this.salesBefore = sales
  }

  open(): void {
    this.isOpened = true
    this.paymentBefore = undefined
  }

  /** A payment that was left before it could take money gives way to the one before it. */
  endPayment(): void {
    if (latestPayment === this && this.paymentBefore) latestPayment = this.paymentBefore
  }

  async read(): Promise<Finding> {
    if (!this.isBuyerHere) return 'unknown'
    const isSold = this.mallId ? await firstYes([this.isLogged(), this.isCounted()]) : await lobbyIsHeard()
    if (!this.isBuyerHere) return 'unknown'
    if (isSold) return 'delivered'
    if (!isNetworkReady()) return 'unknown'
    this.readBalance()
    if (this.hasZb) return this.mallId ? 'paid' : 'delivered'
    return isSold === false && !this.hasZbMoved && !this.mayHaveRewards() ? 'nothing' : 'unknown'
  }

  private mayHaveRewards(): boolean {
    const coins = coinsIn(this.rewards)
    if (coins > 0) return theMyself.getHpBean() - this.coinsBefore >= coins
    return this.rewards.some((reward, index) => inBag(reward) > this.bagBefore[index]!)
  }

  private async isLogged(): Promise<Answer> {
    const { mallId, salesBefore, since } = this
    const isNew = (text: string) => {
      const time = TOVI.Service.instance().getTime(text)
      if (!salesBefore) return time >= since && time < serverNow() + LOG_LAG
      const isEarlierSale = time < since && time >= since - LOG_LAG
      return !salesBefore.includes(text) && !isEarlierSale
    }
    return (await salesOf({ mallId }))?.some(isNew)
  }

  private async isCounted(): Promise<Answer> {
    const { mall, mallId, stock } = this
    if (stock === 0 || !(await mall.askCounters([mallId])) || !mall.getMallDynData(mallId)) return undefined
    return mall.stockOf(mallId) < stock
  }

  /** Only a rise by just what the recharge brings is the payment's. What is spent again has bought the item. */
  private readBalance(): void {
    const rise = mySelf.zb - this.zb
    this.zb = mySelf.zb
    if (rise === 0) return
    this.hasZbMoved = true
    if (rise < 0) this.hasZb = false
    else if (rise === this.zbCount && latestPayment === this) this.hasZb = true
  }
}

/** A number that grows when he gets the thing, whether it is counted or lasts for a time. */
function inBag({ itemId }: RewardRecord): number {
  const held = theMyself.getItemByID(itemId)
  return held ? held.count + held.timeExpired : 0
}

/** A yes doesn't wait for the others. */
function firstYes(asked: Promise<Answer>[]): Promise<Answer> {
  return new Promise((resolve) => {
    for (const each of asked) each.then((answer) => answer && resolve(true))
    Promise.all(asked).then((answers) => resolve(answers.find((answer) => answer !== undefined)))
  })
}

/**
 * A line may have died unnoticed while the player paid. When the lobby answers, all that it said before has come:
 * false then, since it has no more to tell.
 */
function lobbyIsHeard(): Promise<Answer> {
  if (!isNetworkReady()) return Promise.resolve(undefined)
  return new Promise((resolve) => {
    const end = (answer: Answer) => {
      mvc.offAll(end)
      clock.clearTimeout(timer)
      resolve(answer)
    }
    const timer = clock.setTimeout(() => end(undefined), LOBBY_PATIENCE)
    mvc.on(EVT.SyncSystemTime, () => end(false), end)
    plazaCtrl.querySystemTime()
  })
}
