/*
 * Builds the ladder of packs from the app's config and the mall, and lets `rungFor` pick one by
 * the player's largest payment. Without a config there is no offer.
 */
import { configMgr } from '../../framework/managers/config-mgr'
import { labelValue, MAX_PAY_LABEL } from '../../hall/common/label-condition'
import { type Pack, packOf } from '../shared/packs'
import { rungFor } from './ladder'

interface Config {
  mode: number
  giftContent: { id: number; name: string; price: number }[]
}

export interface SaverPack extends Pack {
  /** The pack's name in the analytics. */
  name: string
}

export const SuperSaverHpBeanModule = {
  getSuperSaverHpBean(): SaverPack | undefined {
    const config = configMgr.getConfig<Config>('superSaverHpBean.superSaverContent')
    if (!config) return undefined
    const ladder = config.giftContent.flatMap(({ id, name, price }) => {
      const pack = packOf(id)
      // The config's name and price win over the mall's data. Items that the mall doesn't have are
      // dropped. A missing purchase limit becomes 0, which `rungFor` treats like a limit of 1.
      return pack ? { ...pack, name, price, limit: pack.item.purchaseLimitTimes ?? 0 } : []
    })
    // A player without the label counts as having paid 0, so in mode 1 he gets the cheapest pack.
    return rungFor(ladder, labelValue(MAX_PAY_LABEL) ?? 0, config.mode)
  },
}
