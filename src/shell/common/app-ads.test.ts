/*
 * Checks how a call of `AppAds.watchRewardVideo` ends. The spies on the ad service only record
 * calls, so each test plays the part of the ad platform by sending its events on the bus. The
 * host's clock stands in for real waiting.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { EVT } from '../../framework/core/evt'
import { mvc } from '../../net/core/mvc'
import { installMemoryHost, type MemoryHost } from '../../platform/host/memory'
import {
  BRIDGE_EVENT_PLATFORM_VIDEO_CLOSE,
  BRIDGE_EVENT_PLATFORM_VIDEO_LOAD,
  BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD,
  BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD_ERROR,
} from '../../sdk/core/bridge-events'
import { TOVI } from '../../sdk/core/service'
import { AppAds } from './app-ads'

let host: MemoryHost
let calls: string[]

beforeEach(async () => {
  host = await installMemoryHost()
  calls = []
  const service = TOVI.Service.instance()
  vi.spyOn(service, 'getAdId').mockReturnValue('unit')
  vi.spyOn(service, 'preloadAd').mockImplementation(() => void calls.push('preload'))
  vi.spyOn(service, 'showAd').mockImplementation(() => void calls.push('show'))
})

const onChannel = (channel: string) => vi.spyOn(TOVI.Service.instance(), 'channel').mockReturnValue(channel)

test('one video plays at a time, and its first end counts', async () => {
  // This channel isn't in `PRELOADING`, so `showAd` is called directly and no "preload" is logged.
  onChannel('Vivo')
  const first = AppAds.watchRewardVideo('福利')
  expect(await AppAds.watchRewardVideo('福利')).toEqual({ success: false, reason: 'busy' })
  mvc.send(BRIDGE_EVENT_PLATFORM_VIDEO_CLOSE, { code: 1, message: '关闭' })
  // Arrives before the first call has cleaned up its listeners, but a promise settles only once,
  // so "closed" stands.
  mvc.send(BRIDGE_EVENT_PLATFORM_VIDEO_LOAD)
  expect(await first).toEqual({ success: false, reason: 'closed', message: '关闭' })

  const second = AppAds.watchRewardVideo('福利')
  mvc.send(BRIDGE_EVENT_PLATFORM_VIDEO_LOAD)
  expect([await second, calls]).toEqual([{ success: true }, ['show', 'show']])

  // The video plays on after the logout. Its reward doesn't go to the next player, who can watch one of his own.
  const third = AppAds.watchRewardVideo('福利')
  mvc.send(EVT.LoginOut)
  mvc.send(BRIDGE_EVENT_PLATFORM_VIDEO_LOAD)
  expect([await third, AppAds.isPlaying]).toEqual([{ success: false, reason: 'loggedOut' }, false])
})

test('some channels load the video before they show it', async () => {
  onChannel('release')
  const failed = AppAds.watchRewardVideo('福利')
  mvc.send(BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD_ERROR, { code: 1 })
  // A failed preload carries no reason, and `toEqual` ignores keys that are undefined. Nothing was
  // shown.
  expect([await failed, calls]).toEqual([{ success: false }, ['preload']])

  const silent = AppAds.watchRewardVideo('福利')
  mvc.send(BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD)
  // The preload succeeds, but the shown video never answers. 300000 ms is exactly `MAX_WAIT`, at
  // which the call ends with "error".
  await host.clock.run(300000)
  expect([await silent, calls]).toEqual([{ success: false, reason: 'error' }, ['preload', 'preload', 'show']])
})
