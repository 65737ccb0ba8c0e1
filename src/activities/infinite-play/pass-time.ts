const [MINUTE, HOUR, DAY] = [60, 3600, 86400]

/** "1天1时", and on the last day "23时:59分". */
export function formatTime2Str(seconds: number): string {
  const days = Math.floor(seconds / DAY)
  const hours = Math.floor((seconds % DAY) / HOUR)
  return days > 0 ? `${days}天${hours}时` : `${hours}时:${Math.floor((seconds % HOUR) / MINUTE)}分`
}

export const inHours = (seconds: number): number => seconds / HOUR
