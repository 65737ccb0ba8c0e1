/*
 * Shows a waiting page when loading a game's resources takes longer than two seconds.
 * `showRoomWait` starts a wait by listening for the module events and setting a timer, which
 * mounts the page if the wait is still current. The bar creeps up to 90 by itself. Success fills
 * it and leaves the page up until `hide`, while a failure closes it.
 */
import { ResServiceEvent } from '../../framework/core/enums'
import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import type { ModuleEvent } from '../../framework/services/res-service'
import { FuiComp } from '../../framework/ui/fui-comp'
import { wayWait } from '../../framework/ui/waits'
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { UiProgress } from '../../platform/ui/progress'
import { AppConstants } from '../common/app-constants'

const SHOW_DELAY_MS = 2000
const PROGRESS_RATE_PER_SEC = 6
const PROGRESS_CAP = 90
const PROGRESS_INTERVAL_MS = 100

/** A page with a progress bar, shown if a game's resources take long to load. */
export class ResLoadingComp extends FuiComp {
  static readonly PACKS = [{ bundle: 'hallMini', path: 'fui/hallMini' }]
  static readonly MAIN_PACK = 'hallMini'
  static readonly MAIN_NAME = 'ResLoadingComp'

  private static page: ResLoadingComp | null = null
  /**
   * This number changes whenever a wait begins or ends. If the number has changed while a page was loading, the page
   * comes too late and is disposed.
   */
  private static request = 0

  private readonly ui = this.parts({ progressbar: UiProgress })
  private filling = ''

  static showRoomWait(): void {
    ResLoadingComp.hide()
    // Must be read after `hide`, which raises the number. An earlier value would make the timer
    // treat this wait as ended.
    const request = ResLoadingComp.request
    const end = (isLoaded: boolean) => {
      ResLoadingComp.forget()
      if (isLoaded) ResLoadingComp.page?.displayFullProgress()
      else ResLoadingComp.close()
    }
    const onModule = ({ moduleName, success }: ModuleEvent) => {
      if (moduleName.startsWith('game')) end(success)
    }
    mvc.on(ResServiceEvent.ResLoadSuccessd, onModule, ResLoadingComp)
    mvc.on(ResServiceEvent.ResLoadFailed, onModule, ResLoadingComp)
    // Only an explicit `false` ends the wait. Other values leave it running until a module event
    // or `hide`.
    mvc.on(EVT.RoomInited, (isInited: boolean) => isInited === false && end(false), ResLoadingComp)
    clock.setTimeout(() => {
      if (request === ResLoadingComp.request) ResLoadingComp.show(request)
      else logger.info('[ResLoadingComp] 加载在延迟内结束，不显示')
    }, SHOW_DELAY_MS)
  }

  static hide(): void {
    ResLoadingComp.forget()
    ResLoadingComp.close()
  }

  private static forget(): void {
    ResLoadingComp.request++
    mvc.offAll(ResLoadingComp)
  }

  private static close(): void {
    ResLoadingComp.page?.dispose()
    ResLoadingComp.page = null
  }

  private static async show(request: number): Promise<void> {
    try {
      const page = await ResLoadingComp.mountToRoot(true)
      // The wait may have ended during the mount, when `close` had no page to dispose of yet.
      if (request !== ResLoadingComp.request) return page.dispose()
      ResLoadingComp.page = page
      wayWait.end()
    } catch (error) {
      logger.error('[ResLoadingComp] 挂载失败', error)
    }
  }

  protected override onUiLoad(): void {
    this.sortingOrder = AppConstants.WAITING_SORTING_ORDER
    const { progressbar } = this.ui
    progressbar.max = 100
    progressbar.value = 0
    // 6 per second at 100 ms steps gives 0.6 a step, so the bar reaches 90 after 150 steps, or 15
    // s.
    const step = (PROGRESS_RATE_PER_SEC * PROGRESS_INTERVAL_MS) / 1000
    this.filling = this.schedule(PROGRESS_INTERVAL_MS, () => {
      progressbar.value = Math.min(PROGRESS_CAP, progressbar.value + step)
    })
  }

  displayFullProgress(): void {
    // Without this, the next step would pull the bar back from 100 to the cap of 90.
    this.cancelSchedule(this.filling)
    this.ui.progressbar.value = 100
  }

  protected override onDispose(): void {
    // A page that came too late isn't the current one, so its disposal must not clear the
    // reference to a newer page.
    if (ResLoadingComp.page === this) ResLoadingComp.page = null
  }
}
