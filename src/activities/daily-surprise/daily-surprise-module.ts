import { configMgr } from '../../framework/managers/config-mgr'
import { Utils } from '../../shell/common/utils'
import { type Pack, packOf } from '../shared/packs'

interface Config {
  /** Players whose labels meet this condition get the second set of packs. */
  labels?: string
  ruleContent?: string
  rewardsInfo?: { mallId: number; group: number }[]
}

/** Three packs, and one that contains all three. Each can be bought once a day. */
export interface PackSet {
  singles: Pack[]
  all: Pack
}

const config = () => configMgr.getConfig<Config>('dailySurprise.dailySurpriseContent') ?? {}

export const DailySurpriseModule = {
  getRuleContent: (): string => config().ruleContent ?? '',

  /** The packs for this player; null if the mall lacks one of them. */
  getUserMallsInfo(): PackSet | null {
    const { labels, rewardsInfo = [] } = config()
    const group = Utils.checkActivityLables(labels) ? 2 : 1
    const [first, second, third, all] = rewardsInfo
      .filter((each) => each.group === group)
      .map(({ mallId }) => packOf(mallId))
    return first && second && third && all ? { singles: [first, second, third], all } : null
  },

  /**
   * Whether the window may pop up. Every pack must have a purchase limit. Packs that the player has already bought
   * don't stop the popup.
   */
  checkPopActive(): boolean {
    const set = DailySurpriseModule.getUserMallsInfo()
    return !!set && [...set.singles, set.all].every(({ item }) => (item.purchaseLimitTimes ?? 0) > 0)
  },
}
