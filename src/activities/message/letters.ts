import type { Mail } from '../../framework/managers/mail-mgr'
import type { GrantedItem } from '../../framework/services/give-items'
import { readMarkup } from '../../platform/ui/markup'
import { DAY, shortDate, timeOf } from '../../sdk/http/calendar'

const PREVIEW_LENGTH = 28

/** Replaces the coins' former name (银蛋) by the present one (金币), because older letters still use the former name. */
const inTodaysWords = (text = ''): string => text.replaceAll('银蛋', '金币')

export const titleOf = (mail: Mail): string => inTodaysWords(mail.mail_title)

/**
 * The letter's text. Its markup may change how the text looks, but can't contain links: [url] tags are shown as text.
 */
export const bodyOf = (mail: Mail): string => inTodaysWords(mail.mail_body).replace(/\\?\[(?=\/?url)/g, '\\[')

export function previewOf(mail: Mail): string {
  const words = readMarkup(bodyOf(mail)).map(({ text }) => text)
  const [line = ''] = words.join('').split(/[\r\n]/)
  return line.length >= PREVIEW_LENGTH ? `${line.slice(0, PREVIEW_LENGTH)}...` : line
}

export function dateOf(mail: Mail): string {
  const time = timeOf(mail.create_time ?? '')
  return Number.isNaN(time) ? '' : shortDate(time)
}

/** Whole days until the letter expires; negative if it has expired, null if it never does. */
export function daysLeft(mail: Mail, now: number): number | null {
  const end = timeOf(mail.expire_time ?? '')
  return Number.isNaN(end) ? null : Math.floor((end - now) / DAY)
}

export const isValid = (mail: Mail, now: number): boolean => !mail.deleted && (daysLeft(mail, now) ?? 0) >= 0

export const itemsOf = (mail: Mail): GrantedItem[] => mail.attachment?.giftpkg?.items ?? []

export const holdsGifts = (mail: Mail): boolean => !mail.attachment?.acquired && itemsOf(mail).length > 0
