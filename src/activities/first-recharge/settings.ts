import { configMgr } from '../../framework/managers/config-mgr'

const NONE = {
  /** How many minutes the discount lasts. */
  cdTime: 0,
  zbPrice: 0,
  zbPrice_normal: 0,
  /** The item that comes with the pack. The rewards of the pack's days can be claimed until this item expires. */
  qualificatItemId: 0,
  silverSignInClassId: 0,
  weekCardId: 0,
  totalWeekCardRewardCount: 0,
}

interface Offer {
  newMallId?: [discounted: number, normal: number]
  oldMallId?: number[]
  new?: Partial<typeof NONE>
}

/** Without a configuration every id and price is 0. */
export function firstRechargeSettings() {
  const [first] = configMgr.getConfig<Offer[]>('newFirstRecharge.newFirstRecharge') ?? []
  const offer = first?.new ? first : {}
  const [discountMallId = 0, normalMallId = 0] = offer.newMallId ?? []
  const oldMallIds = (offer.oldMallId ?? []).filter((id) => id > 0)
  return { ...NONE, ...offer.new, discountMallId, normalMallId, oldMallIds, isMissing: !offer.new }
}
