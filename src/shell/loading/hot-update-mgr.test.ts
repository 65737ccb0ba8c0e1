/*
 * Tests `HotUpdateMgr` and the download dialog against a fake updater, whose states the tests
 * announce by hand. Time passes only through `clock.run`, so timeouts and expiry can be checked to
 * the millisecond. The manager is a single shared object: its records are cleared before each
 * test, but a check or update still running isn't ended by that, so every test must bring its own
 * to an end.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import '../../framework'
import { mvc } from '../../net/core/mvc'
import { bundledAssets } from '../../platform/host/bundled-assets'
import { installMemoryHost } from '../../platform/host/memory'
import { press } from '../../platform/ui/driver'
import { ensureUiRoot } from '../../platform/ui/root'
import { UIEvents } from '../common/ui-events'
import { DownloadComp } from './download-comp'
import { HotUpdateMgr } from './hot-update-mgr'
import { VQHotUpdateInstanceState as State } from './vq-hot-update-defs'
import type { VQHotUpdateInstance } from './vq-hot-update-instance'
import { vqHotUpdateManager } from './vq-hot-update-manager'
import { VQObserverSystem } from './vq-hot-update-observers'

const { clock } = await installMemoryHost({ assets: bundledAssets })
const manager = HotUpdateMgr.instance

/** An updater that does what the test says. */
class Updater extends VQObserverSystem {
  state = State.Idle
  totalBytes = 100
  downloadedBytes = 0
  checkUpdate = vi.fn()
  hotUpdate = vi.fn()

  /**
   * The state must be set before observers are notified, because the manager reads it from the
   * updater itself.
   */
  say(state: State): void {
    this.state = state
    this.notify(this as never)
  }
}

let updater: Updater

beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  updater = new Updater()
  vi.spyOn(vqHotUpdateManager, 'getInstance').mockReturnValue(updater as unknown as VQHotUpdateInstance)
  manager.clearAllCache()
})

test('what a check has found is remembered for a while, and the update needs no second check', async () => {
  const check = manager.preCheckBundles(['game218'])
  // The first check is still running, so a second one for the same bundle is refused at once.
  expect(await manager.checkBundle('game218')).toMatchObject({ success: false, state: 'Checking' })
  updater.say(State.CheckUpdateSucNewVersionFound)
  expect(await check).toBe(true)
  expect(updater.hotUpdate).not.toHaveBeenCalled()
  // The age must exceed 300000 ms for a result to expire. At exactly 300000 it still counts, and
  // one millisecond later it doesn't.
  await clock.run(300000)
  expect(manager.hasBundleUpdate('game218')).toBe(true)
  await clock.run(1)
  expect(manager.hasBundleUpdate('game218')).toBe(false)

  const update = manager.updateBundle('game218')
  // The updater still stands at "new version found", so `updateBundle` goes straight to the
  // download and the number of checks stays 1.
  expect([updater.checkUpdate, updater.hotUpdate].map((each) => each.mock.calls.length)).toEqual([1, 1])
  updater.say(State.HotUpdateSuc)
  expect(await update).toEqual({ success: true, updated: true, state: 'HotUpdateSuc' })
  expect(manager.getBundleInfo('game218')?.state).toBe('Updated')
})

test('only silence ends the wait for a download', async () => {
  const progress = vi.fn()
  const answer = vi.fn()
  manager.checkBundle('build-in', { autoUpdate: true }, progress).then(answer)
  updater.say(State.CheckUpdateSucNewVersionFound)
  // Five reports, 9000 ms apart, take 45000 ms in all. That is far beyond the limit of 10000 ms,
  // but each report starts the wait anew.
  for (updater.downloadedBytes = 10; updater.downloadedBytes <= 50; updater.downloadedBytes += 10) {
    await clock.run(9000)
    updater.say(State.HotUpdateInProgress)
  }
  // The loop leaves `downloadedBytes` at 60, but the last value announced was 50, hence 50 / 100 =
  // 0.5.
  expect(progress).toHaveBeenLastCalledWith({ totalBytes: 100, downloadedBytes: 50, progress: 0.5 })
  await clock.run(9999)
  expect(answer).not.toHaveBeenCalled()
  await clock.run(1)
  expect(answer).toHaveBeenCalledWith({ success: true, updated: false, state: 'Timeout' })
})

test('the download dialog leads into the game, also when the update was quicker than the dialog', async () => {
  const enter = vi.fn()
  const open = async () => {
    await DownloadComp.show(218, enter)
    await clock.run(500)
    return ensureUiRoot().children.find((each) => each instanceof DownloadComp) as DownloadComp
  }
  const dialog = await open()
  // Has the right bundle name but another game's id, which shows that the dialog goes by `gameId`.
  mvc.send(UIEvents.HOTUPDATE_END, { bundleName: 'game218', gameId: 202, success: true })
  expect(enter).not.toHaveBeenCalled()
  mvc.send(UIEvents.HOTUPDATE_END, { bundleName: 'game218', gameId: 218, success: true })
  expect(enter).toHaveBeenCalledOnce()
  // The dialog stays open after a success, so it is closed here before the second one is opened.
  press(dialog.getChild('btn_cancle'))

  manager.updateBundle('game218')
  updater.say(State.HotUpdateSuc)
  // Lets the manager store the result before the dialog looks for it.
  await clock.run(0)
  await open()
  expect(enter).toHaveBeenCalledTimes(2)
  mvc.send(UIEvents.HOTUPDATE_END, { bundleName: 'game218', gameId: 218, success: false })
  expect(ensureUiRoot().children).toEqual([])
})
