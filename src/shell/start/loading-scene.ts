import { logger } from '../../framework/core/logger'
import type { FuiComp } from '../../framework/ui/fui-comp'
import { TOVI } from '../../sdk/core/service'
import { ZScene } from '../common/z-scene'
import { LoadingComp } from '../loading/loading-comp'
import { AppManager } from './app-manager'

export class LoadingScene extends ZScene {
  /** Another build may put up another screen. */
  static mount = (): Promise<FuiComp> => LoadingComp.mountToRoot(true, { app: AppManager.instance })

  private loadingComp: FuiComp | null = null

  override start(): void {
    super.start()
    this.open().catch((error) => logger.error('LoadingScene: 挂载 LoadingComp 失败', error))
  }

  private async open(): Promise<void> {
    const screen = await LoadingScene.mount()
    if (!this.isValid) return screen.dispose()
    this.loadingComp = screen
    TOVI.Service.instance().hideSystemLoading()
  }

  override onDestroy(): void {
    super.onDestroy()
    this.loadingComp?.dispose()
    this.loadingComp = null
  }
}
