import type { BaseEntry } from '../../hall/common/base-entry'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import type { UiComponent } from '../../platform/ui/component'
import type { RedTip, RedTipType } from '../../shell/common/red-tip'
import { logger } from '../core/logger'
import { getService, type Service } from '../core/service-center'
import type { IActivityPopup } from './popup-service'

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

/** From where an activity is opened; the analytics are told. */
export interface ActivityShowData {
  fromScene?: string
  /** 0 outside a room. */
  roomId?: number
  roomName?: string
}

/** What other screens may know of an activity without opening it. */
export interface BaseActivityData {
  /** How many rewards wait. */
  rewardsTime: number
  customData: { canGetReward?: boolean; pendingConsume?: number; itemId?: number }
}

/** All that the app asks of an activity. It lives from one login to the lobby until the next. */
export interface Activity extends IActivityPopup {
  readonly name: string
  /** Forgets the last player and asks for what is this one's. */
  preload(uid: number): void
  /** One that isn't is neither listed nor opened. Some do work here: not to be polled. */
  isActive(): boolean
  /** A new one for each button in the hall's slots. */
  createEntry(): BaseEntry | null
  show(data?: ActivityShowData): void
  close(): void
  getBaseActivityData(): BaseActivityData | null
  /** Its page for the activity centre. */
  createActivityComp(data: ActivityShowData): Promise<UiComponent | null>
  getRedTip(): RedTip | null
  /** The badge as it is now, for one that keeps no red tip. */
  showTipInfo(show: (type: ActivityTipType | RedTipType, text: string) => void): void
  dispose(): void
}

/** The activities of which others ask more than that. */
export interface Activities {
  EightWilds: Activity & {
    /** False when the player is offered a wild card first: the start has to wait. */
    checkWildCardBeforeStart(fromScene: string, roomNode?: GameTreeNode | null): boolean
    /** Whether the player holds a wild card and is on his way into a room. */
    tryDirectEnter(fromScene: string): boolean
    clearPendingConsume(): void
  }
  GreatRebate: Activity & { initGameModule(loseScore: number, roomMode: number, roomId: number, gameId: number): void }
  InfinitePlay: Activity & { setServerReplenishInfo(info: { replenishCount: number }): boolean }
  WelfareCenter: Activity & { showWithInfoType(tab?: string): void }
}

export type ActivityNamed<Name extends string> = Name extends keyof Activities ? Activities[Name] : Activity
export type ActivityClass<Name extends string = string> = new (name: string) => ActivityNamed<Name>

/** The kinds of activities that the loaded scripts brought, and the activities of the player who is logged in. */
export class ActivityService implements Service {
  private static readonly classes = new Map<string, ActivityClass>()
  readonly name = 'ActivityService'
  private readonly activities = new Map<string, Activity>()

  static register<Name extends string>(name: Name, activityClass: ActivityClass<Name>): void {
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

  /** The one of the last login ends. */
  addActivity(activity: Activity): void {
    this.activities.get(activity.name)?.dispose()
    this.activities.set(activity.name, activity)
  }

  getActivity<Name extends string>(name: Name): ActivityNamed<Name> | null {
    return (this.activities.get(name) as ActivityNamed<Name> | undefined) ?? null
  }
}

/** Null for a name that nobody has registered, and before the login. */
export const getActivity = <Name extends string>(name: Name): ActivityNamed<Name> | null =>
  getService('ActivityService')?.getActivity(name) ?? null

/** Null also for one that isn't on for this player: it is neither listed nor opened. */
export function activeActivity(name: string): Activity | null {
  const activity = getActivity(name)
  return activity?.isActive() ? activity : null
}
