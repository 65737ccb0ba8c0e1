/** Calendar days are those of the machine, as on the player's device. */
export const DAY = 24 * 60 * 60 * 1000

/** Midnight of the day, so many days later. */
export function dayStart(time: number, later = 0): number {
  const date = new Date(time)
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + later).getTime()
}

/** Monday 1 to Sunday 7. */
export const weekday = (time: number): number => new Date(time).getDay() || 7

export const weekStart = (time: number): number => dayStart(time, 1 - weekday(time))

export function monthStart(time: number): number {
  const date = new Date(time)
  return new Date(date.getFullYear(), date.getMonth(), 1).getTime()
}

const two = (value: number) => String(value).padStart(2, '0')

/** As in "2026-01-31 08:05:00". */
export function dateText(time: number): string {
  const date = new Date(time)
  const day = [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())]
  return `${day.join('-')} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(':')}`
}
