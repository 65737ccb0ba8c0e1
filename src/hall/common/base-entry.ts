import { logger } from '../../framework/core/logger'
import {
  type Activity,
  ActivityPositionType,
  type ActivityShowData,
  getActivity,
} from '../../framework/services/activity-service'
import type { UiComponent } from '../../platform/ui/component'
import type { UiLoader } from '../../platform/ui/loader'
import { Trace } from '../../shell/report/trace'

export interface EntryClickData extends ActivityShowData {
  positionType: ActivityPositionType
}

/**
 * Base of all entries. An entry gives an activity's button its icon, handles the clicks on the button and reports them
 * to the analytics.
 */
export class BaseEntry {
  protected owner: UiComponent | null = null

  registerComp(owner: UiComponent): void {
    this.owner = owner
  }

  dispose(): void {
    this.owner = null
  }

  /** Loads the entry's icon into the button's loader. */
  loadEntry(_loader: UiLoader): void {}

  onClick(_data: EntryClickData): void {}

  /** The button's name in the analytics. */
  getEntryName(): string {
    return ''
  }

  getActivity(name: string): Activity | null {
    const activity = getActivity(name)
    if (!activity) logger.warn('[App-BaseEntry] 活动未找到: ', name)
    return activity
  }

  logClickButton({ positionType, fromScene = '', roomId = 0, roomName = '' }: EntryClickData): void {
    const name = this.getEntryName()
    if (!name) {
      logger.warn('[App-BaseEntry] 活动名称未设置')
      return
    }
    logger.info('[App-BaseEntry] 点击按钮: ', name)
    if (positionType === ActivityPositionType.InGame) Trace.logClickGameButton(roomId, roomName, fromScene, name)
    else if (positionType === ActivityPositionType.GameEndResult)
      Trace.logClickEndGameButton(roomId, roomName, fromScene, name)
    else if (positionType === ActivityPositionType.SecTop) Trace.logClickSecRoomButton(fromScene, name)
    else Trace.logClickHallButton(fromScene, name)
  }
}
