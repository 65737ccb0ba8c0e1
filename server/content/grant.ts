import { gDef } from '../../src/net/defs/g-def'

export const GIVE = gDef.GiveItemType

/** Something that a player gets by a purchase, a quest or a daily check-in. */
export interface Grant {
  type: number
  /** How many or how much. For a random amount of coins, the highest possible amount. */
  amount: number
  /** Id of the item or month card. For a random amount of coins, the lowest possible amount. */
  id?: number
}

export const coins = (amount: number): Grant => ({ type: GIVE.GIVE_ITEM_TYPE_HB, amount })

export const coinsIn = (gives: readonly Grant[]): number =>
  gives.reduce((sum, { type, amount }) => sum + (type === GIVE.GIVE_ITEM_TYPE_HB ? amount : 0), 0)

export const eggs = (amount: number): Grant => ({ type: GIVE.GIVE_ITEM_TYPE_WEALTH, amount })
export const tickets = (amount: number): Grant => ({ type: GIVE.GIVE_ITEM_TYPE_AWDTICKET, amount })
export const item = (id: number, amount = 1): Grant => ({ type: GIVE.GIVE_ITEM_TYPE_ITEM, id, amount })
/** A random amount of coins from `least` to `most`. */
export const luckyCoins = (least: number, most: number): Grant => ({
  type: GIVE.GIVE_ITEM_TYPE_RANDOM_HB,
  id: least,
  amount: most,
})
/** A month card. If the player has this card already, his card lasts longer. */
export const card = (id: number): Grant => ({ type: GIVE.GIVE_ITEM_TYPE_MONTHCARD, id, amount: 1 })

const published = ({ type, amount, id }: Grant) =>
  id === undefined || type === GIVE.GIVE_ITEM_TYPE_RANDOM_HB
    ? { item_type: type, item_param1: amount, item_param2: 0 }
    : { item_type: type, item_param1: id, item_param2: amount }

/** Gifts as the content files list them. Month cards are left out, because the app gets them in a list of their own. */
export const packageOf = (gives: readonly Grant[]) =>
  gives.filter(({ type }) => type !== GIVE.GIVE_ITEM_TYPE_MONTHCARD).map(published)
