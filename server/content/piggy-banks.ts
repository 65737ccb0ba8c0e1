import type { MallSeed } from './mall-seed'

interface BankSeed {
  id: number
  mallId: number
  /** How much premium coin it costs to break the bank open. */
  gold: number
  /** The most coins that the bank can hold. */
  most: number
  /** The coins that must be in the bank before it can be broken open. */
  least: number
}

const bank = (id: number, mallId: number, gold: number, most: number): BankSeed => ({
  id,
  mallId,
  gold,
  most,
  least: most / 2,
})

export const banks = [
  bank(65008, 185549, 60, 2400000),
  bank(65009, 155487, 120, 4800000),
  bank(35010, 185550, 180, 7200000),
  bank(35011, 185551, 300, 12000000),
  bank(35012, 155488, 600, 24000000),
]

/**
 * The coins in a piggy bank after one more hand. The bank fills faster in rooms of a higher grade, and slower when it
 * is nearly full.
 */
export const afterHand = ({ most }: BankSeed, saved: number, grade: number): number =>
  Math.min(most, saved + Math.ceil(((most * (grade + 1)) / 2) * (saved < most * 0.8 ? 0.02 : 0.005)))

export const bankPacks: MallSeed[] = banks.map(({ id, mallId, gold }) => ({
  id: mallId,
  name: '储蓄罐',
  price: ['gold', gold],
  gives: [],
  box: id,
  limit: [2, 'day'],
  alike: banks.map((bank) => bank.mallId),
}))
