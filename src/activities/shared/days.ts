import { serverNow, serverTime } from '../../framework/core/server-time'
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { dayText } from '../../sdk/http/calendar'

/** On the bus: the operator's midnight has passed, by the server's clock. */
export const NEW_DAY = 'activity_new_day'

declare module '../../net/core/mvc' {
  interface BusEvents extends Record<typeof NEW_DAY, undefined> {}
}

/** As in "2026-01-31". */
export const serverDate = (): string => dayText(serverNow())

/** `serverTime` is up to a second behind `serverNow`; who hears of the new day may read either. */
const dateByBothClocks = (): string => dayText(serverTime * 1000)

/** It looks every second: a time-out until midnight would be late by as long as the device has slept. */
function watch(last: string): void {
  clock.setTimeout(() => {
    const now = dateByBothClocks()
    watch(now)
    if (now !== last) mvc.send(NEW_DAY)
  }, 1000)
}
watch(dateByBothClocks())
