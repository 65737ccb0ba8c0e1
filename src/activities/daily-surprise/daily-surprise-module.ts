import { configMgr } from '../../framework/managers/config-mgr'
import { Utils } from '../../shell/common/utils'
import { type Pack, packOf } from '../shared/packs'

interface Config {
  /** Who fulfils it gets the second set. */
  labels?: string
  ruleContent?: string
  rewardsInfo?: { mallId: number; group: number }[]
}

/** Three packs, each once a day, or all three at once. */
export interface PackSet {
  singles: Pack[]
  all: Pack
}

const config = () => configMgr.getConfig<Config>('dailySurprise.dailySurpriseContent') ?? {}

export const DailySurpriseModule = {
  getRuleContent: (): string => config().ruleContent ?? '',

  /** The set for this player; null unless the mall has all of it. */
  getUserMallsInfo(): PackSet | null {
    const { labels, rewardsInfo = [] } = config()
    const group = Utils.checkActivityLables(labels) ? 2 : 1
    const [first, second, third, all] = rewardsInfo
      .filter((each) => each.group === group)
      .map(({ mallId }) => packOf(mallId))
    return first && second && third && all ? { singles: [first, second, third], all } : null
  },

  /** Also on a day on which everything has been bought. */
  checkPopActive(): boolean {
    const set = DailySurpriseModule.getUserMallsInfo()
    return !!set && [...set.singles, set.all].every(({ item }) => (item.purchaseLimitTimes ?? 0) > 0)
  },
}
