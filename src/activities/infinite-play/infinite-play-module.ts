import { serverTime } from '../../framework/core/server-time'
import { configMgr } from '../../framework/managers/config-mgr'
import { mySelf } from '../../framework/managers/my-self'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { mallService } from '../../hall/common/purchase'
import { gDef } from '../../net/defs/g-def'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import { ItemCountType } from '../../net/lobby/model/prototypes'
import { type Pack, packOf } from '../shared/packs'

interface GiftInfo {
  mallId: number
  /** The item id of the pass. */
  itemId: number
  type: string
  /** How long the pass lasts, in seconds. */
  effectiveTime: number
  originPrice: number
  desc: string
  /** A mall item whose first reward tells how many coins the pass gives after a loss. */
  supplement: { id: number }
}

interface Config {
  ruleContent?: string
  giftContent?: GiftInfo[]
}

export interface PassPack extends Pack {
  giftInfo: GiftInfo
  /** Seconds that the player's pass still lasts. */
  leftTime: number
  replenishCount: number
  /** How often a player can buy the pack in all; 0 means without a limit. */
  limit: number
  /** How often this player can still buy the pack. */
  timesLeft: number
}

const config = () => configMgr.getConfig<Config>('infinitePlay.infinitePlayContent') ?? {}

const leftTimeOf = ({ itemId }: GiftInfo) => Math.max(0, (mySelf.getItem(itemId)?.timeExpired ?? 0) - serverTime)

const isCounted = ({ itemType, itemId }: RewardRecord) =>
  itemType !== gDef.GiveItemType.GIVE_ITEM_TYPE_ITEM ||
  theObjectMgr.findItemPrototype(itemId)?.countType === ItemCountType.COUNT

function passPackOf(giftInfo: GiftInfo): PassPack | null {
  const pack = packOf(giftInfo.mallId)
  if (!pack) return null
  return {
    ...pack,
    giftInfo,
    rewards: pack.rewards.filter((reward) => reward.itemId !== giftInfo.itemId && isCounted(reward)),
    leftTime: leftTimeOf(giftInfo),
    replenishCount: packOf(giftInfo.supplement.id)?.rewards[0]?.itemNum ?? 0,
    limit: pack.item.purchaseTotalLimitTimes ?? 0,
    timesLeft: mallService()?.getMallDynData(pack.id)?.purchasableTotalTimes ?? 0,
  }
}

/**
 * How many coins a pass gave the player after his last loss. `uid` is the player's id. The popup that shows the coins
 * doesn't reset this value.
 */
let topUp = { uid: 0, coins: 0 }

export const InfinitePlayModule = {
  getRuleContent: (): string => config().ruleContent ?? '',

  /**
   * The packs that the window shows. Each contains a pass. A pack that the player can't buy again is shown until its
   * pass has expired.
   */
  getMallInfo: (): PassPack[] =>
    (config().giftContent ?? [])
      .flatMap((gift) => passPackOf(gift) ?? [])
      .filter(({ limit, timesLeft, leftTime }) => !limit || timesLeft > 0 || leftTime > 0),

  hasPass: (): boolean => (config().giftContent ?? []).some((gift) => leftTimeOf(gift) > 0),

  get replenishCount(): number {
    return topUp.uid === mySelf.UID ? topUp.coins : 0
  },
  set replenishCount(coins: number) {
    topUp = { uid: mySelf.UID, coins }
  },
}
