/** The player moves coins into the bank, or out of the bank, in steps of this many coins. */
export const BASE_NUM = 100000000
export const SLIDER_MAX_PERCENT = 100
/** The most coins that can be outside the bank, because the lobby tells their number in 32 bits. */
const MOST_IN_HAND = 0xffffffff

/** The player's coins: `hand` is what he can play with, `bank` is what lies in the bank. */
export interface Purse {
  hand: number
  bank: number
}

/** How the player wants to divide his coins. `percent` is the value of the slider, which shows the share of `hand`. */
export interface Split extends Purse {
  percent: number
}

export function splitOf({ hand, bank }: Purse): Split {
  const percent = hand <= 0 ? 0 : Math.floor((hand * SLIDER_MAX_PERCENT) / (hand + bank))
  return { hand, bank, percent }
}

const moved = ({ hand, bank }: Purse, intoBank: number) => splitOf({ hand: hand - intoBank, bank: bank + intoBank })

export const stepIn = (purse: Purse): Split => moved(purse, Math.min(purse.hand, BASE_NUM))
export const stepOut = (purse: Purse): Split => {
  const room = Math.max(0, MOST_IN_HAND - purse.hand)
  return moved(purse, -Math.min(purse.bank, BASE_NUM, room))
}

/**
 * Divides the player's coins for a position of the slider. Only multiples of `BASE_NUM` go into the bank, and the rest
 * stays in `hand`. If the player has exactly `BASE_NUM` coins, they go into the bank only when the slider is at 0.
 */
export function slideTo({ hand, bank }: Purse, percent: number): Split {
  const total = hand + bank
  const steps = total === BASE_NUM && percent > 0 ? 0 : Math.floor(total / BASE_NUM)
  const least = Math.ceil(Math.max(0, total - MOST_IN_HAND) / BASE_NUM)
  const banked = Math.max(least, steps - Math.floor((percent * steps) / SLIDER_MAX_PERCENT)) * BASE_NUM
  return { hand: total - banked, bank: banked, percent }
}
