import { durationOf } from '../../../framework/core/texts'

/** Of an item that lasts so many more seconds. */
export function timeLeftText(seconds: number): string {
  if (seconds <= 0) return ''
  const { allHours: hours, minutes } = durationOf(seconds)
  return hours > 0 ? `${hours}时${minutes}分` : `剩余${minutes}分`
}
