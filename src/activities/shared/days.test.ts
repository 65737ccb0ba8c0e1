import { expect, test, vi } from 'vitest'
import { installMemoryHost } from '../../platform/host/memory'
import { dayStart } from '../../sdk/http/calendar'

test("when the new day is told, it has begun by the server's whole seconds too", async () => {
  vi.spyOn(console, 'debug').mockImplementation(() => {})
  const { clock } = await installMemoryHost()
  // The app's clock and the server's time begin their seconds at different moments, and the server itself at a third.
  const time = await import('../../framework/core/server-time')
  await clock.run(600)
  const { NEW_DAY } = await import('./days')
  await clock.run(700)
  const { mvc } = await import('../../net/core/mvc')
  const { EVT } = await import('../../framework/core/evt')
  const midnight = dayStart(clock.now(), 1) / 1000
  const heardAt: number[] = []
  mvc.on(NEW_DAY, () => heardAt.push(time.serverTime), heardAt)
  mvc.send(EVT.SyncSystemTime, midnight - 3)
  await clock.run(6000)
  expect(heardAt).toEqual([midnight])
})
