/*
 * Checks the answers of `checkGame` for a game that is up to date and for one whose update
 * succeeds, times out or throws. The update manager is a shared singleton whose methods are
 * replaced by spies, so no real download runs.
 */
import { expect, test, vi } from 'vitest'
import '../../framework'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { mvc } from '../../net/core/mvc'
import { registerScript } from '../../platform/engine/assets'
import { UIEvents } from '../common/ui-events'
import { HotUpdateMgr } from '../loading/hot-update-mgr'
import { checkGame } from './bundle-check'

// Without a registered script, `checkGame` would refuse game 218 before looking for updates.
registerScript('script218', async () => {})

const updates = HotUpdateMgr.instance
const toast = vi.spyOn(AppEmbedModule.instance, 'showToast')

test('a game without a waiting update can be entered at once', () => {
  const done = vi.fn()
  expect(checkGame(218, done)).toBe(false)
  expect(done).toHaveBeenCalledWith({ updated: false, success: true })
})

// Only `updated` decides the outcome: the second row has `success: true` but still ends as a
// failure, with its state as the error.
test.each([
  [{ success: true, updated: true, state: 'HotUpdateSuc' }, { updated: true, success: true }, true],
  [{ success: true, updated: false, state: 'Timeout' }, { updated: true, success: false, error: 'Timeout' }, false],
  [new Error('disk full'), { updated: true, success: false, error: 'disk full' }, false],
])('an update runs once and ends in one answer: %o', async (result, answer, success) => {
  vi.spyOn(updates, 'hasBundleUpdate').mockReturnValue(true)
  const update = vi.spyOn(updates, 'updateBundle').mockImplementation(async () => {
    if (result instanceof Error) throw result
    return result
  })
  const [done, ended] = [vi.fn(), vi.fn()]
  mvc.once(UIEvents.HOTUPDATE_END, ended)
  toast.mockClear()
  // Spying again on the same method can return the existing spy, so calls from the previous row
  // must not count.
  update.mockClear()

  // The second call comes while 218 is still marked as running, so it only shows a toast.
  expect([checkGame(218, done), checkGame(218)]).toEqual([true, false])
  expect(toast).toHaveBeenCalledWith('游戏资源加载中，请稍后再试')
  // The end event is sent before the callback runs, so `ended` can be checked right after this
  // wait.
  await vi.waitFor(() => expect(done).toHaveBeenCalledWith(answer))
  expect(update).toHaveBeenCalledOnce()
  expect(ended).toHaveBeenCalledWith({ bundleName: 'game218', gameId: 218, success })
  if (!success) expect(toast).toHaveBeenLastCalledWith('更新失败')
})
