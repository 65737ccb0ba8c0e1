import type { BaseEntry } from '../../hall/common/base-entry'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import type { UiComponent } from '../../platform/ui/component'
import type { RedTip, RedTipType } from '../../shell/common/red-tip'
import { logger } from '../core/logger'
import { getService, type Service } from '../core/service-center'
import type { IActivityPopup } from './popup-service'

/** The badge on an activity's button: none, a red dot, a number or a text. */
export enum ActivityTipType {
  None = 0,
  redPoint = 1,
  numTip = 2,
  textTip = 3,
}

/** Where the button that opens an activity stands. */
export enum ActivityPositionType {
  Left = 0,
  Top = 1,
  Bottom = 2,
  SecTop = 3,
  InGame = 4,
  GameEndResult = 5,
}

/** Where the player opens an activity from, for the analytics. */
export interface ActivityShowData {
  fromScene?: string
  /** 0 outside a room. */
  roomId?: number
  roomName?: string
}

/** What other screens can learn about an activity without opening it. */
export interface BaseActivityData {
  /** How many rewards the player can still get today. */
  rewardsTime: number
  customData: { canGetReward?: boolean; pendingConsume?: number; itemId?: number }
}

/** The methods that every activity has. At each login to the lobby, new objects are created for all activities. */
export interface Activity extends IActivityPopup {
  readonly name: string
  /** Forgets the data of the last player and loads the data of the player `uid`. */
  preload(uid: number): void
  /**
   * Whether the activity is on for this player. An activity that isn't on is neither listed nor opened. Don't call this
   * method in a loop, because some activities refresh their data here.
   */
  isActive(): boolean
  /**
   * Creates the object that controls one button of the activity, in the hall or in a game. Called for each new button,
   * also when a row of buttons is filled again. Null if the activity has no button.
   */
  createEntry(): BaseEntry | null
  show(data?: ActivityShowData): void
  close(): void
  getBaseActivityData(): BaseActivityData | null
  /** Makes the activity's page in the activity centre; null if it has none. */
  createActivityComp(data: ActivityShowData): Promise<UiComponent | null>
  getRedTip(): RedTip | null
  /** Calls `show` with the current badge of the activity's button. Buttons use this if `getRedTip` gives null. */
  showTipInfo(show: (type: ActivityTipType | RedTipType, text: string) => void): void
  dispose(): void
}

/** Activities that have methods of their own, beyond those of `Activity`, for other parts of the app to call. */
export interface Activities {
  EightWilds: Activity & {
    /**
     * Call this before a game in the mode "eight hearts" starts. If the player has no wild card (an item for this
     * mode), but enough coins to buy one and still play, offers him one and returns false. If the result is false,
     * don't start the game.
     */
    checkWildCardBeforeStart(fromScene: string, roomNode?: GameTreeNode | null): boolean
    /**
     * If the player has a wild card (an item), takes him to a room where he can use it. Returns whether he has a wild
     * card.
     */
    tryDirectEnter(fromScene: string): boolean
    clearPendingConsume(): void
  }
  GreatRebate: Activity & { initGameModule(loseScore: number, roomMode: number, roomId: number, gameId: number): void }
  InfinitePlay: Activity & { setServerReplenishInfo(info: { replenishCount: number }): boolean }
  WelfareCenter: Activity & { showWithInfoType(tab?: string): void }
}

export type ActivityNamed<Name extends string> = Name extends keyof Activities ? Activities[Name] : Activity
export type ActivityClass<Name extends string = string> = new (name: string) => ActivityNamed<Name>

/** Keeps the classes that the activities' scripts register, and the activities of the player who is logged in. */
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

  /** Adds an activity, and disposes the activity of the same name from the last login. */
  addActivity(activity: Activity): void {
    this.activities.get(activity.name)?.dispose()
    this.activities.set(activity.name, activity)
  }

  getActivity<Name extends string>(name: Name): ActivityNamed<Name> | null {
    return (this.activities.get(name) as ActivityNamed<Name> | undefined) ?? null
  }
}

/** The activity with this name; null before the login, or if nobody has registered the name. */
export const getActivity = <Name extends string>(name: Name): ActivityNamed<Name> | null =>
  getService('ActivityService')?.getActivity(name) ?? null

/** Like `getActivity`, but null also for an activity that isn't on for this player. */
export function activeActivity(name: string): Activity | null {
  const activity = getActivity(name)
  return activity?.isActive() ? activity : null
}
