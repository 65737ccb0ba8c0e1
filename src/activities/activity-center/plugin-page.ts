import { logger } from '../../framework/core/logger'
import { getActivity } from '../../framework/services/activity-service'
import { FuiComp } from '../../framework/ui/fui-comp'
import { tellNotLoaded } from '../../framework/ui/tell'
import type { CenterItem } from './activity-center-module'

/** Shows the page of another activity inside the activity centre. */
export class ActivityCenterPluginComp extends FuiComp {
  /**
   * Counts the calls of `show` and `clear`. A page that has loaded is only shown if no later call has come meanwhile.
   */
  private requests = 0

  clear(): void {
    this.requests++
    this.removeChildren(true)
  }

  async show({ content = '', scale }: CenterItem): Promise<void> {
    const request = ++this.requests
    try {
      const page = await getActivity(content)?.createActivityComp({ fromScene: '活动中心' })
      if (!page) return
      if (!this.isAlive || request !== this.requests) return page.dispose()
      this.addChild(page)
      page.setPivot(0.5, 0.5)
      page.setScale(Number(scale) || 1)
      page.center()
    } catch (error) {
      logger.error('[App-ActivityCenter] 创建活动页失败', content, error)
      tellNotLoaded()
    }
  }
}
