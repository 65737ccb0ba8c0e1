import { durationOf } from '../../framework/core/texts'

/** Seconds as a text: "1天1时", or "23时:59分" for less than a day. */
export function formatTime2Str(seconds: number): string {
  const { days, hours, minutes } = durationOf(seconds)
  return days > 0 ? `${days}天${hours}时` : `${hours}时:${minutes}分`
}

export const inHours = (seconds: number): number => seconds / 3600
