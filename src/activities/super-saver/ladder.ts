import { inYuan } from '../../hall/common/price-text'

export interface Rung {
  price: number
  /** How often it is sold in a period. */
  limit: number
  isSoldOut: boolean
}

/**
 * The cheapest pack that costs more than the player has ever paid at once, in yuan; in mode 1 as much will do.
 * One that is sold only once stays his offer when he has had it.
 */
export function rungFor<R extends Rung>(ladder: R[], maxPay: number, mode: number): R | undefined {
  const rising = ladder.toSorted((a, b) => a.price - b.price)
  const open = rising.filter(({ limit, isSoldOut }) => limit <= 1 || !isSoldOut)
  const suits = ({ price }: R) => (mode === 1 ? inYuan(price) >= maxPay : inYuan(price) > maxPay)
  return open.find(suits) ?? open.at(-1) ?? rising.at(-1)
}
