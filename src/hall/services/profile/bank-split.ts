/** The step in which gold goes into the bank and out of it. */
export const BASE_NUM = 100000000
export const SLIDER_MAX_PERCENT = 100
/** The lobby tells the hand's gold in 32 bits. */
const MOST_IN_HAND = 0xffffffff

export interface Purse {
  hand: number
  bank: number
}

/** How the player wants his gold divided. The slider shows the hand's share. */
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

/** The slider leaves whole steps in the bank, and what is over in the hand. A single step goes only at its very end. */
export function slideTo({ hand, bank }: Purse, percent: number): Split {
  const total = hand + bank
  const steps = total === BASE_NUM && percent > 0 ? 0 : Math.floor(total / BASE_NUM)
  const least = Math.ceil(Math.max(0, total - MOST_IN_HAND) / BASE_NUM)
  const banked = Math.max(least, steps - Math.floor((percent * steps) / SLIDER_MAX_PERCENT)) * BASE_NUM
  return { hand: total - banked, bank: banked, percent }
}
