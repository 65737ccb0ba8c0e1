import type { RewardRecord } from '../../../framework/ui/app-embed-module'
import { gDef } from '../../../net/defs/g-def'

const { GIVE_ITEM_TYPE_HB, GIVE_ITEM_TYPE_RANDOM_HB, GIVE_ITEM_TYPE_AWDTICKET } = gDef.GiveItemType

/** Whether the reward is coins, also if their number is drawn by lot. */
export const bringsCoins = ({ itemType }: RewardRecord): boolean =>
  itemType === GIVE_ITEM_TYPE_HB || itemType === GIVE_ITEM_TYPE_RANDOM_HB

export const isTicket = ({ itemType }: RewardRecord): boolean => itemType === GIVE_ITEM_TYPE_AWDTICKET
