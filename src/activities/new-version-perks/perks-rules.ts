import { Utils } from '../../shell/common/utils'

export const MAX_DAY = 3

export interface UpdateLine {
  desc: string
  jump?: string
  isAd?: boolean
  pluginName?: string
}

export interface Welfare {
  /** The lowest version of the app that gets these perks. */
  hotUpdateVersion: string
  mallId: number
  signId?: number
  /** A date without a time means midnight in UTC, not in the operator's time zone (UTC+8). */
  endTime?: string
  channel: string[]
  updateContent?: UpdateLine[]
}

const compareVersion = (a: string, b: string) => (a && b ? Utils.compareVersion(a, b) : 0)

/** The perks that this app gets. If several perks fit the app, the ones with the lowest version are chosen. */
export function matchWelfare(
  all: readonly Welfare[],
  app: { version: string; channel: string; now: number },
): Welfare | undefined {
  return all
    .toSorted((a, b) => compareVersion(a.hotUpdateVersion, b.hotUpdateVersion))
    .find(
      ({ channel, hotUpdateVersion, endTime }) =>
        channel.some((name) => name.toLowerCase() === 'all' || app.channel.includes(name.toLowerCase())) &&
        compareVersion(app.version, hotUpdateVersion) >= 0 &&
        (!endTime || Date.parse(endTime) > app.now),
    )
}

/** In how many days the reward of `day` can be claimed at the earliest; -1 if it has been claimed. */
export const daysUntil = (day: number, signed: number, isSignedToday: boolean): number =>
  day <= signed ? -1 : day - signed - (isSignedToday ? 0 : 1)
