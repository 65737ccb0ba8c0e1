import { logger } from '../core/logger'
import type { Service } from './service-center'

/** What a hall entry shows beside an activity's name. */
export enum ActivityTipType {
  None = 0,
  redPoint = 1,
  numTip = 2,
  textTip = 3,
}

/** Where an activity's entry stands. */
export enum ActivityPositionType {
  Left = 0,
  Top = 1,
  Bottom = 2,
  SecTop = 3,
  InGame = 4,
  GameEndResult = 5,
}

export interface Activity {
  readonly name: string
}

export type ActivityClass = new (name: string) => Activity

/** The kinds of activities that the loaded scripts brought, and the activities of the player who is logged in. */
export class ActivityService implements Service {
  private static readonly classes = new Map<string, ActivityClass>()
  readonly name = 'ActivityService'
  private readonly activities = new Map<string, Activity>()

  static register(name: string, activityClass: ActivityClass): void {
    ActivityService.classes.set(name, activityClass)
    logger.info('[App-ActivityService] 注册活动: ', name)
  }

  static unregister(name: string): void {
    if (ActivityService.classes.delete(name)) logger.info('[App-ActivityService] 取消注册活动: ', name)
  }

  static has(name: string): boolean {
    return ActivityService.classes.has(name)
  }

  static createActivity(name: string): Activity | null {
    const activityClass = ActivityService.classes.get(name)
    if (!activityClass) {
      logger.warn('[App-ActivityService] 未注册的活动: ', name)
      return null
    }
    logger.info('[App-ActivityService] 创建活动实例: ', name)
    return new activityClass(name)
  }

  addActivity(activity: Activity): void {
    this.activities.set(activity.name, activity)
  }

  /** The caller names the activity's type. */
  getActivity<T extends Activity = Activity>(name: string): T | null {
    return (this.activities.get(name) as T | undefined) ?? null
  }
}
