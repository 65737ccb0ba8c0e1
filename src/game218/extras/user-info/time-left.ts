/** Of an item that lasts so many more seconds. */
export function timeLeftText(seconds: number): string {
  if (seconds <= 0) return ''
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60]
  return hours > 0 ? `${hours}时${minutes}分` : `剩余${minutes}分`
}
