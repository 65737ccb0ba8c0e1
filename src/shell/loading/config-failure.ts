import { AppEmbedModule } from '../../framework/ui/app-embed-module'

/**
 * Tells the player that the configuration couldn't be loaded, and offers to restart the app. Without the configuration
 * the app can't show the hall.
 */
export function offerRestart(app: { restartGame(): void }): void {
  AppEmbedModule.instance.showAlert('网络异常，配置加载失败，请检查网络后重试', { buttonMod: 2 }, (_alert, agreed) => {
    if (agreed) app.restartGame()
  })
}
