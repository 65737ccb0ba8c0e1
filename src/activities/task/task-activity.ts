/*
 * Connects the window of quests with its button in the hall. The red tip is refreshed when the
 * button is created and whenever a quest is created or updated, and `TaskModule` does the work.
 */
import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import { mvc } from '../../net/core/mvc'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { TaskMainComp } from './task-main-comp'
import { TaskModule } from './task-module'

export const TaskEntry = entryOf('Task', '任务', 'ui://activities/task_btn')

export class TaskActivity extends WindowActivity {
  protected readonly Window = TaskMainComp
  protected override readonly Entry = TaskEntry
  protected override readonly redTip = TaskModule.redTip

  /**
   * Doesn't call the base method, which would only write a log line of its own.
   */
  override preload(): void {
    logger.info('[App-TaskMainComp] 预加载')
    for (const news of [EVT.QuestCreated, EVT.QuestUpdated] as const) mvc.on(news, this.refreshRedTip, this)
  }

  protected override refreshRedTip(): void {
    TaskModule.refreshRedTip()
  }
}
