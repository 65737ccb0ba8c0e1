import { serverNow } from '../../framework/core/server-time'
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { dayText, HOUR } from '../../sdk/http/calendar'

/** On the bus: the operator's midnight has passed, by the server's clock. */
export const NEW_DAY = 'activity_new_day'
/** The same for each of his hours, after a new day has been told. */
export const NEW_HOUR = 'activity_new_hour'

declare module '../../net/core/mvc' {
  interface BusEvents extends Record<typeof NEW_DAY | typeof NEW_HOUR, undefined> {}
}

/** As in "2026-01-31". */
export const serverDate = (): string => dayText(serverNow())

const hourNow = (): number => Math.floor(serverNow() / HOUR)

const dateOf = (hour: number): string => dayText(hour * HOUR)

/** It looks every second: a time-out until then would be late by as long as the device has slept. */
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
