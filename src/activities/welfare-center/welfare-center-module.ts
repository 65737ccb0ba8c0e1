import { configMgr } from '../../framework/managers/config-mgr'
import { activeActivity, getActivity } from '../../framework/services/activity-service'
import { isShortOfCoins, reliefsLeft } from '../../hall/services/relief/standing'
import { AppAds } from '../../shell/common/app-ads'
import { createRedTip } from '../../shell/common/red-tip'

interface Row {
  title: string
  desc: string
  /** A "welfare://" link. */
  commandUrl: string
  /** The row is listed only while this activity is active. */
  pluginName?: string
}

/**
 * `title` and `icon` are names of pictures. In `desc`, the part between dollar signs is replaced by the number of
 * claims that are left.
 */
export interface WelfareRow extends Row {
  icon: string
}

export interface PrizeRow extends Row {
  /** The mall item that the player gets for the row's video. */
  mallIds?: number
}

interface Standing {
  /** How many claims are left; null for a row without a number. */
  left: number | null
  /** Whether something can be claimed now. */
  waits: boolean
}

const config = () =>
  configMgr.getConfig<{ itemsInfo?: WelfareRow[]; prizeInfo?: PrizeRow[] }>('welfareCenterItem') ?? {}

export const isAdRow = ({ commandUrl }: Row): boolean => commandUrl.includes('watchAd')

export function standingOf({ pluginName, desc }: WelfareRow): Standing {
  if (pluginName) {
    const data = getActivity(pluginName)?.getBaseActivityData()
    return { left: data?.rewardsTime ?? 0, waits: data?.customData.canGetReward === true }
  }
  if (!desc.includes('relief')) return { left: null, waits: false }
  const left = WelfareCenterModule.getReliefRemainCount()
  return { left, waits: left > 0 && isShortOfCoins() }
}

export const WelfareCenterModule = {
  redTip: createRedTip(),

  /**
   * How many times the player can still get relief (free coins when he has run out) today. The mini-game build of this
   * app sets another function, because relief works differently there.
   */
  getReliefRemainCount: reliefsLeft,

  getWelfareItems: (): WelfareRow[] =>
    (config().itemsInfo ?? []).filter(({ pluginName }) => !pluginName || activeActivity(pluginName)),

  getPrizeItems: (): PrizeRow[] =>
    (config().prizeInfo ?? []).filter((row) =>
      row.pluginName ? activeActivity(row.pluginName) : !isAdRow(row) || AppAds.isSupportAd(),
    ),

  hasAvailableWelfare: (): boolean => WelfareCenterModule.getWelfareItems().some((row) => standingOf(row).waits),

  refreshRedTip(): void {
    WelfareCenterModule.redTip.showRedPointIf(WelfareCenterModule.hasAvailableWelfare())
  },
}
