import { Severity } from '../../framework/core/enums'
import { serverNow } from '../../framework/core/server-time'
import { getService } from '../../framework/core/service-center'
import { configMgr } from '../../framework/managers/config-mgr'
import { mySelf } from '../../framework/managers/my-self'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { random } from '../../platform/base/random'
import { shortDate, weekday as weekdayOf } from '../../sdk/http/calendar'
import type { Ending } from '../../sdk/http/ending'
import { AppConfigMgr } from '../../shell/common/app-config-mgr'
import { isCoins } from '../../shell/common/rewards'
import { CrashDef, CrashErrorCode } from '../../shell/report/crash-def'
import { reportFault } from '../../shell/report/report-fault'
import { CumulativeSignin } from '../shared/cumulative-signin'
import { drawLuck, LuckSignSubscript } from './luck'

interface Config extends Partial<Record<`signGroupAward${number}`, number[]>> {
  signId?: number[]
  allSignItemId?: number[]
  allSignMallId?: number[]
  ruleContent?: string
}

interface Stored {
  luckDate: string
  subscript: LuckSignSubscript
  /** The `classId` of the lucky card on which the day's luck is shown. */
  signId: number
  signedDate: string
  /**
   * The number of the lucky card, from 1 on, that the player got first today. If he got several cards at once, no
   * number is stored.
   */
  signedIndex: number
}

/** One of the day's lucky cards. Each card is a daily check-in with a reward of its own. */
export type Lot = CumulativeSignin

const LUCK_SIGN_STORAGE_KEY = 'LuckSign_State'
const NOTHING_STORED: Stored = { luckDate: '', subscript: 0, signId: 0, signedDate: '', signedIndex: 0 }

const config = () => configMgr.getConfig<Config>('luckSign')

const report = (code: CrashErrorCode, text: string, level = Severity.Warning) =>
  reportFault(CrashDef.xvSignInActivityFail, code, `[LuckSign] ${text}`, level)

function onFault(step: string, reason: string): void {
  if (step === '查询') report(CrashErrorCode.LuckSignRequestInfoFail, `Request signin info failed: ${reason}`)
  else report(CrashErrorCode.LuckSignDoSigninFail, `Do signin failed: ${reason}`)
}

function storage() {
  const service = getService('DataStorageService')
  if (!service) report(CrashErrorCode.LuckSignDataStorageFail, 'DataStorageService not found', Severity.Info)
  return service
}

const stored = (): Stored => storage()?.get<Stored>(LUCK_SIGN_STORAGE_KEY) ?? NOTHING_STORED

export const LuckSignModule = {
  lots: [] as Lot[],

  init(): void {
    if (!config()) report(CrashErrorCode.LuckSignConfigNotFound, 'Config not found!')
    // After a reconnection the player keeps his lucky cards (`lots`), because a running check-in may still use them.
    if (!this.lots[0]?.isCurrent) this.lots = (config()?.signId ?? []).map((id) => new CumulativeSignin(id, onFault))
    for (const lot of this.lots) lot.reload()
  },

  async requestSignInInfo(): Promise<boolean> {
    const answers = await Promise.all(this.lots.map((lot) => lot.load()))
    return answers.length > 0 && answers.every(Boolean)
  },

  requestDoSignin: (lots: readonly Lot[]): Promise<Ending[]> => Promise.all(lots.map((lot) => lot.sign())),

  get openLots(): Lot[] {
    return this.lots.filter((lot) => !lot.isSignedToday)
  },

  isTodaySignined(): boolean {
    return this.lots.some((lot) => lot.isSignedToday)
  },

  getWeekDayNo: (): number => weekdayOf(serverNow()),
  getRuleContent: (): string => config()?.ruleContent ?? '',
  getAllSignMallId: (): number => config()?.allSignMallId?.[0] ?? 0,
  hasAllSignCard: (): boolean => mySelf.getItemNum(config()?.allSignItemId?.[0] ?? 0) > 0,

  rewardsOf: (lot: Lot, weekday: number): RewardRecord[] => lot.rewardOfWeekday(weekday)?.rewards ?? [],

  /** The rewards of a lucky card (`lot`), with the names and pictures that the operator has chosen. */
  getRewardsExtra(lot: Lot, weekday: number): RewardRecord[] {
    const rewards = this.rewardsOf(lot, weekday).map((reward) => ({ ...reward }))
    const awardId = config()?.[`signGroupAward${this.lots.indexOf(lot) + 1}`]?.[weekday - 1]
    if (awardId) AppConfigMgr.instance.fixCommonRewards(awardId, rewards)
    return rewards
  },

  /** Draws the day's luck as soon as the player has checked in for a lucky card, on this device or another one. */
  recordLuck(): void {
    const today = shortDate(serverNow())
    const signed = this.lots.filter((lot) => lot.isSignedToday)
    const before = stored()
    if (before.luckDate === today) return
    const paysCoins = (lot: Lot) => this.rewardsOf(lot, this.getWeekDayNo()).some(isCoins)
    const [subscript, lot] = drawLuck(signed, paysCoins, random())
    if (!lot) return
    const first = signed.length === 1 && { signedDate: today, signedIndex: this.lots.indexOf(lot) + 1 }
    storage()?.set(LUCK_SIGN_STORAGE_KEY, { ...before, ...first, luckDate: today, subscript, signId: lot.classId })
  },

  luckOf(lot: Lot): LuckSignSubscript {
    const { signId, subscript } = stored()
    return lot.isSignedToday && lot.classId === signId ? subscript : LuckSignSubscript.None
  },
}
