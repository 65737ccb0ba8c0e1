export enum TimeState {
  REWARD_TIME_EARLY = 'REWARD_TIME_EARLY',
  REWARD_TIME_OK = 'REWARD_TIME_OK',
  REWARD_TIME_LATE = 'REWARD_TIME_LATE',
}

/** `end` is the first hour in which the reward can't be claimed any more. */
export function computeState(hour: number, start: number, end: number): TimeState {
  if (hour < start) return TimeState.REWARD_TIME_EARLY
  return hour < end ? TimeState.REWARD_TIME_OK : TimeState.REWARD_TIME_LATE
}

/** The states that the card of a reward can show. */
export type Claim = 'timeToReceive' | 'receive' | 'receiveAd' | 'received' | 'expired'

export interface Claims {
  freeClaimed: boolean
  /** Null if the player can't watch a video. */
  adClaimed: boolean | null
}

/** What a card offers: the free reward first, then the one for a video. */
export function claimOf(state: TimeState, { freeClaimed, adClaimed }: Claims): Claim {
  if (state === TimeState.REWARD_TIME_EARLY) return 'timeToReceive'
  if (state === TimeState.REWARD_TIME_LATE) return freeClaimed || adClaimed ? 'received' : 'expired'
  if (!freeClaimed) return 'receive'
  return adClaimed === false ? 'receiveAd' : 'received'
}
