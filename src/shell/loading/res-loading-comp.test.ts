/*
 * Plays three waits in a row on a simulated clock: one that ends before the page's delay of 2000
 * ms, one that succeeds late and one that fails late. The progress bar's value shows whether the
 * page is there, and each new wait relies on `showRoomWait` clearing the previous one.
 */
import { expect, test, vi } from 'vitest'
import '../../framework'
import { ResServiceEvent } from '../../framework/core/enums'
import { mvc } from '../../net/core/mvc'
import { bundledAssets } from '../../platform/host/bundled-assets'
import { installMemoryHost } from '../../platform/host/memory'
import type { UiProgress } from '../../platform/ui/progress'
import { ensureUiRoot } from '../../platform/ui/root'
import { ResLoadingComp } from './res-loading-comp'

const { clock } = await installMemoryHost({ assets: bundledAssets })
vi.spyOn(console, 'info').mockImplementation(() => {})

/** The value of the progress bar; undefined if the page isn't shown. */
const value = () => ensureUiRoot().getChildAt<ResLoadingComp>(0)?.getChild<UiProgress>('progressbar')?.value

const tell = (event: ResServiceEvent, moduleName: string, success: boolean) => mvc.send(event, { moduleName, success })

test("the page for a game's resources comes only when they take long", async () => {
  ResLoadingComp.showRoomWait()
  await clock.run(1500)
  tell(ResServiceEvent.ResLoadSuccessd, 'game218', true)
  await clock.run(2000)
  expect(value()).toBeUndefined()

  ResLoadingComp.showRoomWait()
  // The page has about 28 s to fill at 6 per second, which would give 168, so the bar stops at its
  // cap of 90.
  await clock.run(30000)
  expect(value()).toBe(90)
  tell(ResServiceEvent.ResLoadFailed, 'plaza', false)
  tell(ResServiceEvent.ResLoadSuccessd, 'game218', true)
  expect(value()).toBe(100)
  ResLoadingComp.hide()
  expect(value()).toBeUndefined()

  ResLoadingComp.showRoomWait()
  await clock.run(5000)
  tell(ResServiceEvent.ResLoadFailed, 'game218', false)
  expect(value()).toBeUndefined()
})
