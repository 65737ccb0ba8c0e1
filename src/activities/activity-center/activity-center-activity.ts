/*
 * Ties the activity centre's entry, window and red tip together as a window activity. The red tip
 * belongs to `ActivityCenterModule`, and the window refreshes it through the same module, so both
 * work on one shared tip and neither keeps a state of its own.
 */
import { logger } from '../../framework/core/logger'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { ActivityCenterMainComp } from './activity-center-main-comp'
import { ActivityCenterModule } from './activity-center-module'

export const ActivityCenterEntry = entryOf('Activity', '活动中心', 'ui://activities/activity_btn')

/** The activity centre: pages of other activities, the operator's notices and a page for gift cards. */
export class ActivityCenterActivity extends WindowActivity {
  protected readonly Window = ActivityCenterMainComp
  protected override readonly Entry = ActivityCenterEntry
  protected override readonly redTip = ActivityCenterModule.redTip

  override preload(): void {
    logger.info('[App-ActivityCenter] 预加载')
  }

  protected override refreshRedTip(): void {
    ActivityCenterModule.refreshRedTip()
  }
}
