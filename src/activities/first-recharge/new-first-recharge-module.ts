import { logger } from '../../framework/core/logger'
import { serverTime } from '../../framework/core/server-time'
import { dataStorage } from '../../framework/core/service-center'
import { mySelf } from '../../framework/managers/my-self'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { mallService } from '../../hall/common/purchase'
import { mvc } from '../../net/core/mvc'
import type { Ending } from '../../sdk/http/ending'
import { createRedTip } from '../../shell/common/red-tip'
import { UIEvents } from '../../shell/common/ui-events'
import { CumulativeSignin, NOT_ASKED, SignRewardState } from '../shared/cumulative-signin'
import { serverDate } from '../shared/days'
import { firstRechargeSettings as settings } from './settings'
import { DAYS, discountLeft, type Facts, type Standing, standingOf } from './standing'

export const FIRST_RECHARGE = 'NewFirstRecharge'

/** What the device keeps for each player. */
interface Stored {
  /** When the player first saw the offer, in seconds of the server's clock. */
  FirstOpenTime: number
  HaveBuy: true
  AllClaimed: true
  AllClaimedDate: string
}

const stored = <Key extends keyof Stored>(key: Key) => dataStorage()?.get<Stored[Key]>(`${FIRST_RECHARGE}.${key}`)

/** Stores a value only if there is none yet. */
function keep<Key extends keyof Stored>(key: Key, value: Stored[Key]): void {
  if (!stored(key)) dataStorage()?.set(`${FIRST_RECHARGE}.${key}`, value, undefined, 0, true)
}

const isSoldOut = (mallId: number): boolean => mallService()?.getMallDynData(mallId)?.purchasableTimes === 0

export interface Claim {
  dayNo: number
  rewards: RewardRecord[]
}

/**
 * The first-recharge offer: a pack that is sold once to each player. The pack gives a reward on each of three days on
 * which the player visits the app.
 */
class FirstRecharge {
  readonly redTip = createRedTip()
  private signin: CumulativeSignin | null = null
  /** Whether the activity had a button in the hall at the last call of `refresh`; null before the first call. */
  private hadEntry: boolean | null = null

  preload(): void {
    const { isMissing, silverSignInClassId } = settings()
    if (isMissing) logger.warn('[NewFirstRecharge] 配置 newFirstRecharge 未加载')
    // Keeps the old `signin` if the player has only reconnected, which often happens during a payment. A claim may
    // still be using this `signin`.
    if (!this.signin?.isCurrent) this.signin = silverSignInClassId ? new CumulativeSignin(silverSignInClassId) : null
    this.hadEntry = null
    this.redTip.clear()
    this.requestSignInInfo()
  }

  get standing(): Standing {
    const { signin } = this
    return standingOf({
      boughtEarlierOffer: settings().oldMallIds.some(isSoldOut),
      bought: this.haveBuyNewFirstRecharge(),
      isDiscounted: this.discountLeft !== null,
      mayClaim: this.haveRecharge(),
      completed: this.completed,
      signin: signin && {
        isSignedToday: signin.isSignedToday,
        hasClaimable: signin.rewards.some((reward) => reward.cumulativeRewarded === SignRewardState.claimable),
      },
    })
  }

  /**
   * Whether the activity has a button in the hall. Changes only by `refresh`, which tells the hall of every change. So a
   * hall that asks for another reason, while the item that comes with the pack is still on its way, keeps the button.
   */
  get hasEntry(): boolean {
    return this.hadEntry ?? this.standing.hasEntry
  }

  /** Updates the activity's button in the hall and the red dot on it. */
  refresh(): void {
    const { hasEntry } = this.standing
    this.refreshRedTip()
    if (hasEntry === this.hadEntry) return
    this.hadEntry = hasEntry
    mvc.send(UIEvents.ACTIVITY_ENTRY_REFRESH, FIRST_RECHARGE)
  }

  refreshRedTip(): void {
    this.redTip.showRedPointIf(this.standing.hasBadge)
  }

  ensureFirstOpenTime(): void {
    keep('FirstOpenTime', serverTime)
  }

  /** Seconds until the discount ends; null if it is over. */
  get discountLeft(): number | null {
    return discountLeft(Number(stored('FirstOpenTime')) || 0, settings().cdTime, serverTime)
  }

  /** The mall item that is on sale now, and its price. */
  get pack(): { mallId: number; price: number } {
    const { discountMallId, normalMallId, zbPrice, zbPrice_normal } = settings()
    return this.discountLeft === null
      ? { mallId: normalMallId, price: zbPrice_normal }
      : { mallId: discountMallId, price: zbPrice }
  }

  /**
   * Whether the player has bought the pack, on any device. The item that comes with the pack also proves the purchase,
   * because it can arrive before the mall's counters.
   */
  haveBuyNewFirstRecharge(): boolean {
    const { discountMallId, normalMallId } = settings()
    const isSold = this.validUntil > 0 || isSoldOut(discountMallId) || isSoldOut(normalMallId)
    if (isSold) keep('HaveBuy', true)
    return isSold || !!stored('HaveBuy')
  }

  markPurchased(): void {
    keep('HaveBuy', true)
    this.refresh()
  }

  /** Whether the player may claim the rewards of the pack's three days. */
  haveRecharge(): boolean {
    return this.validUntil > serverTime
  }

  /** When the item that comes with the pack expires, in seconds; 0 if the player doesn't have it. */
  private get validUntil(): number {
    return mySelf.UID > 0 ? (mySelf.getItem(settings().qualificatItemId)?.timeExpired ?? 0) : 0
  }

  get claimedDays(): number {
    return Math.max(this.signin?.total ?? 0, stored('AllClaimed') ? DAYS : 0)
  }

  get currentDay(): number {
    return Math.min(this.signin?.day ?? 1, DAYS)
  }

  get isDayOpen(): boolean {
    return this.claimedDays < DAYS && !this.signin?.isSignedToday
  }

  rewardsOf(day: number): RewardRecord[] {
    return this.signin?.rewardOf(day)?.rewards ?? []
  }

  async requestSignInInfo(): Promise<boolean> {
    const isLoaded = (await this.signin?.reload()) ?? false
    if (isLoaded) this.noteProgress()
    return isLoaded
  }

  /** Reports today's visit to the server, which then gives the player the day's rewards. */
  async claimTodayReward(): Promise<Ending<Claim>> {
    const dayNo = this.currentDay
    if (!this.isDayOpen || !this.signin) return NOT_ASKED
    const ending = await this.signin.sign()
    if (ending.end !== 'granted') return ending
    this.noteProgress()
    return { end: 'granted', data: { dayNo, rewards: this.rewardsOf(dayNo) } }
  }

  private get completed(): Facts['completed'] {
    if (this.claimedDays < DAYS) return 'not'
    return stored('AllClaimedDate') === serverDate() ? 'today' : 'earlier'
  }

  private noteProgress(): void {
    if (this.claimedDays >= DAYS) {
      keep('AllClaimed', true)
      if (this.signin?.isSignedToday) keep('AllClaimedDate', serverDate())
    }
    this.refresh()
  }
}

export const NewFirstRechargeModule = new FirstRecharge()
