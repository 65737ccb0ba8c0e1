import { Utils } from '../../shell/common/utils'

/** The app stores (channels) that allow prices in premium coin only, not in yuan. */
const ZB_CHANNELS = ['xiaomi', 'honor']
const ZB_FOR_YUAN = 10

/** Coins that the shop gives for one premium coin. */
export const COINS_FOR_ZB = 20000

export const showsZbPrices = (channel = Utils.getChannel()): boolean => ZB_CHANNELS.includes(channel)

export const inYuan = (zb: number): number => zb / ZB_FOR_YUAN

/** An amount of premium coin as the player's channel names it: "3.5元" or "35Z币". */
export const priceText = (zb: number, channel?: string): string =>
  showsZbPrices(channel) ? `${zb}Z币` : `${inYuan(zb)}元`

/**
 * The shop's price for an amount of coins, in yuan or in premium coin like `priceText`. The price is calculated in a
 * single division, because a second division could bring a rounding error.
 */
export const worthText = (coins: number, channel?: string): string =>
  showsZbPrices(channel) ? `${coins / COINS_FOR_ZB}Z币` : `${coins / (COINS_FOR_ZB * ZB_FOR_YUAN)}元`
