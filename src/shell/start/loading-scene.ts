/*
 * Mounts the app's first screen when the scene starts, and disposes it when the scene is
 * destroyed. Mounting is asynchronous, so the scene may be gone before the screen arrives.
 */
import { logger } from '../../framework/core/logger'
import { askPlayer } from '../../framework/session/ask-player'
import type { FuiComp } from '../../framework/ui/fui-comp'
import { TOVI } from '../../sdk/core/service'
import { ZScene } from '../common/z-scene'
import { LoadingComp } from '../loading/loading-comp'
import { AppManager } from './app-manager'

export class LoadingScene extends ZScene {
  /**
   * Opens the first screen. The build for /mini.html replaces this function, because its first screen is another one.
   */
  static mount = (): Promise<FuiComp> => LoadingComp.mountToRoot(true, { app: AppManager.instance })

  private loadingComp: FuiComp | null = null

  override start(): void {
    super.start()
    this.open()
  }

  private async open(): Promise<void> {
    try {
      this.loadingComp = await LoadingScene.mount()
    } catch (error) {
      logger.error('LoadingScene: 挂载 LoadingComp 失败', error)
      // Checked again when the player answers, because the scene may have been destroyed while the
      // question was open.
      const retry = () => this.isValid && this.open()
      if (this.isValid) askPlayer('资源加载失败，请检查网络后重试', { confirmButtonText: '重试' }, retry)
    }
    // If the scene was destroyed during the mount, `onDestroy` still found null, so the late
    // screen has to be disposed here.
    if (!this.isValid) return this.loadingComp?.dispose()
    TOVI.Service.instance().hideSystemLoading()
  }

  override onDestroy(): void {
    super.onDestroy()
    this.loadingComp?.dispose()
    this.loadingComp = null
  }
}
