/*
 * Holds the list of recommended apps, the server's count of rewards left for each, and the stored
 * times of the player's visits. A reward can be claimed once its count is above zero, a visit is
 * stored and the delay since then is over. `init` loads the list and starts listening,
 * `navigateTo` stores a visit, and `claimReward` collects the reward. `REFERRAL_STATE_UPDATED`
 * goes out after the counts change. Which app to offer is a separate question:
 * `getCurrentReferral` goes by ignored offers, not by rewards.
 */
import { ask } from '../../../framework/core/ask'
import { M_ERR_NONE } from '../../../framework/core/define'
import { logger } from '../../../framework/core/logger'
import { dataStorage, getService } from '../../../framework/core/service-center'
import { configMgr } from '../../../framework/managers/config-mgr'
import type { ReferralRecord } from '../../../framework/services/app-content-types'
import type { GrantedItem } from '../../../framework/services/give-items'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { type EventsOf, mvc } from '../../../net/core/mvc'
import { clock } from '../../../platform/base/clock'
import { host } from '../../../platform/host/host'
import { BRIDGE_EVENT_PLATFORM_ON_HIDE, BRIDGE_EVENT_PLATFORM_ON_SHOW } from '../../../sdk/core/bridge-events'
import { TOVI } from '../../../sdk/core/service'
import { type Reply, referralReward, referralRewardTimes } from '../../../sdk/http'
import { Utils } from '../../../shell/common/utils'
import { Trace } from '../../../shell/report/trace'
import { CLICKED, delayOf, isVisible, nextInTurn } from './referral-rules'

export const REFERRAL_STATE_UPDATED = 'ReferralStateUpdated'

declare module '../../../net/core/mvc' {
  interface BusEvents extends EventsOf<typeof REFERRAL_STATE_UPDATED, object> {}
}

/**
 * `claimReward` adjusts both counts locally, and the next successful query replaces them with the
 * server's.
 */
interface RewardInfo {
  referral_id: number
  remaining_times: number
  reward_times: number
}

/**
 * Storage key: when the player visited each recommended app, in milliseconds. If he visits an app several times before
 * he claims the reward, the first visit counts.
 */
const JUMP_TIME = 'Referral_JumpTime'
/**
 * Storage key: how often the player has ignored the offer of each recommended app (referral). `CLICKED` is stored
 * instead if he has clicked the offer.
 */
const NOT_CLICKED = 'Referral_PopNotClick'

/**
 * Translates the host's system name into the one that referrals use. A system not listed here
 * becomes "unknown" and so matches referrals that name no system or "all".
 */
const OS_KEYS: Record<string, string> = {
  android: 'android',
  ios: 'ios',
  openharmony: 'harmonyos-next',
  ohos: 'harmonyos-next',
}

const recordOf = (key: string) => dataStorage()?.get<Record<number, number>>(key) ?? {}
/**
 * Writes the whole record back with one entry replaced. Without a storage service nothing is
 * stored.
 */
const note = (key: string, id: number, value: number) => dataStorage()?.set(key, { ...recordOf(key), [id]: value })

/** Manages the referrals: other apps that this one recommends, and the rewards for visiting them. */
export class ReferralMgr {
  static readonly instance = new ReferralMgr()

  private referrals: ReferralRecord[] = []
  /** How many rewards each referral has left. Null until the server has answered. */
  private rewardInfo: Map<number, RewardInfo> | null = null
  private isInitialised = false
  /**
   * Set once a repeated load has also found nothing, so that `getVisibleReferrals` doesn't load
   * again on each call.
   */
  private hasLoadFailed = false
  private isInBackground = false

  /**
   * A missing list gives an empty one. The result is a new array, so `load` can sort it without
   * reordering the service's list.
   */
  static filterVisibleReferrals(list: readonly ReferralRecord[] | null | undefined, needsBanner = false) {
    const device = { os: OS_KEYS[host.facts.os] ?? 'unknown', channel: Utils.getChannel() }
    return (list ?? []).filter((referral) => isVisible(referral, device) && (!needsBanner || referral.banner_url))
  }

  init(): void {
    if (this.isInitialised) return
    // Keeps a second call from registering the listeners twice.
    this.isInitialised = true
    this.load()
    mvc.on(BRIDGE_EVENT_PLATFORM_ON_HIDE, () => (this.isInBackground = true), this)
    mvc.on(BRIDGE_EVENT_PLATFORM_ON_SHOW, this.onShow, this)
  }

  getVisibleReferrals(): ReferralRecord[] {
    // Gives the list a second chance if it was still empty after `init`. `load` fills `referrals`
    // before it returns, so the next line can already judge the outcome.
    if (this.referrals.length === 0 && !this.hasLoadFailed) {
      this.load()
      this.hasLoadFailed = this.referrals.length === 0
    }
    return this.referrals
  }

  getReferralById(id: number): ReferralRecord | undefined {
    return this.referrals.find((referral) => referral.id === id)
  }

  async queryRewardTimes(): Promise<void> {
    if (this.referrals.length === 0) return
    const referral_ids = this.referrals.map(({ id }) => id).join(',')
    try {
      const records = await ask<RewardInfo[]>((hear) => referralRewardTimes({ referral_ids }, hear))
      // Replaces the whole map, so a referral missing from the answer has 0 rewards left.
      this.rewardInfo = new Map(records.map((record) => [record.referral_id, record]))
    } catch (error) {
      logger.warn('[App-ReferralMgr] 查询奖励次数失败', error)
      // Leaving here protects the stored visits: while `rewardInfo` is null each count reads as 0,
      // and `cleanupJumpTime` would delete them all. After a later failure the previous counts
      // stay in use.
      return
    }
    this.cleanupJumpTime()
    mvc.send(REFERRAL_STATE_UPDATED)
  }

  /** If the server refuses the reward, the promise rejects with the server's code. */
  async claimReward(id: number): Promise<void> {
    const { code, data } = await new Promise<Reply>((resolve) => referralReward({ referral_id: id }, resolve))
    // A reply without data counts as refused too.
    if (code !== M_ERR_NONE || !data) {
      logger.warn('[App-ReferralMgr] 领取奖励失败', id, code)
      return Promise.reject(code)
    }
    const info = this.rewardInfo?.get(id)
    // Updates the counts without waiting for another query. Going from 2 left to 1 removes the
    // stored visit. Going from 1 to 0 leaves it for `cleanupJumpTime`.
    if (info) {
      info.remaining_times = Math.max(0, info.remaining_times - 1)
      info.reward_times++
      // For the next reward the player must visit the recommended app again.
      if (info.remaining_times > 0) this.removeJumpTime(id)
    }
    const { givepkg }: { givepkg?: { givepkg_items?: GrantedItem[] } } = data
    const rewards = Utils.mGivePkgToRewards(givepkg?.givepkg_items)
    AppEmbedModule.instance.showReciveRewardsComp(rewards, { isFreeRewards: true, fromScene: '引流奖励' })
    mvc.send(REFERRAL_STATE_UPDATED)
  }

  /**
   * Also 0 before the server has answered. `isRewardInfoReady` tells the two cases apart.
   */
  getRemainingTimes(id: number): number {
    return this.rewardInfo?.get(id)?.remaining_times ?? 0
  }

  /**
   * An empty list counts as ready, because `queryRewardTimes` sends no request for it and
   * `rewardInfo` would stay null.
   */
  isRewardInfoReady(): boolean {
    return this.rewardInfo !== null || this.referrals.length === 0
  }

  hasRemainingReferral(): boolean {
    return this.referrals.some(({ id }) => this.getRemainingTimes(id) > 0)
  }

  getClaimableReferrals(): ReferralRecord[] {
    return this.referrals.filter(({ id }) => this.getRemainingTimes(id) > 0 && this.isConditionMet(id))
  }

  hasClaimableReferral(): boolean {
    return this.getClaimableReferrals().length > 0
  }

  /**
   * The click is logged before the jump, so failed jumps are logged as well. The visit is stored
   * only when the jump succeeds, so a failed one earns nothing.
   */
  navigateTo({ id, target_id, target_name = '', launch_path }: ReferralRecord, buttonScene?: string): void {
    if (!target_id) {
      logger.warn('[App-ReferralMgr] 缺少 target_id，无法跳转', id)
      return
    }
    if (buttonScene) Trace.logReferralBannerClick(target_name, buttonScene)
    TOVI.Service.instance().navigateToMiniProgram(
      { appId: String(target_id), path: launch_path || undefined },
      {
        success: () => this.recordJumpTime(id),
        fail: (code, message) => logger.warn('[App-ReferralMgr] 跳转失败', code, message),
      },
    )
  }

  hasJumped(id: number): boolean {
    return id in recordOf(JUMP_TIME)
  }

  /**
   * `hasJumped` can't be left out, because `getRemainingDelay` is 0 for an app never visited as
   * well.
   */
  isConditionMet(id: number): boolean {
    return !!this.getReferralById(id) && this.hasJumped(id) && this.getRemainingDelay(id) === 0
  }

  /**
   * Seconds until the player can claim the reward for visiting a recommended app. 0 if he can claim the reward now, or
   * if he hasn't visited the app.
   */
  getRemainingDelay(id: number): number {
    const since = recordOf(JUMP_TIME)[id]
    if (since === undefined) return 0
    // The clock is in milliseconds, the delay in seconds. With a delay of 30 and a visit 12.4
    // seconds ago, 17.6 is rounded up to 18. Rounding up keeps the result above 0 until the full
    // delay has passed.
    return Math.max(0, Math.ceil(delayOf(this.getReferralById(id)) - (clock.date() - since) / 1000))
  }

  recordJumpTime(id: number): void {
    if (!this.hasJumped(id)) note(JUMP_TIME, id, clock.date())
  }

  removeJumpTime(id: number): void {
    const { [id]: _removed, ...others } = recordOf(JUMP_TIME)
    dataStorage()?.set(JUMP_TIME, others)
  }

  /**
   * Needs `rewardInfo` to be loaded. `Object.keys` takes its list of ids before the loop starts,
   * so removing entries on the way is no problem.
   */
  cleanupJumpTime(): void {
    for (const id of Object.keys(recordOf(JUMP_TIME)).map(Number))
      if (this.getRemainingTimes(id) <= 0) this.removeJumpTime(id)
  }

  getCurrentReferral(): ReferralRecord | undefined {
    const patience = configMgr.getConfig<number>('jointGameCenter.switchTriggerVal') ?? 3
    return nextInTurn(this.getVisibleReferrals(), recordOf(NOT_CLICKED), patience)
  }

  hasPlayableReferral(): boolean {
    return !!this.getCurrentReferral()
  }

  recordNotClick(id: number): void {
    const count = recordOf(NOT_CLICKED)[id] ?? 0
    // `CLICKED` is -1, so adding 1 would turn it into 0 and bring a clicked referral back into the
    // turn.
    if (count !== CLICKED) note(NOT_CLICKED, id, count + 1)
  }

  markClicked(id: number): void {
    note(NOT_CLICKED, id, CLICKED)
  }

  private load(): void {
    const all = getService('AppContentService')?.getReferrals()
    if (!all) logger.warn('[App-ReferralMgr] AppContentService 未注册')
    // Lowest `sort` first. A referral without the field counts as 0 and so comes before those with
    // positive numbers.
    this.referrals = ReferralMgr.filterVisibleReferrals(all).sort((a, b) => (a.sort ?? 0) - (b.sort ?? 0))
    this.queryRewardTimes()
  }

  private onShow(): void {
    // Asks again only on a return from the background, not on a show event without a hide before
    // it.
    if (this.isInBackground) this.queryRewardTimes()
    this.isInBackground = false
  }
}
