import { serverNow } from '../../framework/core/server-time'
import { formatDate } from '../../framework/core/texts'
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'

/** On the bus: midnight has passed, by the server's clock or by the device's. */
export const NEW_DAY = 'activity_new_day'

declare module '../../net/core/mvc' {
  interface BusEvents extends Record<typeof NEW_DAY, undefined> {}
}

const dateOf = (ms: number): string => formatDate(new Date(ms), 'yyyy-mm-dd')

/** As in "2026-01-31". */
export const serverDate = (): string => dateOf(serverNow())

const dates = () => serverDate() + dateOf(clock.now())

/** It looks every second: a time-out until midnight would be late by as long as the device has slept. */
function watch(last: string): void {
  clock.setTimeout(() => {
    const now = dates()
    watch(now)
    if (now !== last) mvc.send(NEW_DAY)
  }, 1000)
}
watch(dates())
