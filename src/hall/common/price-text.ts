import { Utils } from '../../shell/common/utils'

/** Their stores allow prices in the app's own coin only. */
const COIN_CHANNELS = ['xiaomi', 'honor']
const ZB_FOR_YUAN = 10

/** What the shop gives for one premium coin. */
export const COINS_FOR_ZB = 20000

export const showsCoinPrices = (channel = Utils.getChannel()): boolean => COIN_CHANNELS.includes(channel)

export const inYuan = (zb: number): number => zb / ZB_FOR_YUAN

/** An amount of premium coin as the player's channel names it: "3.5元" or "35Z币". */
export const priceText = (zb: number, channel?: string): string =>
  showsCoinPrices(channel) ? `${zb}Z币` : `${inYuan(zb)}元`

/** What so many coins cost in the shop. Divided once: a second division would show the rest of the first. */
export const worthText = (coins: number, channel?: string): string =>
  showsCoinPrices(channel) ? `${coins / COINS_FOR_ZB}Z币` : `${coins / (COINS_FOR_ZB * ZB_FOR_YUAN)}元`
