import { clock, type TimerId } from '../../platform/base/clock'
import { reportError } from '../../platform/base/errors'
import { ToviScreen } from '../account/tovi-screen'
import { ErrorCode } from '../core/sdk-defs'
import type { AdsPlugin, PluginAdRequest } from '../core/sdk-types'

const SECONDS = 3

/** Shows a picture in place of a video. The player gets the reward if he watches to the end. */
export class LocalAdComp extends ToviScreen<PluginAdRequest> {
  static override readonly PACK_URL = 'ui://tovi/LocalAdComp'

  private timer: TimerId = 0

  protected override open({ callback }: PluginAdRequest): void {
    const close = () => {
      this.dispose()
      callback.fail(ErrorCode.ADS_REWARD_VIDEO_CLOSED, '关闭广告')
    }
    const countDown = (seconds: number) => {
      this.setText('count_down_txt', `${seconds}秒后可领取奖励`)
      this.timer = clock.setTimeout(() => {
        if (seconds > 1) return countDown(seconds - 1)
        for (const action of ['reward', 'complete']) callback.success({ action })
        close()
      }, 1000)
    }
    this.onPress('close_btn', close)
    callback.success({ action: 'show' })
    countDown(SECONDS)
  }

  protected override onDisposed(): void {
    super.onDisposed()
    clock.clearTimeout(this.timer)
  }
}

/** Stands in for rewarded videos on a channel that has no SDK for ads. */
export class LocalAds implements AdsPlugin {
  init(): void {}

  preloadAds({ callback }: PluginAdRequest): void {
    clock.setTimeout(() => callback.success({}), 0)
  }

  showAds(request: PluginAdRequest): void {
    LocalAdComp.mountToRoot(true, request).catch((error) => {
      reportError(error, 'local ad')
      request.callback.fail(ErrorCode.ADS_REWARD_VIDEO_PLAY_ERROR, '广告错误')
    })
  }

  hideAds(): void {}
}
