import { EVT } from '../../framework/core/evt'
import { isNetworkReady, serverNow } from '../../framework/core/server-time'
import { mySelf } from '../../framework/managers/my-self'
import { salesOf } from '../../framework/services/mall-order'
import type { MallService } from '../../framework/services/mall-service'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { mvc } from '../../net/core/mvc'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { clock } from '../../platform/base/clock'
import { TOVI } from '../../sdk/core/service'
import { quillo } from '../../sdk/http'

/** 'paid': the premium coin has come, but not the item that it was for. */
export type Finding = 'delivered' | 'paid' | 'nothing' | 'unknown'

/** Yes, no, or undefined from who can't say. */
type Answer = boolean | undefined

/** Milliseconds. */
const LOBBY_PATIENCE = 2000

/** Premium coin doesn't tell which payment it is from. It counts for the latest one only, and so never twice. */
let latestPayment: OrderTraces | undefined

/**
 * Reads what has become of an order that nobody reports on. An item shows in the log of sales and in its counters,
 * premium coin in the balance. Coins prove nothing, since they come from everywhere.
 */
export class OrderTraces {
  private readonly buyer = mySelf.UID
  private readonly account = quillo.userid
  private readonly stock: number
  private readonly coinsBefore = theMyself.getHpBean()
  /** By the server's clock, in whole seconds like the log. */
  private readonly since = Math.floor(serverNow() / 1000) * 1000
  private salesBefore: string[] | null = null
  private paymentBefore?: OrderTraces
  private zbCount = 0
  private zb = mySelf.zb
  private hasZb = false
  private hasZbMoved = false
  private isOpened = false

  /** `mallId` is 0 for premium coin alone; `coins` are those that the item brings. */
  constructor(
    private readonly mall: MallService,
    private readonly mallId: number,
    private readonly coins: number,
  ) {
    this.stock = mall.stockOf(mallId)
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
    if (!this.mallId || this.isOpened) return
    // What the log holds before anything can be paid spares comparing clocks.
    salesOf({ mallId: this.mallId }).then((sales) => {
      if (!this.isOpened) this.salesBefore = sales
    })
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
    const mayBeItsCoins = this.coins > 0 && theMyself.getHpBean() - this.coinsBefore >= this.coins
    return isSold === false && !this.hasZbMoved && !mayBeItsCoins ? 'nothing' : 'unknown'
  }

  private async isLogged(): Promise<Answer> {
    const { mallId, salesBefore, since } = this
    const isNew = (time: string) =>
      salesBefore ? !salesBefore.includes(time) : TOVI.Service.instance().getTime(time) >= since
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
