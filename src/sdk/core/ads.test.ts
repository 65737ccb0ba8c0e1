/*
 * Checks which analytics events and bus events follow from the answers of an ads plug-in. A fake
 * plug-in stores each request instead of showing an ad, and the test then plays the plug-in by
 * calling the stored `callback` by hand. The entries of `events` and `bus` start with the event's
 * name, and the assertions compare them in order. The last test registers no plug-in and covers
 * the substitute failure.
 */
import { expect, test } from 'vitest'
import {
  BRIDGE_EVENT_PLATFORM_BANNER_ERROR,
  BRIDGE_EVENT_PLATFORM_BANNER_LOAD,
  BRIDGE_EVENT_PLATFORM_VIDEO_CLOSE,
  BRIDGE_EVENT_PLATFORM_VIDEO_ERROR,
  BRIDGE_EVENT_PLATFORM_VIDEO_LOAD,
  BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD,
} from './bridge-events'
import { AdType, ErrorCode } from './sdk-defs'
import type { PluginAdRequest } from './sdk-types'
import { sdkWorld } from './test-world'

/**
 * `params` has both `posId` and `adId`, so a test can tell that `posId` wins when a request names
 * no ad. The channel is spelled `Huawei` but the plug-in `huawei`, which exercises the comparison
 * in lower case.
 */
async function adWorld() {
  const params = { posId: 'p/1', adId: 'a' }
  const world = await sdkWorld({
    config: { channel: 'Huawei', tovi: { plugins: [{ name: 'huawei', modules: ['ads'], params }] } },
  })
  const requests: PluginAdRequest[] = []
  const take = (request: PluginAdRequest) => void requests.push(request)
  world.sdk.core.registerPlugins('huawei', {
    ads: { init() {}, preloadAds: take, showAds: take, hideAds() {} } as never,
  })
  return { ...world, requests }
}

// In `steps`, a string is an action for `success`, and an `ErrorCode` goes to `fail`. A closing
// thus arrives as a failure, even after a video that ran to its end.
test.each([
  {
    name: 'a reward video that ran to its end',
    type: AdType.rewarded,
    steps: ['show', 'reward', 'complete', ErrorCode.ADS_REWARD_VIDEO_CLOSED],
    reported: ['tovi_show_ad', 'tovi_fully_display_ad', 'tovi_close_ad'],
    sent: [BRIDGE_EVENT_PLATFORM_VIDEO_LOAD, BRIDGE_EVENT_PLATFORM_VIDEO_CLOSE],
  },
  {
    name: 'a reward video closed early',
    type: AdType.rewarded,
    steps: ['show', 'click', ErrorCode.ADS_REWARD_VIDEO_CLOSED],
    reported: ['tovi_show_ad', 'tovi_click_ad', 'tovi_close_ad', 'tovi_skip_ad'],
    sent: [BRIDGE_EVENT_PLATFORM_VIDEO_CLOSE],
  },
  {
    name: 'a reward video that never came',
    type: AdType.rewarded,
    steps: [ErrorCode.ADS_REWARD_VIDEO_PLAY_ERROR],
    reported: ['tovi_show_ad'],
    sent: [BRIDGE_EVENT_PLATFORM_VIDEO_ERROR],
  },
  {
    name: 'a banner shown twice',
    type: AdType.banner,
    steps: ['show', 'show', ErrorCode.ADS_BANNER_CLOSED],
    reported: ['tovi_show_ad', 'tovi_close_ad'],
    sent: [BRIDGE_EVENT_PLATFORM_BANNER_LOAD, BRIDGE_EVENT_PLATFORM_BANNER_LOAD, BRIDGE_EVENT_PLATFORM_BANNER_ERROR],
  },
  {
    name: 'an ad of no type',
    type: undefined,
    steps: ['complete'],
    reported: [],
    sent: [],
  },
])('$name', async ({ type, steps, reported, sent }) => {
  const { service, requests, events, bus } = await adWorld()
  service.showAd({ adId: 'a', adType: type })
  const answer = requests[0]!.callback
  for (const step of steps) typeof step === 'string' ? answer.success({ action: step }) : answer.fail(step, 'x')
  expect(events.map(([name]) => name)).toEqual(reported)
  expect(bus.map(([name]) => name)).toEqual(sent)
})

test('the analytics follow one ad from its loading to its showing', async () => {
  const { service, requests, events, bus, clock } = await adWorld()
  const ad = { adId: '', adType: AdType.rewarded, adData: { scenes: '救济' } }
  service.preloadAd(ad)
  requests[0]!.callback.success({})
  expect(bus).toEqual([[BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD]])
  const first = Math.floor(clock.now() / 1000)
  clock.advance(5000)
  // Request 0 was the preload, so the two showings are requests 1 and 2.
  for (const turn of [1, 2]) {
    service.showAd(ad)
    requests[turn]!.callback.success({ action: 'show' })
  }
  // The preload and the first showing share one id: `p/1` without its slash, plus the second of
  // loading. The first showing uses up the stored id, so the second showing, 5000 ms later, gets a
  // new one.
  expect(events.map(([, fields]) => fields.tovi_ad_instance_id)).toEqual([`p1${first}`, `p1${first}`, `p1${first + 5}`])
  expect(events[0]![1]).toMatchObject({ tovi_ad_id: 'p/1', tovi_ad_type: 'rewardVideo', tovi_ad_scenes: '救济' })
})

test('without an ads plug-in the caller hears of a failure', async () => {
  const { service, bus, clock } = await sdkWorld({ config: { channel: 'release' } })
  service.showAd({ adId: service.getAdId(), adType: AdType.rewarded })
  // The failure comes by a timer, so nothing is on the bus until the clock runs.
  expect(bus).toEqual([])
  await clock.run(1)
  expect(bus[0]?.[0]).toBe(BRIDGE_EVENT_PLATFORM_VIDEO_ERROR)
})
