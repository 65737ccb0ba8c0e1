import { dataStorage } from '../../../framework/core/service-center'
import { configMgr } from '../../../framework/managers/config-mgr'
import { IDataStorageType } from '../../../framework/services/data-storage-service'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { clock } from '../../../platform/base/clock'
import { random } from '../../../platform/base/random'
import { shortDate } from '../../../sdk/http/calendar'

export enum PrizeType {
  share = 0,
  video = 1,
}

export interface PolicyConfig {
  /** What the player does for the day's first reward, for the second and so on: 0 shares the app, 1 watches a video. */
  videoAndShareFixed?: number[]
  /**
   * The chance that the player must watch a video for a later reward, and not share the app. "6_2500" means 2500 in
   * 10000 while he has had at most 6 rewards today, "-1_2500" means 2500 in 10000 after any number of rewards.
   */
  videoAndShareRate?: string[]
}

const COUNT_KEY = 'RewardPolicy_TodayVideoCount'

/**
 * Whether the player must watch a video or share the app for his next reward. `used` is how many rewards he has had
 * today. `chance` is a random number from 0 to 1.
 */
export function prizeTypeFor(config: PolicyConfig, used: number, chance: number): PrizeType {
  const { videoAndShareFixed: fixed = [], videoAndShareRate: rates = [] } = config
  const [, rate = -1] =
    rates.map((entry) => entry.split('_').map(Number)).find(([limit = 0]) => limit === -1 || used <= limit) ?? []
  const isVideo = used < fixed.length ? fixed[used] === PrizeType.video : chance <= rate / 10000
  return isVideo ? PrizeType.video : PrizeType.share
}

const today = () => shortDate(clock.date())

/** Decides whether the player must watch a video or share the app for a reward. */
export const RewardPolicy = {
  getShareOrVideo(): PrizeType {
    if (!configMgr.appSwitch.sharable) return PrizeType.video
    return prizeTypeFor(configMgr.getConfig('resultAdActivity') ?? {}, RewardPolicy.getTodayUsedTimes(), random())
  },

  getTodayUsedTimes(): number {
    const record = dataStorage()?.get<{ date: string; count: number }>(COUNT_KEY)
    return record?.date === today() ? record.count : 0
  },

  incTodayVideoCount(): void {
    const record = { date: today(), count: RewardPolicy.getTodayUsedTimes() + 1 }
    dataStorage()?.set(COUNT_KEY, record, IDataStorageType.USER, 0, true)
  },

  /** Asks the player to share the app when no video could be loaded. Returns whether he agrees. */
  async promptShareFallback(): Promise<boolean> {
    const shell = AppEmbedModule.instance
    if (configMgr.appSwitch.sharable)
      return new Promise((resolve) =>
        shell.showAlert('视频拉取失败，分享也可获得奖励', { buttonMod: 2 }, (_alert, agreed) => resolve(agreed)),
      )
    shell.showToast('视频拉取失败')
    return false
  },
}
