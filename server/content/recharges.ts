export interface RechargeSeed {
  id: number
  /** In yuan. */
  price: number
  /** How much premium coin the player gets. */
  gold: number
}

const recharge = (id: number, price: number): RechargeSeed => ({ id, price, gold: price * 10 })

export const recharges = [
  recharge(215, 3),
  recharge(216, 6),
  recharge(217, 12),
  recharge(218, 30),
  recharge(219, 60),
  recharge(220, 118),
  recharge(2020530, 198),
  recharge(221, 288),
  recharge(222, 588),
  // The shop doesn't show the three recharges below. These recharges let a player pay the exact price of every pack.
  recharge(214, 1),
  recharge(223, 38),
  recharge(224, 80),
]

export const rechargeOf = (id: number): RechargeSeed | undefined => recharges.find((recharge) => recharge.id === id)

export const rechargeFile = () => recharges.map(({ id, price, gold }) => ({ id, name: `${gold}Z币`, price, zb: gold }))
