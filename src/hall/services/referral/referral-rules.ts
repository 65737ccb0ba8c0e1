import { logger } from '../../../framework/core/logger'
import type { ReferralRecord } from '../../../framework/services/app-content-types'

/**
 * The device stores how often the player has ignored each referral (a recommended app). `CLICKED` is stored instead of
 * this number if he has clicked the referral.
 */
export const CLICKED = -1

const allows = (names: string | undefined, own: string): boolean =>
  !names?.trim() || names.split(',').some((name) => ['all', own].includes(name.trim().toLowerCase()))

export const isVisible = (referral: ReferralRecord, device: { os: string; channel: string }): boolean =>
  referral.status === 1 && allows(referral.os, device.os) && allows(referral.app_channel, device.channel)

/** Seconds from the player's visit to a recommended app until he can claim the reward. */
export function delayOf(referral?: ReferralRecord): number {
  try {
    return Number(JSON.parse(referral?.reward_cond || '{}').delay) || 0
  } catch (error) {
    logger.warn('[App-ReferralMgr] reward_cond 解析失败', referral?.id, error)
    return 0
  }
}

/**
 * The referral to show: the first one that the player has ignored fewer than `patience` times. If there is none, the
 * first of the list. Referrals that he has clicked are left out. `passed` holds how often he has ignored each referral.
 */
export function nextInTurn(referrals: ReferralRecord[], passed: Record<number, number>, patience: number) {
  const open = referrals.filter(({ id }) => passed[id] !== CLICKED)
  return open.find(({ id }) => (passed[id] ?? 0) < patience) ?? open.at(0)
}
