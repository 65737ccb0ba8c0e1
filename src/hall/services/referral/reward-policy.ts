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
  /** For the first rewards of a day. */
  videoAndShareFixed?: number[]
  /** For the later ones: "6_2500" is a video for 2500 in 10000, up to the count 6; -1 for any count. */
  videoAndShareRate?: string[]
}

const COUNT_KEY = 'RewardPolicy_TodayVideoCount'

/** `chance` lies between 0 and 1. */
export function prizeTypeFor(config: PolicyConfig, used: number, chance: number): PrizeType {
  const { videoAndShareFixed: fixed = [], videoAndShareRate: rates = [] } = config
  const [, rate = -1] =
    rates.map((entry) => entry.split('_').map(Number)).find(([limit = 0]) => limit === -1 || used <= limit) ?? []
  const isVideo = used < fixed.length ? fixed[used] === PrizeType.video : chance <= rate / 10000
  return isVideo ? PrizeType.video : PrizeType.share
}

const today = () => shortDate(clock.date())

/** Whether a reward asks for a video or for sharing. */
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

  /** When no video could be had: whether the player shares instead. */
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
