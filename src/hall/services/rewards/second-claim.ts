import { logger } from '../../../framework/core/logger'
import { configMgr } from '../../../framework/managers/config-mgr'
import type { RewardOptions, RewardRecord } from '../../../framework/ui/app-embed-module'
import { AppAds } from '../../../shell/common/app-ads'
import { ICON_HPBEAN } from '../../../shell/common/rewards'
import { Utils } from '../../../shell/common/utils'
import { labelsHold } from '../../common/label-condition'
import { mallItem, mallService } from '../../common/purchase'
import { grantedByVideo } from '../../common/rewarded-video'
import { bringsCoins } from './reward-kinds'

/** The operator's settings for the second claim: after a reward, the player can watch a video for more coins. */
interface AgainReward {
  /** True if the video is offered only when the player has already watched one for the first reward. */
  adOnly?: boolean
  adMallId?: number
  condition?: string
  channel?: string | string[]
}

const settings = (): AgainReward => configMgr.getConfig<AgainReward>('global.againReward') ?? {}

function obstacle(rewards: readonly RewardRecord[], { isAds, isFreeRewards }: RewardOptions): string | null {
  const { adOnly = true, adMallId = 0, condition, channel } = settings()
  if (!isAds && (adOnly || !isFreeRewards)) return '奖励来源不符'
  if (!rewards.some(bringsCoins)) return '奖励不含金币'
  if (!Utils.isChannelAllowed(Utils.getChannel(), channel)) return '渠道不支持'
  if (!AppAds.isSupportAd()) return '广告未开启'
  if (condition && !labelsHold(condition)) return '标签条件不满足'
  if (!mallItem(adMallId) || !mallService()?.getPurchasableTimes(adMallId)[0]) return '商城项不可购买'
  return null
}

export function offersSecondClaim(rewards: readonly RewardRecord[], options: RewardOptions): boolean {
  const reason = obstacle(rewards, options)
  if (reason) logger.debug('[App-ReceiveRewards] 不显示再领一次: ', reason)
  return !reason
}

/**
 * Shows the video and returns the coins that the player gets for it. If he gets none, he is told why, and the result is
 * null.
 */
export async function claimAgain(pageName: string): Promise<RewardRecord | null> {
  const granted = await grantedByVideo({
    adScene: '看视频再领',
    mallId: settings().adMallId ?? 0,
    scenes: { openScenes: pageName, buyScenes: '恭喜获得' },
    texts: { refused: '领取失败，请重试' },
  })
  if (!granted) return null
  const [given] = Utils.mGivePkgToRewards(granted)
  return {
    itemType: given?.itemType ?? 0,
    itemId: 0,
    itemName: '金币',
    itemNum: given?.itemNum ?? 0,
    icon: ICON_HPBEAN,
  }
}
