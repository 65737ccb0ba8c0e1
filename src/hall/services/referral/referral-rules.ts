import { logger } from '../../../framework/core/logger'
import type { ReferralRecord } from '../../../framework/services/app-content-types'

/** In place of the count of showings without a click. */
export const CLICKED = -1

const allows = (names: string | undefined, own: string): boolean =>
  !names?.trim() || names.split(',').some((name) => ['all', own].includes(name.trim().toLowerCase()))

export const isVisible = (referral: ReferralRecord, device: { os: string; channel: string }): boolean =>
  referral.status === 1 && allows(referral.os, device.os) && allows(referral.app_channel, device.channel)

/** Seconds from the first visit to its reward. */
export function delayOf(referral?: ReferralRecord): number {
  try {
    return Number(JSON.parse(referral?.reward_cond || '{}').delay) || 0
  } catch (error) {
    logger.warn('[App-ReferralMgr] reward_cond 解析失败', referral?.id, error)
    return 0
  }
}

/** One that the player has let pass too often makes way for the next; one that he has clicked never comes back. */
export function nextInTurn(referrals: ReferralRecord[], passed: Record<number, number>, patience: number) {
  const open = referrals.filter(({ id }) => passed[id] !== CLICKED)
  return open.find(({ id }) => (passed[id] ?? 0) < patience) ?? open.at(0)
}
