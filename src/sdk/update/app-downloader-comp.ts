/*
 * Fills the download screen, which `AppManager` mounts before it starts the download. `open` sets
 * the bar's scale, the zero state and the texts, and later progress reports go to
 * `updateProgress`. The icon loads separately, so the screen doesn't wait for it.
 */
import { resources } from '../../platform/engine/assets'
import type { UiProgress } from '../../platform/ui/progress'
import type { UiText } from '../../platform/ui/text'
import { ToviScreen } from '../account/tovi-screen'
import type { DownloadProgress } from '../bridge/tovi-bridge'
import { sdk } from '../core/ports'
import { sizeText } from './size-text'

/** Shows how far the download of a new build is, and tells the player how to install the build afterwards. */
export class AppDownloaderComp extends ToviScreen<{ tip?: string }> {
  static override readonly PACK_URL = 'ui://tovi/AppDownloaderComp'

  updateProgress({ percentage, downloaded, total }: DownloadProgress): void {
    const bar = this.getChild<UiProgress>('process_bar')
    if (bar) bar.value = percentage
    // Rounding down keeps 99.9 at "99%", so the text doesn't claim the end too early.
    this.setText('progress_percentage', `${Math.floor(percentage)}%`)
    this.setText('progress_actual', `${sizeText(downloaded)}/${sizeText(total)}`)
  }

  protected override open({ tip }: { tip?: string }): void {
    const bar = this.getChild<UiProgress>('process_bar')
    // `percentage` is written to the bar unscaled, so the bar has to end at 100.
    if (bar) bar.max = 100
    this.updateProgress({ percentage: 0, downloaded: 0, total: 0 })
    if (tip) this.setText('tip', tip)
    const appname = sdk.core.config.tovi?.appName ?? ''
    for (const name of ['n38', 'appname_txt', 'appname_txt_2'])
      this.getChild<UiText>(`tip_1_comp.${name}`)?.setVar('appname', appname)
    this.showIcon()
  }

  /**
   * `open` doesn't await this, so a failed load is caught here and the screen stays usable without
   * the new icon.
   */
  private async showIcon(): Promise<void> {
    try {
      const { src } = await resources.load('installer/icon', 'picture')
      for (const name of ['icon', 'icon_2']) {
        const picture = this.getChild(`tip_1_comp.${name}`)
        if (picture) picture.icon = src
      }
    } catch (error) {
      console.warn('AppDownloaderComp: 加载 icon 失败', error)
    }
  }
}
