import { host } from '../../platform/host/host'
import { ToviBridge } from '../bridge/tovi-bridge'
import { sdk } from '../core/ports'
import { ErrorCode } from '../core/sdk-defs'
import { type DownloaderScreen, type UpdateData, type UpdateInfoScreen, updateScreens } from './screens'

export interface UpdateCallbacks {
  onCheckUpdateSuccess?(installMethod?: number | null): void
  onCheckUpdateFailed?(code: number, msg: string): void
  onCancel?(): void
  onComplete?(): void
  onInstallStarted?(): void
  onDownloadFailed?(code: number, msg: string): void
}

/** The state of one update. It begins with the check for a newer build, or with the window that offers the build. */
interface Flow {
  callbacks: UpdateCallbacks
  info?: UpdateInfoScreen
  downloader?: DownloaderScreen
  /** Resolves the promise of `checkUpdate`. */
  complete(): void
}

const FORCED = 1

/**
 * Checks for a newer build of the app and installs it. Only one update runs at a time: a new update ends the previous
 * one.
 */
export class AppManager {
  static readonly instance = new AppManager()

  private flow: Flow | null = null
  private isListening = false

  /**
   * Checks for a newer build. Resolves when the player may go on with the installed build. Never resolves after a
   * forced update, nor once a newer build is being downloaded.
   */
  checkUpdate(callbacks: UpdateCallbacks = {}): Promise<void> {
    return new Promise((complete) => {
      const flow = this.begin(callbacks, complete)
      sdk.api.checkUpdate({
        success: (data: UpdateData) => {
          if (this.flow === flow) callbacks.onCheckUpdateSuccess?.(data.install_method)
          if (this.flow === flow && (data.install_method === 0 || data.install_method === FORCED))
            this.showInfo(flow, data)
          else complete()
        },
        fail: (_code: number, msg: string) => {
          if (this.flow === flow) callbacks.onCheckUpdateFailed?.(ErrorCode.APP_MANAGER_CHECK_UPDATE_FAILED, msg)
          complete()
        },
      })
    })
  }

  showUpdateInfo(data: UpdateData, callbacks: UpdateCallbacks = {}): Promise<void> {
    return this.showInfo(this.begin(callbacks), data)
  }

  cancelUpdate(): void {
    const { flow } = this
    flow?.callbacks.onCancel?.()
    flow?.callbacks.onComplete?.()
    flow?.complete()
    this.end(flow)
  }

  startUpdate(data: UpdateData): void {
    const flow = this.flow ?? this.begin({})
    flow.info?.dispose()
    flow.info = undefined
    const { path = '', install_method } = data
    // A browser has no store and no installer, so it just opens the address.
    const isApk = ToviBridge.isNativePlatform() && path.endsWith('.apk')
    const isIos = host.facts.platform === 'ios'
    if (!isIos && isApk && sdk.core.config.channel === 'release') {
      this.download(flow, path)
      return
    }
    if (isIos || isApk) ToviBridge.openMarket()
    else ToviBridge.openUrl(path)
    if (install_method !== FORCED) flow.complete()
    this.end(flow)
  }

  private begin(callbacks: UpdateCallbacks, complete = () => {}): Flow {
    this.end(this.flow)
    const flow = { callbacks, complete }
    this.flow = flow
    return flow
  }

  // Keeps `this.flow` if a callback has already begun the next update.
  private end(flow: Flow | null): void {
    flow?.info?.dispose()
    flow?.downloader?.dispose()
    if (this.flow === flow) this.flow = null
  }

  private async showInfo(flow: Flow, data: UpdateData): Promise<void> {
    try {
      const screen = await updateScreens.UpdateInfoComp.mountToRoot(data)
      if (this.flow !== flow) {
        screen.dispose()
        flow.complete()
        return
      }
      flow.info = screen
      screen.setCancelCallback(() => this.cancelUpdate())
      screen.setUpdateCallback(() => this.startUpdate(data))
    } catch (error) {
      console.error('[AppManager] 挂载 UpdateInfoComp 失败', error)
      flow.complete()
    }
  }

  private async download(flow: Flow, path: string): Promise<void> {
    try {
      const screen = await updateScreens.AppDownloaderComp.mountToRoot({})
      if (this.flow !== flow) {
        screen.dispose()
        return
      }
      flow.downloader = screen
      this.listen()
      ToviBridge.startDownloadApk(path)
    } catch (error) {
      console.error('[AppManager] 启动下载失败', error)
      flow.complete()
    }
  }

  // `ToviBridge` never removes its listeners, so they are added once and serve every update.
  private listen(): void {
    if (this.isListening) return
    this.isListening = true
    ToviBridge.onDownloadProgress((progress) => this.flow?.downloader?.updateProgress(progress))
    ToviBridge.onDownloadComplete(() => {
      ToviBridge.installApk()
      this.flow?.callbacks.onInstallStarted?.()
    })
    ToviBridge.onDownloadFailed((code, msg) => {
      const { flow } = this
      flow?.callbacks.onDownloadFailed?.(code, msg)
      sdk.ui.showToast('新版本下载失败，请检查网络后重试')
      this.end(flow)
    })
  }
}
