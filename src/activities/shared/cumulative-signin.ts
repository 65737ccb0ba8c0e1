import { M_ERR_NONE } from '../../framework/core/define'
import { logger } from '../../framework/core/logger'
import { mySelf } from '../../framework/managers/my-self'
import { SigninModel, type SigninReward, SignTriggerType } from '../../framework/services/signin-model'
import { mvc } from '../../net/core/mvc'
import type { Ending } from '../../sdk/http/ending'
import { serverDate } from './days'

/**
 * The bus event that is sent when the server has reported the state of a daily check-in, or when the player has checked
 * in or claimed a reward.
 */
export const SIGNIN_CHANGED = 'activity_signin_changed'

declare module '../../net/core/mvc' {
  interface BusEvents extends Record<typeof SIGNIN_CHANGED, undefined> {}
}

/** The states of a reward, as the server numbers them. */
export const SignRewardState = { claimable: 1, claimed: 2 } as const

type Step = '查询' | '签到' | '领取'

/** The result if no request was sent, or if another player has logged in before the answer. */
export const NOT_ASKED: Ending<never> = { end: 'refused', code: 0, msg: '' }

/**
 * One player's daily check-in: a series of rewards for visits, in which the nth day with a visit earns the nth reward.
 * No method rejects. A call that fails changes nothing, and all calls fail once another player has logged in.
 */
export class CumulativeSignin {
  private readonly player = mySelf.UID
  private model: SigninModel | null = null
  private loading: Promise<boolean> | null = null
  private isSigning = false
  /** Whether the answer to the last check-in was lost. The server may or may not have counted this check-in. */
  isAnswerLost = false
  /**
   * The number of successful check-ins and claims. If this number grows while the app asks the server for the current
   * state, the answer is outdated and isn't used.
   */
  private changes = 0

  constructor(
    readonly classId: number,
    private readonly onFault?: (step: Step, reason: string) => void,
  ) {}

  /** Whether the player of this check-in is still the one who is logged in. */
  get isCurrent(): boolean {
    return this.player === mySelf.UID
  }

  get total(): number {
    return this.model?.getTotalSigninDay() ?? 0
  }

  get isSignedToday(): boolean {
    return this.model?.isTodaySignined() ?? false
  }

  /** The number of days on which the player has checked in. Today counts even if he hasn't checked in yet. */
  get day(): number {
    return this.total + (this.isSignedToday ? 0 : 1)
  }

  /**
   * The rewards, ordered by day. The list is filled as soon as `load` has been called, even before the server has
   * answered.
   */
  get rewards(): SigninReward[] {
    return this.model?.getSignRewards() ?? []
  }

  rewardOf(day: number): SigninReward | null {
    return this.model?.getSigninReward(day) ?? null
  }

  /** The reward for a day of the week, if the rewards of this check-in belong to weekdays. Monday is 1. */
  rewardOfWeekday(weekday: number): SigninReward | null {
    const rewards = this.model?.getSignRewards(SignTriggerType.APPOINT_DAY_SIGN_IN)
    return rewards?.find(({ triggerParam1 }) => triggerParam1 === weekday) ?? null
  }

  /**
   * Asks the server for the state of the check-in, unless the server's last answer is still valid. False if the request
   * fails.
   */
  async load(): Promise<boolean> {
    return !!this.model?.cachedReply || this.reload()
  }

  /** Asks the server again. Calls during the request share its answer. */
  reload(): Promise<boolean> {
    this.model?.endCache()
    this.loading ??= this.ask().finally(() => {
      this.loading = null
    })
    return this.loading
  }

  async sign(): Promise<Ending> {
    if (this.isSignedToday) return NOT_ASKED
    if (this.isSigning) return { end: 'unknown' }
    this.isSigning = true
    const ending = await this.change('签到', (model) => model.requestDoSignin())
    this.isSigning = false
    this.isAnswerLost = ending.end === 'unknown'
    return ending
  }

  /** Claims a reward that the player has earned by checking in but hasn't been given yet. */
  claim({ rewardId, dayIndex }: SigninReward): Promise<Ending> {
    return this.change('领取', (model) => model.requestSignReward(rewardId, dayIndex ?? model.getCurrentDayNo()))
  }

  private async ask(): Promise<boolean> {
    // The answer goes into a new model. If the answer is outdated when it comes, this model isn't used.
    const fresh = new SigninModel(this.classId, { mainTriggerType: SignTriggerType.ADD_UP_SIGN_IN })
    const { changes } = this
    this.model ??= fresh
    if (!this.isCurrent || !(await this.isTold(fresh)) || !this.isCurrent) return false
    // If the player has checked in or claimed a reward during the request, the answer may not contain that, so it isn't
    // used.
    if (changes === this.changes) this.model = fresh
    mvc.send(SIGNIN_CHANGED)
    return true
  }

  private async isTold(model: SigninModel): Promise<boolean> {
    try {
      const { code, msg } = await model.requestSignInfo()
      if (code !== M_ERR_NONE) this.report('查询', msg)
      return code === M_ERR_NONE
    } catch (error) {
      this.report('查询', String(error))
      return false
    }
  }

  private async change(what: Step, request: (model: SigninModel) => Promise<Ending>): Promise<Ending> {
    const { model } = this
    if (!model || !this.isCurrent) return NOT_ASKED
    const date = serverDate()
    const ending = await request(model)
    if (ending.end !== 'granted') this.report(what, ending.end === 'refused' ? ending.msg : 'the answer was lost')
    if (!this.isCurrent) return NOT_ASKED
    if (ending.end === 'granted') {
      this.model = model
      this.changes++
      mvc.send(SIGNIN_CHANGED)
    }
    // If the request failed, the player may already have checked in on another device. If midnight came during the
    // request, the server may have counted the check-in for either day. In both cases the app asks the server for the
    // current state.
    if (ending.end !== 'granted' || date !== serverDate()) await this.reload()
    return ending
  }

  private report(what: Step, reason: string): void {
    logger.warn(`[App-Signin] ${what}失败`, this.classId, reason)
    this.onFault?.(what, reason || 'Signin failed')
  }
}
