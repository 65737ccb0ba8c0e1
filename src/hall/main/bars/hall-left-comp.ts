/*
 * Rebuilds two lists at loading and on each ACTIVITY_ENTRY_REFRESH event, then lays them out. In
 * `loadLeftActivities` the call of `fit` must come last, because it measures the lists that
 * `fillRow` and `loadBanners` have just filled. `stack` tells `fit` which lists to place, and in
 * which order.
 */
import { configMgr } from '../../../framework/managers/config-mgr'
import { activeActivity } from '../../../framework/services/activity-service'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiList } from '../../../platform/ui/list'
import type { UiSkeleton } from '../../../platform/ui/skeleton'
import { UIEvents } from '../../../shell/common/ui-events'
import { Trace } from '../../../shell/report/trace'
import { fillRow } from './fill-row'
import { ROWS } from './slots'

const BANNER_SCENE = '大厅轮播广告页'

/**
 * The hall's left column: the banners, and the buttons of activities under them. It is as high as its lists, and hidden
 * if both are empty.
 */
export class HallLeftComp extends FuiComp {
  protected readonly ui = this.parts({ list: UiList, listBanner: UiList })

  protected override registEvents(): void {
    this.listen(UIEvents.ACTIVITY_ENTRY_REFRESH, this.loadLeftActivities)
  }

  protected override onUiLoad(): void {
    this.loadLeftActivities()
  }

  loadLeftActivities(): void {
    fillRow(this.ui.list, 'left')
    this.loadBanners()
    this.fit()
  }

  protected loadBanners(): void {
    const banners = configMgr.getConfig<Record<string, { spineAniName?: string }>>('bannerShowList') ?? {}
    this.ui.listBanner.removeChildren(true)
    for (const [name, { spineAniName }] of Object.entries(banners)) {
      const activity = activeActivity(name)
      // Checked before `addItem`, so that an activity that isn't active leaves no empty banner in
      // the list.
      if (!activity) continue
      const banner = this.ui.listBanner.addItem()
      const animation = banner.getChild<UiSkeleton>('loader_spine')
      banner.name = name
      if (spineAniName && animation) {
        animation.url = `ui://banner/${name}`
        animation.play(spineAniName, true)
      } else banner.icon = `ui://banner/${name}`
      banner.onClick(() => {
        Trace.logClickHallButton(ROWS.left.scene, BANNER_SCENE)
        activity.show({ fromScene: BANNER_SCENE })
      })
    }
  }

  /** The lists of the column, from top to bottom. */
  protected get stack(): UiList[] {
    return [this.ui.listBanner, this.ui.list]
  }

  /**
   * With a margin of 10, banners 100 high and buttons 200 high, the lists stand at 10 and 120, and
   * the column is 330 high. Without banners the buttons move up to 10.
   */
  private fit(): void {
    const { list } = this.ui
    const margin = list.x
    list.resizeToFit()
    let y = margin
    for (const part of this.stack) {
      part.visible = part.numItems > 0
      part.y = y
      if (part.visible) y += part.height + margin
    }
    this.setSize(this.width, y)
    // `y` is still equal to the margin if no list had items.
    this.visible = y > margin
  }
}
