import { logger } from '../../framework/core/logger'
import { configMgr } from '../../framework/managers/config-mgr'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { AppConfigMgr } from '../../shell/common/app-config-mgr'
import { coinsReward, createReward } from '../../shell/common/rewards'
import { packOf } from '../shared/packs'

/** What the old and the new month cards have in common. */
export interface Card {
  monthCardId: number
  mallId: number
  name: string
  /** In premium coin. */
  price: number
}

export interface NewCard extends Card {
  /** The coins that come with the purchase. */
  atOnce: RewardRecord
  daily: RewardRecord[]
}

/** A month card that isn't sold any more. Its pictures are paths inside the UI packages. */
export interface OldCard extends Card {
  /** The number of the card's style, 1 to 4. */
  id: number
  day: number
  rewards?: { count: number; img: string }[]
  dailyRewards?: { name: string; img: string }[]
}

interface NewCardRow {
  cardId: number
  mallId: number
  desc?: string
  zbPrice: number
  mallAwardId?: number
  dailyAwardId?: number
}

const sum = (rewards: RewardRecord[]): number => rewards.reduce((all, { itemNum }) => all + itemNum, 0)

const awarded = (awardId?: number): RewardRecord[] =>
  ((awardId && AppConfigMgr.instance.getRewardsById(awardId)?.content) || []).map((row) => ({
    ...createReward(row.item_type, row.item_id, row.item_num ?? 0),
    ...(row.pop_icon && { icon: `ui://rewards/${row.pop_icon}` }),
    itemName: row.item_name,
  }))

/** Price and coins come from the mall if the configuration names no `mallAwardId`. */
function newCard({ cardId, mallId, desc, zbPrice, mallAwardId, dailyAwardId }: NewCardRow): NewCard {
  const pack = mallAwardId ? null : packOf(mallId)
  return {
    monthCardId: cardId,
    mallId,
    name: (desc || '超值月卡').replace('APP-', ''),
    price: pack?.price ?? zbPrice,
    atOnce: coinsReward(pack?.coins ?? sum(awarded(mallAwardId))),
    daily: awarded(dailyAwardId),
  }
}

function rowsOf<Row>(asset: string, owner: string): Row[] {
  const rows = configMgr.getConfig<Row[]>(asset)
  if (!rows) logger.warn(`[${owner}] Config ${asset} not found!`)
  return rows ?? []
}

export const newCards = (): NewCard[] => rowsOf<NewCardRow>('monthCard', 'NewMonthCard').map(newCard)

export const oldCards = (): OldCard[] => rowsOf('limitTimeAristocrat', 'OldMonthCard')
