/**
 * Formats seconds as a countdown. Fractions are dropped and negative values count as 0, so -5
 * gives "00:00:00".
 */
const two = (value: number) => String(value).padStart(2, '0')

/** "2天 23:41:08", and on the last day "23:41:08". */
export function formatTime2Str(seconds: number): string {
  const left = Math.max(0, Math.floor(seconds))
  const days = Math.floor(left / 86400)
  const time = [Math.floor(left / 3600) % 24, Math.floor(left / 60) % 60, left % 60].map(two).join(':')
  return days > 0 ? `${days}天 ${time}` : time
}
