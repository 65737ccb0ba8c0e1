import { serverTime } from '../../framework/core/server-time'
import { configMgr } from '../../framework/managers/config-mgr'
import { hourOf } from '../../sdk/http/calendar'
import { AppAds } from '../../shell/common/app-ads'
import { knownTimesLeft, packOf } from '../shared/packs'
import { type Claim, claimOf, computeState, TimeState } from './hours'

/**
 * The values of settings that the configuration leaves out. Hours are in the time zone UTC+8. An item id of 0 means
 * that there is no item.
 */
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

/** One of the day's two rewards, and what the player can do with it now. */
export interface Benefit {
  state: TimeState
  claim: Claim
  /** Hours until the reward can be claimed, rounded up. */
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

/** How many times the player can still claim this reward today, for free or for a video. */
const claimsLeft = ({ state, freeMallId, adMallId }: Benefit): number =>
  state === TimeState.REWARD_TIME_LATE
    ? 0
    : knownTimesLeft(freeMallId) + (AppAds.isSupportAd() ? knownTimesLeft(adMallId) : 0)

export const HourlyBenefitsModule = {
  benefitOf,
  isConfigured: (): boolean => !!published(),

  /** Whether a free reward can be claimed now. */
  canGetReward: (): boolean =>
    TIMES.map(benefitOf).some(
      ({ state, freeMallId }) => state === TimeState.REWARD_TIME_OK && knownTimesLeft(freeMallId) > 0,
    ),

  /** How many rewards the player can still get today. */
  getHourlyBenefitsTimes: (): number => TIMES.map(benefitOf).reduce((sum, benefit) => sum + claimsLeft(benefit), 0),
}
