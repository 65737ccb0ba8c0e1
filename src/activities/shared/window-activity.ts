import { logger } from '../../framework/core/logger'
import { mySelf } from '../../framework/managers/my-self'
import { type ActivityShowData, getActivity } from '../../framework/services/activity-service'
import type { PopupParams, PopupScene } from '../../framework/services/popup-service'
import { logic } from '../../framework/states/logic'
import type { FuiComp, ScreenClass } from '../../framework/ui/fui-comp'
import { screenNumber } from '../../framework/ui/screen-change'
import { BaseActivity } from '../../hall/common/base-activity'
import type { BaseEntry } from '../../hall/common/base-entry'
import { clock } from '../../platform/base/clock'
import { tellFailedToOpen } from '../../shell/common/screens'
import { type ActivityWindow, reportClose, type WindowData } from './activity-window'

export type WindowClass<Window extends ActivityWindow = ActivityWindow> = ScreenClass<Window> &
  Pick<typeof FuiComp, 'mountToRoot' | 'createAsync'>

/** Waits until a window has loaded. If the player has left the screen by then, disposes the window and gives null. */
export async function unlessScreenChanged<View extends FuiComp>(mounting: Promise<View>): Promise<View | null> {
  const screen = screenNumber()
  const view = await mounting
  if (screen !== screenNumber()) view.dispose()
  return view.isAlive ? view : null
}

/**
 * Opens a window above all others. If a window of this class is already open, that window comes to the front instead.
 * If the window can't be opened, the player is told, the next popup may open, and the result is null.
 */
export async function openWindow<Window extends ActivityWindow>(
  type: WindowClass<Window>,
  data: Window['createData'],
): Promise<Window | null> {
  // Opens nothing if the player has logged out meanwhile, for example during a countdown before this call.
  if (logic.isBeforeLogin) return null
  try {
    const mounting = (type as WindowClass).mountToRoot(false, { isModal: true, onlyOne: true, ...data })
    return (await unlessScreenChanged(mounting)) as Window | null
  } catch (error) {
    tellFailedToOpen(type.MAIN_PACK, error, '[App-Activity]')
    reportClose(data.popupKey)
    return null
  }
}

/**
 * The window that each activity has opened last, by the activity's name. The windows are kept here and not in the
 * activities, because each login to the lobby makes new activities, while an open window stays open.
 */
const opened = new Map<string, Promise<ActivityWindow | null>>()

/**
 * Base of activities with a window. The window is opened by the activity's button in the hall, by a link or as a popup,
 * or is shown as a page of the activity centre.
 */
export abstract class WindowActivity extends BaseActivity {
  protected abstract readonly Window: WindowClass
  protected readonly Entry: (new () => BaseEntry) | null = null
  /** Whether the activity centre may show the window as a page. */
  protected readonly hasPage: boolean = false

  override preload(_uid: number): void {
    logger.info(`[App-${this.name}] 预加载`)
  }

  override createEntry(): BaseEntry | null {
    this.refreshRedTip()
    return this.Entry && new this.Entry()
  }

  /** Calls `run` after `ms` milliseconds, unless the player has logged out or in again by then. */
  protected later(ms: number, run: () => void): void {
    const player = mySelf.UID
    clock.setTimeout(() => mySelf.UID === player && getActivity(this.name) === this && run(), ms)
  }

  /** Updates the red dot or number on the activity's button. Called before the button is shown. */
  protected refreshRedTip(): void {}

  override show({ fromScene, roomId }: ActivityShowData = {}): void {
    this.open(this.Window, { fromScene, roomId })
  }

  /**
   * Opens a window. Activities with several windows, or with more data for their window, call this instead of `show`.
   */
  protected open<Window extends ActivityWindow>(
    type: WindowClass<Window>,
    data: Window['createData'],
  ): Promise<Window | null> {
    const window = openWindow(type, { popupKey: this.popUpName() || this.name, ...data })
    opened.set(this.name, window)
    return window
  }

  /** Closes the window that the activity has opened last. A window that is still loading closes when it has loaded. */
  override close(): void {
    opened.get(this.name)?.then((window) => window?.closeWin())
  }

  override triggerPopup(_scene: PopupScene, { fromScene, roomId }: PopupParams = {}): boolean {
    this.show({ fromScene, roomId })
    return true
  }

  override async createActivityComp({ fromScene, roomId }: ActivityShowData): Promise<ActivityWindow | null> {
    return this.hasPage ? this.Window.createAsync({ fromScene, roomId, isPage: true } satisfies WindowData) : null
  }
}
