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
import { failedToOpen } from '../../shell/common/screens'
import { type ActivityWindow, reportClose, type WindowData } from './activity-window'

export type WindowClass<Window extends ActivityWindow = ActivityWindow> = ScreenClass<Window> &
  Pick<typeof FuiComp, 'mountToRoot' | 'createAsync'>

/** What still loads when the player leaves a screen doesn't follow him to the next: it is null then. */
export async function overThisScreen<View extends FuiComp>(mounting: Promise<View>): Promise<View | null> {
  const screen = screenNumber()
  const view = await mounting
  if (screen !== screenNumber()) view.dispose()
  return view.isAlive ? view : null
}

/** Opens it over everything, one of a kind. When that fails the player is told, and the chain of popups goes on. */
export async function openWindow<Window extends ActivityWindow>(
  type: WindowClass<Window>,
  data: Window['createData'],
): Promise<Window | null> {
  // A countdown or an answer that has ended after the logout.
  if (logic.isBeforeLogin) return null
  try {
    const mounting = (type as WindowClass).mountToRoot(false, { isModal: true, onlyOne: true, ...data })
    return (await overThisScreen(mounting)) as Window | null
  } catch (error) {
    failedToOpen(type.MAIN_PACK, error, '[App-Activity]')
    reportClose(data.popupKey)
    return null
  }
}

/** An activity that is one window: opened by its entry, by a link or as a popup, or shown as a page. */
export abstract class WindowActivity extends BaseActivity {
  protected abstract readonly Window: WindowClass
  protected readonly Entry: (new () => BaseEntry) | null = null
  /** Whether the activity centre may show the window as a page. */
  protected readonly hasPage: boolean = false
  private opened: ActivityWindow | null = null

  override preload(_uid: number): void {
    logger.info(`[App-${this.name}] 预加载`)
  }

  override createEntry(): BaseEntry | null {
    this.refreshRedTip()
    return this.Entry && new this.Entry()
  }

  /** So many milliseconds from now, unless the player has left or logged in anew by then. */
  protected later(ms: number, run: () => void): void {
    const player = mySelf.UID
    clock.setTimeout(() => mySelf.UID === player && getActivity(this.name) === this && run(), ms)
  }

  /** The badge is about to be shown. */
  protected refreshRedTip(): void {}

  override show({ fromScene, roomId }: ActivityShowData = {}): void {
    this.open(this.Window, { fromScene, roomId })
  }

  /** For an activity with more than one window, or with more to tell it. */
  protected async open<Window extends ActivityWindow>(
    type: WindowClass<Window>,
    data: Window['createData'],
  ): Promise<Window | null> {
    const window = await openWindow(type, { popupKey: this.popUpName() || this.name, ...data })
    this.opened = window
    return window
  }

  override close(): void {
    this.opened?.closeWin()
  }

  override triggerPopup(_scene: PopupScene, { fromScene, roomId }: PopupParams = {}): boolean {
    this.show({ fromScene, roomId })
    return true
  }

  override async createActivityComp({ fromScene, roomId }: ActivityShowData): Promise<ActivityWindow | null> {
    return this.hasPage ? this.Window.createAsync({ fromScene, roomId, isPage: true } satisfies WindowData) : null
  }
}
