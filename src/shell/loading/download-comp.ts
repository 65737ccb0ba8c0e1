/*
 * Shows a modal window with a progress bar while a game is updated, and calls `onComplete` once
 * the update has succeeded. Progress and result arrive as events on the bus. What happened before
 * the window opened is read from the record in `HotUpdateMgr`.
 */
import { logger } from '../../framework/core/logger'
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import type { BusEvent, BusListener } from '../../net/core/mvc'
import { UiButton } from '../../platform/ui/button'
import { UiProgress } from '../../platform/ui/progress'
import { UiText } from '../../platform/ui/text'
import { UIEvents } from '../common/ui-events'
import { BundleUpdateState, HotUpdateMgr } from './hot-update-mgr'

interface DownloadData {
  gameId: number
  /** Called after the update; enters the game. */
  onComplete: () => void
}

const FAILED = [BundleUpdateState.UpdateFailed, BundleUpdateState.CheckFailed]

/** Shows the progress when a game must be updated before the player can enter it. */
export class DownloadComp extends FuiWinComp<DownloadData> {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/download' }]
  static readonly MAIN_PACK = 'download'
  static readonly MAIN_NAME = 'DownloadComp'
  static get COMP_LINKS() {
    return { 'ui://download/DownloadComp': DownloadComp }
  }

  private readonly ui = this.parts({ title: UiText, progressbar: UiProgress, btn_cancle: UiButton })

  /**
   * A window that can't be mounted is only logged, so the returned promise doesn't tell the caller
   * whether the window is there.
   */
  static async show(gameId: number, onComplete: () => void): Promise<void> {
    try {
      await DownloadComp.mountToRoot(false, { gameId, onComplete, isModal: true })
    } catch (error) {
      logger.error('[DownloadComp] 挂载失败', error)
    }
  }

  protected override registEvents(): void {
    this.ui.btn_cancle.onClick(this.closeWin, this)
    // Wraps a listener so that it runs only for the game of this window. `gameId` is optional in
    // these events, and an event without it is ignored too.
    const hear = <E extends Extract<BusEvent, `hotupdate_${string}`>>(name: E, run: BusListener<E>) =>
      this.listen(name, (event) => {
        if (event.gameId === this.createData.gameId) run(event)
      })
    hear(UIEvents.HOTUPDATE_START, () => this.fill(0))
    hear(UIEvents.HOTUPDATE_PROGRESS, ({ progress }) => this.fill(progress))
    hear(UIEvents.HOTUPDATE_END, ({ success }) => this.end(success))
  }

  /** Shows how far the update has come. The update began before this window opened, and may already have ended. */
  protected override onUiAttached(): void {
    const info = HotUpdateMgr.instance.getBundleInfo(`game${this.createData.gameId}`)
    this.fill(info?.progress?.progress ?? 0)
    // No further event may come for an update that has already ended, so its result is handled
    // here.
    if (info?.state === BundleUpdateState.Updated) this.end(true)
    else if (info && FAILED.includes(info.state)) this.end(false)
  }

  /**
   * Overridden with nothing, so that a tap beside the window has no effect.
   */
  protected override onMaskClick(): void {}

  private fill(progress: number): void {
    this.ui.progressbar.value = 100 * progress
  }

  /**
   * A failure closes the window without calling `onComplete`. After a success the window isn't
   * closed here.
   */
  private end(isUpdated: boolean): void {
    if (!isUpdated) {
      this.closeWin()
      return
    }
    this.ui.title.text = '更新完成，即将自动进入游戏...'
    this.fill(1)
    this.createData.onComplete()
  }
}
