import { logger } from '../../framework/core/logger'
import { UserInfoSyncHelper } from '../../framework/ui/user-info-sync-helper'
import { mvc } from '../../net/core/mvc'
import { clock, type TimerId } from '../../platform/base/clock'
import type { UiLoader } from '../../platform/ui/loader'
import { BRIDGE_EVENT_PLATFORM_ON_SHOW } from '../../sdk/core/bridge-events'
import type { MiniGameHost } from '../../sdk/core/mini-game-host'
import { TOVI } from '../../sdk/core/service'

export enum OpenDataMsgAction {
  Team2v2Show = 'Team2v2Show',
  Team2v2NoAuth = 'Team2v2NoAuth',
  Team2v2Click = 'Team2v2Click',
  Team2v2Hide = 'Team2v2Hide',
}

type Context = ReturnType<MiniGameHost['getOpenDataContext']>

/**
 * When the player comes back from the host's settings, the app checks after these milliseconds whether he has allowed
 * access to his friends. The host takes a while to notice his choice.
 */
const RECHECK_DELAYS = [500, 1500]

const allowsFriends = ({ auth }: { auth?: Record<string, boolean> }) => auth?.friendInteraction === true

/**
 * Shows the player's friends in a mini-game. The mini-game host gives the list of friends only to a separate script,
 * which draws them on a canvas. This class copies the canvas into a loader. Outside a mini-game host nothing happens.
 */
export class OpenDataContextMgr {
  static readonly instance = new OpenDataContextMgr()

  private context: Context
  private shareImage: string | null = null
  private copying: { loader: UiLoader; timer: TimerId } | null = null

  get shareImageUrl(): string {
    return this.shareImage ?? ''
  }

  /** Sets the picture for invitations to friends. Only the first call has an effect. */
  setShareImageUrl(address: string): void {
    this.shareImage ??= address
  }

  getOpenDataContext(): Context {
    try {
      this.context ??= TOVI.Service.instance().getOpenDataContext()
    } catch (error) {
      logger.warn('[OpenDataContextMgr] 获取开放域失败:', error)
    }
    return this.context
  }

  postMessage(action: OpenDataMsgAction, setting?: object): void {
    this.getOpenDataContext()?.postMessage({ action, setting })
  }

  /** Whether the player has given the app access to his friends. Also true if the mini-game host can't tell. */
  isFriendAuthorized(): Promise<boolean> {
    return TOVI.Service.instance()
      .getUserSetting()
      .then((setting) => !setting.auth || allowsFriends(setting))
      .catch(() => true)
  }

  async ensurePrivacyAuthorized(): Promise<boolean> {
    if (!UserInfoSyncHelper.isSupported()) return true
    return new Promise((resolve) =>
      TOVI.Service.instance().requirePrivacyAuthorize({ success: () => resolve(true), fail: () => resolve(false) }),
    )
  }

  /**
   * Asks the player for access to his friends, and opens the host's settings if he refuses. Because the settings may
   * never answer, the access is also checked after each return to the app.
   */
  async requestFriendAuthorize(): Promise<boolean> {
    if (!(await this.ensurePrivacyAuthorized())) return false
    const listener = {}
    const grantedMeanwhile = new Promise<boolean>((resolve) => {
      const check = async () => {
        const setting = await TOVI.Service.instance()
          .getUserSetting()
          .catch(() => ({}))
        if (allowsFriends(setting)) resolve(true)
      }
      mvc.on(BRIDGE_EVENT_PLATFORM_ON_SHOW, () => RECHECK_DELAYS.map((ms) => clock.setTimeout(check, ms)), listener)
    })
    const ask = async () =>
      (await TOVI.Service.instance().authorize('scope.WxFriendInteraction')) ||
      allowsFriends(await TOVI.Service.instance().openSetting())
    return Promise.race([ask().catch(() => false), grantedMeanwhile]).finally(() => mvc.offAll(listener))
  }

  resizeSharedCanvas(width: number, height: number): void {
    const canvas = this.getOpenDataContext()?.canvas
    if (canvas) Object.assign(canvas, { width, height })
  }

  showRank(
    action: OpenDataMsgAction,
    setting: { cvsWidth: number; cvsHeight: number; interval?: number },
    loader: UiLoader,
    interval = 100,
  ): void {
    if (!this.getOpenDataContext()) return
    this.resizeSharedCanvas(setting.cvsWidth, setting.cvsHeight)
    this.postMessage(action, setting)
    this.stopCopying()
    this.copyLater(loader, interval)
  }

  hideRank(): void {
    this.stopCopying()
    this.postMessage(OpenDataMsgAction.Team2v2Hide)
  }

  private copyLater(loader: UiLoader, interval: number): void {
    const timer = clock.setTimeout(() => {
      const canvas = this.context?.canvas
      try {
        if (canvas?.width && canvas.height) loader.url = canvas.toDataURL()
      } catch (error) {
        logger.error('[OpenDataContextMgr] 开放域纹理渲染失败:', error)
      }
      if (!loader.isDisposed) this.copyLater(loader, interval)
    }, interval)
    this.copying = { loader, timer }
  }

  private stopCopying(): void {
    if (!this.copying) return
    clock.clearTimeout(this.copying.timer)
    this.copying.loader.url = ''
    this.copying = null
  }
}
