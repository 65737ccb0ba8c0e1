import { theMyself } from '../../net/lobby/model/plaza-user'
import { type Reply, signin, signinAward, signinInfo } from '../../sdk/http'
import { dayStart, timeOf } from '../../sdk/http/calendar'
import type { Ending } from '../../sdk/http/ending'
import { M_ERR_NONE, PlazaErrorCode, ZError } from '../core/define'
import { logger } from '../core/logger'
import { serverNow } from '../core/server-time'
import { getService } from '../core/service-center'
import { AppEmbedModule, type RewardRecord } from '../ui/app-embed-module'
import { toast } from '../ui/tell'
import { hasContent } from './app-content-loader'
import type { SigninRecord } from './app-content-types'
import { claim } from './claim'
import type { GiveItem, GrantedItem } from './give-items'
import { dayOfPeriod, isPeriodOver, isSignedToday, nextSignDay, SignPeriodType, type SignRecord } from './signin-period'

export { SignPeriodType } from './signin-period'

/** For which check-ins the player gets a reward. */
export enum SignTriggerType {
  EVERYDAY_SIGN_IN = 0,
  MAX_CON_SIGN_IN = 1,
  APPOINT_MONTH_SIGN_IN = 2,
  ADD_UP_SIGN_IN = 3,
  NOW_CON_SIGN_IN = 4,
  APPOINT_DAY_SIGN_IN = 5,
  LAST_CON_SIGN_IN = 6,
}

export interface SigninReward {
  rewardId: number
  displayName: string
  triggerType: SignTriggerType
  /**
   * The number of the day that earns the reward. With `ADD_UP_SIGN_IN`, only days on which the player checks in are
   * counted.
   */
  triggerParam1: number
  triggerParam2?: number
  rewards: RewardRecord[]
  /** 0 or missing: not earned yet, 1: can be claimed, 2: claimed. */
  cumulativeRewarded?: number
  /** The day that must be sent to the server when the reward is claimed. */
  dayIndex?: number
}

interface AwardInfo {
  signin_reward_id: number
  signin_reward_name?: string
  trigger_param1?: number
  cumulative_rewarded?: number
  day_index?: number
  givepkg_info_vo?: { givepkg_items?: GrantedItem[] }
}

interface SignInfo {
  user_signin_data_dto?: { total_signin_times?: number; signin_flags?: string; last_signin_time?: string }
  award_info_volist?: AwardInfo[]
}

/**
 * For this many milliseconds, `requestSignInfo` repeats the server's last answer instead of asking the server again.
 */
const SIGNINFO_CACHE_DURATION_MS = 1200000

const blank = (): SignRecord => ({ total: 0, flags: [], last: 0 })

/** Turns a time in seconds or milliseconds into milliseconds. */
const toMillis = (time = 0): number => (time < 1e12 ? time * 1000 : time)

/**
 * Reads the server's text about the check-ins, which has one digit for each day. 1 and 2 are two kinds of check-in, any
 * other digit means no check-in.
 */
const flagsOf = (text?: string): number[] => Array.from(text ?? '', (digit) => (/[12]/.test(digit) ? Number(digit) : 0))

function daysOf(text: string): Pick<SignRecord, 'total' | 'flags'> {
  const flags = flagsOf(text)
  return { total: flags.filter((flag) => flag !== 0).length, flags }
}

const rewardsOf = (items: GiveItem[] = []): RewardRecord[] =>
  items.length > 0 ? AppEmbedModule.instance.convertGivepkgToRewards(items) : []

/** Converts an item from a server's answer into the form that items have in the operator's content files. */
const contentItem = (item: GrantedItem): GiveItem => ({
  item_name: item.give_item_name ?? '',
  item_type: item.give_item_type,
  item_param1: item.give_item_param1,
  item_param2: item.give_item_param2,
  item_count: item.give_item_count ?? item.give_count ?? 0,
})

function definedRewards({ signin_rewards: records = [] }: SigninRecord): SigninReward[] {
  return records.map((record) => ({
    rewardId: record.reward_id,
    displayName: record.display_name ?? '',
    triggerType: record.trigger_type ?? SignTriggerType.EVERYDAY_SIGN_IN,
    triggerParam1: record.trigger_param1 ?? 0,
    triggerParam2: record.trigger_param2,
    rewards: rewardsOf(record.givepkg),
  }))
}

/**
 * One of the operator's daily check-in activities. Knows on which days the player has checked in, checks him in for
 * today, and claims his rewards.
 */
export class SigninModel {
  private readonly schemeId: number
  private readonly mainTriggerType: SignTriggerType
  private readonly definition: SigninRecord | null
  private readonly rewards: SigninReward[]
  private record = blank()
  private newPeriod = false
  private isAsking = false
  private answer: { reply: Reply; time: number; uid: number } | null = null

  constructor(
    readonly classId: number,
    options: { schemeId?: number; mainTriggerType: SignTriggerType },
  ) {
    this.schemeId = options.schemeId ?? 0
    this.mainTriggerType = options.mainTriggerType
    const content = getService('AppContentService')
    this.definition = content?.getSigninByClassId(classId) ?? null
    this.rewards = this.definition ? definedRewards(this.definition) : []
    if (this.definition) return
    const missing = `[SigninModel] Signin [classId: ${classId}] not found!`
    // If this device has none of the operator's content, only log the message, because the player has already been told
    // that activities are missing.
    if (hasContent()) toast(missing)
    else logger.warn(missing)
  }

  /**
   * The server's last answer about the player's daily check-ins; null if it is too old, or of another day or player.
   */
  get cachedReply(): Reply | null {
    const { answer } = this
    const now = serverNow()
    if (answer?.uid !== theMyself.getId() || dayStart(answer.time) !== dayStart(now)) return null
    return now - answer.time <= SIGNINFO_CACHE_DURATION_MS ? answer.reply : null
  }

  endCache(): void {
    this.answer = null
  }

  /**
   * Asks the server on which days the player has checked in. Resolves with the server's reply, which may be a refusal.
   * While there is a `cachedReply`, resolves with that and doesn't ask.
   */
  async requestSignInfo(): Promise<Reply> {
    const now = serverNow()
    const uid = theMyself.getId()
    const { cachedReply } = this
    if (cachedReply) return cachedReply
    if (!this.isOpen(now))
      throw new ZError(
        PlazaErrorCode.NotInActivityTime,
        'Signin',
        'SigninModel.requestSignInfo: activity is not in valid time range',
      )
    if (this.isAsking)
      throw new ZError(
        PlazaErrorCode.RequestInProgress,
        'Signin',
        'SigninModel.requestSignInfo: request is already in progress',
      )

    this.isAsking = true
    const scheme = this.schemeId > 0 ? { signin_scheme_id: this.schemeId } : {}
    const reply = await new Promise<Reply>((resolve) =>
      signinInfo({ signin_class_id: this.classId, ...scheme }, resolve),
    )
    this.isAsking = false
    if (reply.code === M_ERR_NONE) {
      this.answer = { reply, time: now, uid }
      this.take((reply.data ?? {}) as SignInfo, now)
    }
    return reply
  }

  /** Checks the player in for today. Resolves with the ending of the request, even if that failed. */
  async requestDoSignin(): Promise<Ending> {
    const day = this.getCurrentSigninDayNo()
    // The check-in counts for the day on which it was asked for, even if the answer comes after midnight.
    const last = serverNow()
    const today = dayStart(last)
    const ending = await claim(
      `signin ${this.classId} ${today}`,
      (hear) => signin({ signin_class_id: this.classId }, hear),
      async () => {
        await this.lookAgain()
        return this.record.last >= today ? { flag: this.record.flags.join('') } : null
      },
    )
    if (ending.end !== 'granted') return ending
    const told = (ending.data as { flag?: string } | null)?.flag
    const { total, flags } = this.record
    // If the server's answer has no flags, add a flag for today's check-in to the known flags.
    this.record = told ? { ...daysOf(told), last } : { total: total + 1, flags: [...flags, 1], last }
    const reward = this.getSigninReward(day)
    if (reward?.cumulativeRewarded != null) reward.cumulativeRewarded = 1
    return ending
  }

  /**
   * Claims a reward, and gives the ending of the request, even if the request failed. `repairDay` is the reward's
   * `dayIndex` or, if the reward has none, the number of today.
   */
  async requestSignReward(rewardId: number, repairDay: number): Promise<Ending> {
    const params = { signin_class_id: this.classId, signin_reward_id: rewardId, repair_day: repairDay }
    const own = this.rewards.filter((reward) => reward.rewardId === rewardId)
    const ending = await claim(
      `signin reward ${rewardId}`,
      (hear) => signinAward(params, hear),
      async () => {
        await this.lookAgain()
        return own.some((reward) => reward.cumulativeRewarded === 2) ? {} : null
      },
    )
    if (ending.end !== 'granted') return ending
    this.endCache()
    for (const reward of own) reward.cumulativeRewarded = 2
    return ending
  }

  private async lookAgain(): Promise<void> {
    this.endCache()
    const { code, msg } = await this.requestSignInfo()
    if (code !== M_ERR_NONE) throw new Error(msg)
  }

  isTodaySignined(): boolean {
    return isSignedToday(this.record, serverNow())
  }

  /** `day` counts from 1. */
  isDaySignined(day: number): boolean {
    return !!this.record.flags[day - 1]
  }

  /** Whether a new period had begun when the server was last asked, so that the player's check-ins are counted anew. */
  isNewPeriod(): boolean {
    return this.newPeriod
  }

  getTotalSigninDay(): number {
    return this.record.total
  }

  getSigninFlags(): number[] {
    return [...this.record.flags]
  }

  /**
   * Today's number in the period of the check-in activity: 3 on a Wednesday if the period is a week. 0 while the
   * activity isn't open.
   */
  getCurrentDayNo(): number {
    const now = serverNow()
    const { period_type: type = SignPeriodType.NONE, begin_time: begin } = this.definition ?? {}
    return this.isOpen(now) ? dayOfPeriod(type, toMillis(begin), this.record, now) : 0
  }

  /** The number of the day whose reward today's check-in earns. */
  getCurrentSigninDayNo(): number {
    return this.mainTriggerType === SignTriggerType.ADD_UP_SIGN_IN
      ? nextSignDay(this.record, serverNow())
      : this.getCurrentDayNo()
  }

  getSigninReward(day: number): SigninReward | null {
    return this.getSignRewards().find((reward) => reward.triggerParam1 === day) ?? null
  }

  /** The rewards of this type, in the order of their days. */
  getSignRewards(type: SignTriggerType = this.mainTriggerType): SigninReward[] {
    return this.rewards
      .filter((reward) => reward.triggerType === type)
      .sort((a, b) => a.triggerParam1 - b.triggerParam1)
  }

  /** Whether the check-in activity is open today. The first and the last day of the activity count as whole days. */
  private isOpen(now: number): boolean {
    const { begin_time: begin = 0, end_time: end = 0 } = this.definition ?? {}
    const today = dayStart(now)
    return begin > 0 && today >= dayStart(toMillis(begin)) && (end <= 0 || today <= dayStart(toMillis(end)))
  }

  private take({ user_signin_data_dto: data, award_info_volist: awards }: SignInfo, now: number): void {
    this.record = data
      ? {
          total: data.total_signin_times ?? 0,
          flags: flagsOf(data.signin_flags),
          last: timeOf(data.last_signin_time ?? '') || 0,
        }
      : blank()
    const { period_type: type = SignPeriodType.NONE, period_value: length = 0 } = this.definition ?? {}
    const startsOver = this.definition?.period_expire_reset ?? true
    this.newPeriod = startsOver && isPeriodOver(type, length, this.record, now)
    if (this.newPeriod) this.record = blank()
    for (const award of awards ?? []) this.takeAward(award)
  }

  private takeAward(award: AwardInfo): void {
    let reward = this.rewards.find((each) => each.rewardId === award.signin_reward_id)
    if (!reward) {
      reward = this.undefinedReward(award)
      this.rewards.push(reward)
    }
    const isOutdated = this.newPeriod && award.cumulative_rewarded != null
    reward.cumulativeRewarded = isOutdated ? 0 : award.cumulative_rewarded
    reward.dayIndex = isOutdated ? undefined : award.day_index
  }

  /** Makes a reward from the server's description, because the content on this device may not have the reward yet. */
  private undefinedReward(award: AwardInfo): SigninReward {
    const { trigger_param1: day, givepkg_info_vo: pack } = award
    return {
      rewardId: award.signin_reward_id,
      displayName: award.signin_reward_name ?? '',
      triggerType: day == null ? SignTriggerType.EVERYDAY_SIGN_IN : this.mainTriggerType,
      triggerParam1: day ?? 0,
      rewards: rewardsOf(pack?.givepkg_items?.map(contentItem)),
    }
  }
}
