import { serverTime } from '../../framework/core/server-time'
import { configMgr } from '../../framework/managers/config-mgr'
import { hourOf } from '../../sdk/http/calendar'
import { AppAds } from '../../shell/common/app-ads'
import { knownTimesLeft, packOf } from '../shared/packs'
import { type Claim, claimOf, computeState, TimeState } from './hours'

/** Hours are those of the operator's day; an id of 0 is no item. */
const DEFAULTS = {
  noonStartTime: 10,
  noonEndTime: 14,
  nightStartTime: 19,
  nightEndTime: 22,
  noonNormalMallId: 155292,
  nightNormalMallId: 155294,
  noonAdMallId: 155293,
  nightAdMallId: 155295,
}

export const TIMES = ['noon', 'night'] as const
export type Time = (typeof TIMES)[number]

/** One of the day's two times, as it stands now. */
export interface Benefit {
  state: TimeState
  claim: Claim
  /** Until it begins; an hour that has begun counts. */
  hoursToGo: number
  freeMallId: number
  adMallId: number
}

const published = () => configMgr.getConfig<Partial<typeof DEFAULTS>>('hourlyBenefits')

function benefitOf(time: Time): Benefit {
  const config = { ...DEFAULTS, ...published() }
  const [start, freeMallId, adMallId] = [
    config[`${time}StartTime`],
    config[`${time}NormalMallId`],
    config[`${time}AdMallId`],
  ]
  const hour = hourOf(serverTime * 1000)
  const state = computeState(hour, start, config[`${time}EndTime`])
  const video = AppAds.isSupportAd() ? packOf(adMallId) : null
  const claim = claimOf(state, { freeClaimed: !!packOf(freeMallId)?.isSoldOut, adClaimed: video?.isSoldOut ?? null })
  return { state, claim, hoursToGo: start - hour, freeMallId, adMallId }
}

/** By video, too. */
const claimsLeft = ({ state, freeMallId, adMallId }: Benefit): number =>
  state === TimeState.REWARD_TIME_LATE
    ? 0
    : knownTimesLeft(freeMallId) + (AppAds.isSupportAd() ? knownTimesLeft(adMallId) : 0)

export const HourlyBenefitsModule = {
  benefitOf,
  isConfigured: (): boolean => !!published(),

  /** A free reward waits now. */
  canGetReward: (): boolean =>
    TIMES.map(benefitOf).some(
      ({ state, freeMallId }) => state === TimeState.REWARD_TIME_OK && knownTimesLeft(freeMallId) > 0,
    ),

  /** What can still be had today. */
  getHourlyBenefitsTimes: (): number => TIMES.map(benefitOf).reduce((sum, benefit) => sum + claimsLeft(benefit), 0),
}
