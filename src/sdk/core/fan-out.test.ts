/*
 * Runs the analytics fan-out inside a simulated SDK world whose clock moves only when the test
 * advances it. Events logged before any plug-in has started must be kept up to a cap and then
 * handed to the first one that starts, even if that plug-in throws on every event. The second test
 * feeds request durations into the timing statistics and checks the single summary event that
 * comes out.
 */
import { expect, test, vi } from 'vitest'
import { sdkWorld } from './test-world'

test('events wait for the first analytics plug-in, and one that fails keeps them from no other', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { service, sdk, pluginModules, device, clock, warnings } = await sdkWorld()
  const heard: Record<string, string[]> = { first: [], second: [] }
  const analytics = (name: string) =>
    class {
      init() {}
      getDistinctId() {}
      setShareProperties() {}
      logEventWithJsonString(event: string) {
        heard[name]?.push(event)
        // Thrown after the event is recorded, so the list for "first" shows that a failing plug-in
        // still gets every later event.
        if (name === 'first') throw new Error('broken')
      }
    } as never
  for (const name of ['first', 'second']) pluginModules.set(name, { analytics: analytics(name) })
  // Logs 101 events: e0 to e99 fill the buffer, and e100 finds 100 waiting and is dropped with the
  // warning.
  for (let index = 0; index <= 100; index++) service.dataEvent(`e${index}`)
  expect(warnings).toHaveBeenLastCalledWith('analytics buffer is full (100), dropped: e100')

  device.texts.set('tovi_compliance_agreed', 'true')
  const plugins = ['first', 'second'].map((name) => ({ name, modules: ['analytics'] }))
  await service.init({ channel: 'release', tovi: { plugins } })
  await clock.run(9000)
  service.dataEvent('late')
  expect(heard.first).toEqual([
    ...Array.from({ length: 100 }, (_, index) => `e${index}`),
    'ozna_initialize_end',
    'late',
  ])
  // The buffer was emptied into "first" before "second" started, so "second" hears only what was
  // logged once both were running.
  expect(heard.second).toEqual(['ozna_initialize_end', 'late'])
  expect(sdk.core.getPluginByCapability('analytics')).toHaveLength(2)
})

test('request times are reported every half minute', async () => {
  const { events, clock } = await sdkWorld({ config: { channel: 'release', stage: 'test', mshost: 'api' } })
  const { RequestTimingStats } = await import('./request-timing-stats')
  for (const seconds of [0.2, 0.4, 0.9]) RequestTimingStats.instance.record('appLogin', seconds)
  // Two intervals pass but one event is expected, because the first report clears the statistics
  // and the second finds nothing to send.
  await clock.run(60000)
  expect(events).toEqual([
    [
      'tovi_statistics_request_time_consuming',
      {
        tovi_request_host: 'test-api',
        tovi_request_detail: [
          {
            tovi_request_type_name: 'appLogin',
            tovi_request_api: 'appLogin',
            tovi_request_times: 3,
            tovi_request_avg_time_consuming: 0.5,
            tovi_request_min_time_consuming: 0.2,
            tovi_request_max_time_consuming: 0.9,
          },
        ],
      },
    ],
  ])
})
