import { durationOf } from '../../../framework/core/texts'

/** How long an item still lasts, as text. '' if it has expired. */
export function timeLeftText(seconds: number): string {
  if (seconds <= 0) return ''
  const { allHours: hours, minutes } = durationOf(seconds)
  return hours > 0 ? `${hours}时${minutes}分` : `剩余${minutes}分`
}
