import { AppEmbedModule } from '../../framework/ui/app-embed-module'

/** Asks the player to restart the app. Without its configuration the app has no hall to show. */
export function offerRestart(app: { restartGame(): void }): void {
  AppEmbedModule.instance.showAlert('网络异常，配置加载失败，请检查网络后重试', { buttonMod: 2 }, (_alert, agreed) => {
    if (agreed) app.restartGame()
  })
}
