import { expect, test } from 'vitest'
import { player } from '../account/screens/test-player'
import { AdType, ErrorCode } from '../core/sdk-defs'

test('only who watches to the end earns the reward, and each video closes', async () => {
  const one = await player()
  const { LocalAds } = await import('./local-ads')
  const ads = new LocalAds()
  const watch = async (ms: number) => {
    const heard: unknown[] = []
    const callback = {
      success: ({ action }: { action?: string }) => heard.push(action),
      fail: (code: number) => heard.push(code),
    }
    ads.showAds({ adUnitId: 'a', adType: AdType.rewarded, callback })
    await one.clock.run(ms)
    if (one.sees().length > 0) await one.press('close_btn')
    // Time goes on after the closing, so a countdown that was still running would add a late
    // reward to `heard`.
    await one.clock.run(5000)
    return heard
  }
  // The countdown takes 3000 ms, so 2500 is too early and 3500 is enough.
  expect(await watch(2500)).toEqual(['show', ErrorCode.ADS_REWARD_VIDEO_CLOSED])
  expect(await watch(3500)).toEqual(['show', 'reward', 'complete', ErrorCode.ADS_REWARD_VIDEO_CLOSED])
})
