import type { MonthCard } from '../../framework/managers/month-card-mgr'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { mGivePkgToRewards } from '../../shell/common/rewards'

/** The rewards that a month card gives on each of its days, according to the server's record of the card. */
export const dailyRewardsOf = (card: Pick<MonthCard, 'givepkg'> | null): RewardRecord[] =>
  mGivePkgToRewards(card?.givepkg?.givepkg_items?.map((item) => ({ give_item_count: item.give_count, ...item })))
