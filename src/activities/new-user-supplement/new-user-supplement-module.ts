import { configMgr } from '../../framework/managers/config-mgr'
import { mySelf } from '../../framework/managers/my-self'
import { AppConfigMgr } from '../../shell/common/app-config-mgr'
import { Utils } from '../../shell/common/utils'
import { knownTimesLeft } from '../shared/packs'

interface Supplement {
  /** How many coins the supplement gives. */
  bean: number
  /** The id of the item with which the player pays for a supplement. Each supplement costs one such item. */
  itemId: number
  mallId: number
}

export interface RegistReward {
  popIcon: string
  giftType: number
  popName: string
  /** In how many hands the player can use the gift; 0 for a gift that isn't counted in hands. */
  count: number
}

export const NewUserSupplementModule = {
  getSupplementInfo: (): Supplement =>
    configMgr.getConfig<Supplement>('noviceGlobal.noviceSupplement') ?? { bean: 0, itemId: 0, mallId: 0 },

  isPopupActive(minScore: number): boolean {
    const { bean, itemId, mallId } = NewUserSupplementModule.getSupplementInfo()
    return bean >= minScore && knownTimesLeft(mallId) > 0 && mySelf.getItemNum(itemId) > 0
  },

  /** The gifts of a first login. An app store (channel) can have gifts of its own. */
  getRegistRewards(): RegistReward[] {
    const ids = configMgr.getConfig<Record<string, number>>('global.spmAwardId') ?? {}
    const channel = Object.keys(ids).find((key) => key.toLowerCase() === Utils.getChannel()) ?? 'default'
    const gifts = AppConfigMgr.instance.getRewardsById(ids[channel] ?? 0)?.content ?? []
    return gifts.map(({ item_type, item_id, item_name, item_num = 0, pop_icon }) => ({
      popIcon: pop_icon ? `ui://rewards/${pop_icon}` : Utils.getRewardIconImg(item_type, item_id),
      giftType: item_type,
      popName: item_name,
      count: item_num,
    }))
  },
}
