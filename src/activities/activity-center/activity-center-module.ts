import { dataStorage } from '../../framework/core/service-center'
import { configMgr } from '../../framework/managers/config-mgr'
import { activeActivity } from '../../framework/services/activity-service'
import { clock } from '../../platform/base/clock'
import { createRedTip } from '../../shell/common/red-tip'
import { Utils } from '../../shell/common/utils'

export enum ActivityCenterType {
  Activity = 0,
  Notice = 1,
}

const CONTENT_TYPES = ['plugin', 'text', 'image', 'scrollImage', 'custom'] as const

interface ItemConfig {
  sortId: number
  itemName: string
  activityId: number
  contentType: (typeof CONTENT_TYPES)[number]
  /** An activity's name, a text with markup or a picture's file name, depending on `contentType`. */
  content?: string
  /** How much an activity's page is enlarged; 1 if it is left out. */
  scale?: number | ''
  channels?: string[]
  contentBg?: string
  lables?: string
}

export interface CenterItem extends ItemConfig {
  type: ActivityCenterType
}

const LISTS = { [ActivityCenterType.Activity]: 'activity', [ActivityCenterType.Notice]: 'notice' }

const markOf = ({ activityId, type }: CenterItem): string => `Activity.ActivityShow_${activityId}_${type}`

const isListed = ({ contentType, content = '', channels = [], lables }: ItemConfig): boolean =>
  CONTENT_TYPES.includes(contentType) &&
  channels.some((channel) => ['all', Utils.getChannel()].includes(channel.toLowerCase())) &&
  Utils.checkActivityLables(lables) &&
  (contentType !== 'plugin' || !!activeActivity(content))

/** The URL of a picture in the activity centre's package. `file` is the file name in the configuration. */
export const pictureOf = (file = ''): string => `ui://actActivityCenter/${file.split('.')[0]}`

export const isUnopened = (item: CenterItem): boolean => !dataStorage()?.get(markOf(item))

/** The items that a tab lists for this player now. */
export const itemsOf = (type: ActivityCenterType): CenterItem[] =>
  (configMgr.getConfig<ItemConfig[]>(`activities.${LISTS[type]}`) ?? [])
    .filter(isListed)
    .map((item) => ({ ...item, type }))
    .sort((a, b) => a.sortId - b.sortId)

export const ActivityCenterModule = {
  redTip: createRedTip(),

  markOpened(item: CenterItem): void {
    dataStorage()?.set(markOf(item), String(clock.date()))
    ActivityCenterModule.refreshRedTip()
  },

  refreshRedTip(): void {
    const items = [ActivityCenterType.Activity, ActivityCenterType.Notice].flatMap(itemsOf)
    ActivityCenterModule.redTip.showRedPointIf(items.some(isUnopened))
  },
}
