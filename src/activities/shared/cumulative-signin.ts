import { M_ERR_NONE } from '../../framework/core/define'
import { logger } from '../../framework/core/logger'
import { mySelf } from '../../framework/managers/my-self'
import { SigninModel, type SigninReward, SignTriggerType } from '../../framework/services/signin-model'
import { mvc } from '../../net/core/mvc'
import type { Ending } from '../../sdk/http/ending'
import { serverDate } from './days'

/** On the bus: the server has told how a sign-in stands, or the player has signed or claimed. */
export const SIGNIN_CHANGED = 'activity_signin_changed'

declare module '../../net/core/mvc' {
  interface BusEvents extends Record<typeof SIGNIN_CHANGED, undefined> {}
}

/** What the server says of a reward. */
export const SignRewardState = { claimable: 1, claimed: 2 } as const

type Step = '查询' | '签到' | '领取'

/** Nothing was asked for, or another player has logged in. */
export const NOT_ASKED: Ending<never> = { end: 'refused', code: 0, msg: '' }

/**
 * One player's sign-in in which the nth visit earns the nth reward. No call rejects; a failed one changes nothing, and
 * all of them fail once another player has logged in.
 */
export class CumulativeSignin {
  private readonly player = mySelf.UID
  private model: SigninModel | null = null
  private loading: Promise<boolean> | null = null
  private isSigning = false
  /** The last sign-in may have been carried out, for all that anybody knows. */
  isDoubtful = false
  /** Sign-ins and claims so far. */
  private changes = 0

  constructor(
    readonly classId: number,
    private readonly onFault?: (step: Step, reason: string) => void,
  ) {}

  /** Whether it belongs to the player who is there now. */
  get isCurrent(): boolean {
    return this.player === mySelf.UID
  }

  get total(): number {
    return this.model?.getTotalSigninDay() ?? 0
  }

  get isSignedToday(): boolean {
    return this.model?.isTodaySignined() ?? false
  }

  /** The day that today's sign-in reaches or has reached, from 1 on. */
  get day(): number {
    return this.total + (this.isSignedToday ? 0 : 1)
  }

  /** By day; there as soon as `load` has been called. */
  get rewards(): SigninReward[] {
    return this.model?.getSignRewards() ?? []
  }

  rewardOf(day: number): SigninReward | null {
    return this.model?.getSigninReward(day) ?? null
  }

  /** For a sign-in that pays by the day of the week, from Monday 1 on. */
  rewardOfWeekday(weekday: number): SigninReward | null {
    const rewards = this.model?.getSignRewards(SignTriggerType.APPOINT_DAY_SIGN_IN)
    return rewards?.find(({ triggerParam1 }) => triggerParam1 === weekday) ?? null
  }

  /** Asks the server unless its last answer still holds. */
  async load(): Promise<boolean> {
    return !!this.model?.cachedReply || this.reload()
  }

  /** Asks the server anew; who asks meanwhile shares the answer. */
  reload(): Promise<boolean> {
    this.model?.endCache()
    this.loading ??= this.ask().finally(() => {
      this.loading = null
    })
    return this.loading
  }

  /** Signs in for today. */
  async sign(): Promise<Ending> {
    if (this.isSignedToday) return NOT_ASKED
    if (this.isSigning) return { end: 'unknown' }
    this.isSigning = true
    const ending = await this.change('签到', (model) => model.requestDoSignin())
    this.isSigning = false
    this.isDoubtful = ending.end === 'unknown'
    return ending
  }

  /** For a reward that doesn't come with its sign-in. */
  claim({ rewardId, dayIndex }: SigninReward): Promise<Ending> {
    return this.change('领取', (model) => model.requestSignReward(rewardId, dayIndex ?? model.getCurrentDayNo()))
  }

  private async ask(): Promise<boolean> {
    // The answer goes into a model of its own, since it may be outdated when it comes.
    const fresh = new SigninModel(this.classId, { mainTriggerType: SignTriggerType.ADD_UP_SIGN_IN })
    const { changes } = this
    this.model ??= fresh
    if (!this.isCurrent || !(await this.isTold(fresh)) || !this.isCurrent) return false
    // An answer from before the last sign-in or claim doesn't take that back.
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
    // Another device may have been quicker, and at midnight only the server knows to which day it counted.
    if (ending.end !== 'granted' || date !== serverDate()) await this.reload()
    return ending
  }

  private report(what: Step, reason: string): void {
    logger.warn(`[App-Signin] ${what}失败`, this.classId, reason)
    this.onFault?.(what, reason || 'Signin failed')
  }
}
