import { COINS_FOR_ZB } from '../../common/price-text'
import type { CfgAristocrat, Decoration } from './aristocrat-module'

export const POINTS_A_YUAN = 10

const PRIVILEGES = ['frame', 'table', 'lvUpGift', 'task', 'Marquee', 'relief', 'kickOut', 'shopBean'] as const

export interface PrivilegeLine extends Decoration {
  key: (typeof PRIVILEGES)[number]
  /** True if a lower level already has this privilege, and this level only makes the privilege better. */
  isRaised: boolean
}

export const badgeUrl = (level: number): string => `ui://aristocrat/vip_${level}`

/**
 * The privileges of a level: first the new ones, then those that a lower level already has. Head frames and table
 * scenes (`frame` and `table`) always count as new.
 */
export function privilegesOf(level: number, rowOf: (level: number) => CfgAristocrat | null): PrivilegeLine[] {
  const lower = Array.from({ length: level - 1 }, (_, i) => rowOf(i + 1))
  return PRIVILEGES.flatMap((key) => {
    const entry = rowOf(level)?.[key]
    const isRaised = key !== 'frame' && key !== 'table' && lower.some((row) => row?.[key])
    return entry ? { ...entry, key, isRaised } : []
  }).sort((a, b) => Number(a.isRaised) - Number(b.isRaised))
}

export function shortNumber(amount: number): string {
  if (amount >= 1e8) return `${(Math.floor(amount / 1e6) / 100).toFixed(2)}亿`
  return amount >= 99999 ? `${Math.floor(amount / 10) / 1000}万` : String(amount)
}

/** What a pack's coins would cost in the shop, as a percentage of the pack's price. */
export const valuePercent = (coins: number, zbPrice: number): number =>
  Math.floor((coins * 100) / (COINS_FOR_ZB * zbPrice))

interface Standing {
  level: number
  point: number
}

/**
 * One run of the progress bar that shows the player's new VIP points: from `from` to `to` points, where `max` points
 * fill the bar. The bar runs once for each level.
 */
export interface Segment {
  from: number
  to: number
  max: number
  /** The level that the player reaches at the end of the segment; missing if he reaches none. */
  reaches?: number
}

/** Divides the player's new points into segments. Gives none if the level table lacks a level that he has reached. */
export function segmentsOf(old: Standing, now: Standing, need: (level: number) => number): Segment[] {
  const segments: Segment[] = []
  let from = old.point
  for (let reaches = old.level + 1; reaches <= now.level; reaches++) {
    if (!need(reaches)) return []
    segments.push({ from, to: need(reaches), max: need(reaches), reaches })
    from = 0
  }
  return [...segments, { from, to: now.point, max: need(now.level + 1) || now.point }]
}

/** Cuts a name that is wider than `most` to the width `kept`. Chinese and other non-ASCII characters are 2 wide. */
export function getShortName(name: string, most: number, kept: number): string {
  const width = (text: string) => text.length + text.replace(/[\0-\x7f]/g, '').length
  if (width(name) <= most) return name
  const letters = [...name]
  while (width(letters.join('')) > kept) letters.pop()
  return `${letters.join('')}...`
}
