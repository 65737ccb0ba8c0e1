import { serverNow } from '../../framework/core/server-time'
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { dayText, HOUR } from '../../sdk/http/calendar'

/** The bus event that is sent when a new day begins in the time zone UTC+8, by the server's clock. */
export const NEW_DAY = 'activity_new_day'
/** The bus event for a new hour. At midnight it comes after `NEW_DAY`. */
export const NEW_HOUR = 'activity_new_hour'

declare module '../../net/core/mvc' {
  interface BusEvents extends Record<typeof NEW_DAY | typeof NEW_HOUR, undefined> {}
}

/** The server's date, such as "2026-01-31". */
export const serverDate = (): string => dayText(serverNow())

const hourNow = (): number => Math.floor(serverNow() / HOUR)

const dateOf = (hour: number): string => dayText(hour * HOUR)

/**
 * Checks every second whether a new hour has begun. A single time-out for the next hour would come late if the device
 * slept.
 */
function watch(last: number): void {
  clock.setTimeout(() => {
    const now = hourNow()
    watch(now)
    if (now === last) return
    if (dateOf(now) !== dateOf(last)) mvc.send(NEW_DAY)
    mvc.send(NEW_HOUR)
  }, 1000)
}
watch(hourNow())
