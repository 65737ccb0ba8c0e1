import { configMgr } from '../../framework/managers/config-mgr'
import { labelValue, MAX_PAY_LABEL } from '../../hall/common/label-condition'
import { Utils } from '../../shell/common/utils'
import { type Pack, packOf } from '../shared/packs'
import { threePacks, twoPacks } from './pack-choice'

interface Config {
  /** The name of the player's label that tells how much he has paid lately. */
  labels: string
  /** A condition on the player's labels. If it holds, he is offered two packs, otherwise three. */
  type2: string
  /**
   * A condition on the player's labels. If it holds, his three packs start with the second cheapest, not with the
   * cheapest.
   */
  type3_2: string
  labelsNode: string[]
  giftContent?: { id: number; originPrice?: number; discount?: number }[]
}

export interface AdmissionPack extends Pack {
  originPrice: number
  /** How many percent more coins the pack gives than the shop gives for the same price. */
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
