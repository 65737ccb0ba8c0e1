import { inYuan } from '../../hall/common/price-text'

export interface Rung {
  price: number
  /** How many times a player can buy the pack until the mall resets its counter, for example at midnight. */
  limit: number
  isSoldOut: boolean
}

/**
 * The pack that a player is offered: the cheapest one that costs more than `maxPay`, his largest payment in yuan.
 * - In mode 1 the pack may also cost exactly `maxPay`.
 * - Packs that are sold out for the player are skipped, except packs that he can buy only once.
 */
export function rungFor<R extends Rung>(ladder: R[], maxPay: number, mode: number): R | undefined {
  const rising = ladder.toSorted((a, b) => a.price - b.price)
  const open = rising.filter(({ limit, isSoldOut }) => limit <= 1 || !isSoldOut)
  const suits = ({ price }: R) => (mode === 1 ? inYuan(price) >= maxPay : inYuan(price) > maxPay)
  return open.find(suits) ?? open.at(-1) ?? rising.at(-1)
}
