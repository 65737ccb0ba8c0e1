import { configMgr } from '../../framework/managers/config-mgr'
import { labelValue, MAX_PAY_LABEL } from '../../hall/common/label-condition'
import { Utils } from '../../shell/common/utils'
import { type Pack, packOf } from '../shared/packs'
import { threePacks, twoPacks } from './pack-choice'

interface Config {
  /** The name of the label that says what the player has paid lately. */
  labels: string
  /**
   * Conditions on the player's labels. If `type2` holds, the player is offered two packs, otherwise three. If `type3_2`
   * holds, these three begin with the second pack that suits him.
   */
  type2: string
  type3_2: string
  labelsNode: string[]
  giftContent?: { id: number; originPrice?: number; discount?: number }[]
}

export interface AdmissionPack extends Pack {
  originPrice: number
  /** How much more it gives than the shop, in percent. */
  discount: number
}

export const AdmissionGiftWinModule = {
  getAdmissionGiftList(minScore: number): AdmissionPack[] {
    const config = configMgr.getConfig<Config>('admissionGift.admissionContent')
    if (!config?.giftContent) return []
    const packs = config.giftContent
      .flatMap(({ id, originPrice, discount = 0 }) => {
        const pack = packOf(id)
        return pack ? { ...pack, originPrice: originPrice ?? pack.price, discount } : []
      })
      .sort((a, b) => a.price - b.price)
    const holds = Utils.checkActivityLables
    return holds(config.type2)
      ? twoPacks(packs, minScore, labelValue(MAX_PAY_LABEL), config.labelsNode)
      : threePacks(packs, minScore, labelValue(config.labels) ?? 0, holds(config.type3_2) ? 1 : 0)
  },
}
