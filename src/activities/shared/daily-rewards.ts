import type { MonthCard } from '../../framework/managers/month-card-mgr'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { mGivePkgToRewards } from '../../shell/common/rewards'

/** What a month card pays on each of its days, by the server's record of it. */
export const dailyRewardsOf = (card: Pick<MonthCard, 'givepkg'> | null): RewardRecord[] =>
  mGivePkgToRewards(card?.givepkg?.givepkg_items?.map((item) => ({ give_item_count: item.give_count, ...item })))
