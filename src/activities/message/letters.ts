import type { Mail } from '../../framework/managers/mail-mgr'
import type { GrantedItem } from '../../framework/services/give-items'
import { readMarkup } from '../../platform/ui/markup'
import { DAY, shortDate, timeOf } from '../../sdk/http/calendar'

const PREVIEW_LENGTH = 28

/** Older letters call the coins by their former name. */
const inTodaysWords = (text = ''): string => text.replaceAll('银蛋', '金币')

export const titleOf = (mail: Mail): string => inTodaysWords(mail.mail_title)

/** A letter may choose how its words look, but has no links: their marks are shown as they are written. */
export const bodyOf = (mail: Mail): string => inTodaysWords(mail.mail_body).replace(/(?<!\\)\[(?=\/?url)/g, '\\[')

export function previewOf(mail: Mail): string {
  const words = readMarkup(bodyOf(mail)).map(({ text }) => text)
  const [line = ''] = words.join('').split(/[\r\n]/)
  return line.length >= PREVIEW_LENGTH ? `${line.slice(0, PREVIEW_LENGTH)}...` : line
}

export function dateOf(mail: Mail): string {
  const time = timeOf(mail.create_time ?? '')
  return Number.isNaN(time) ? '' : shortDate(time)
}

/** Whole days; negative when it has expired, null for one that never does. */
export function daysLeft(mail: Mail, now: number): number | null {
  const end = timeOf(mail.expire_time ?? '')
  return Number.isNaN(end) ? null : Math.floor((end - now) / DAY)
}

export const isValid = (mail: Mail, now: number): boolean => !mail.deleted && (daysLeft(mail, now) ?? 0) >= 0

export const itemsOf = (mail: Mail): GrantedItem[] => mail.attachment?.giftpkg?.items ?? []

export const holdsGifts = (mail: Mail): boolean => !mail.attachment?.acquired && itemsOf(mail).length > 0
