/*
 * Checks the update dialog and the download screen by their controls, with a fake native host and
 * a driven clock. One player first refuses an optional build and then accepts a forced one, so the
 * second half starts with no screen open.
 */
import { expect, test, vi } from 'vitest'
import { FakeNative } from '../../platform/host/fake-native'
import type { UiList } from '../../platform/ui/list'
import type { UiText } from '../../platform/ui/text'
import { player } from '../account/screens/test-player'
import type { AppDownloaderComp } from './app-downloader-comp'

test('the player reads about the new build and watches it come', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const one = await player({ config: { channel: 'release', tovi: { appName: '翻簇' } }, native: new FakeNative() })
  const log: string[] = []
  const callbacks = { onCancel: () => log.push('cancel'), onComplete: () => log.push('complete') }
  const detail = '更流畅\n更好看'
  await one.ToviUI.showUpdateInfo({ install_method: 0, path: 'a.apk', detail }, callbacks)
  await one.clock.run(300)
  expect((one.find('info_list') as UiList).items.map((item) => item.getChild('detail_txt')!.text)).toEqual([detail])
  await one.press('cancel_btn')
  // A refusal calls `onCancel` first and `onComplete` after it, and the dialog closes.
  expect([log, one.sees()]).toEqual([['cancel', 'complete'], []])

  await one.ToviUI.showUpdateInfo({ install_method: 1, path: 'a.apk' })
  await one.clock.run(300)
  expect(one.find('cancel_btn').visible).toBe(false)
  await one.press('update_btn')
  const screen = one.top() as AppDownloaderComp
  // 1536 / 1024 gives "1.5KB" and 5242880 / 1048576 gives "5.0MB"; the percentage loses its
  // fraction.
  screen.updateProgress({ percentage: 33.4, downloaded: 1536, total: 5242880 })
  const texts = ['progress_percentage', 'progress_actual', 'tip_1_comp.appname_txt']
  expect(texts.map((name) => (one.find(name) as UiText).shownText)).toEqual(['33%', '1.5KB/5.0MB', '翻簇'])
})
