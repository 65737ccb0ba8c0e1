/*
 * Checks the pure rules of the VIP pages and banners. The privilege and segment cases read the
 * real level table of the app, so a change to `aristocrat.json` can change the expected values
 * here.
 */
import { expect, test } from 'vitest'
import table from '../../../../assets/config/aristocrat.json'
import type { CfgAristocrat } from './aristocrat-module'
import { getShortName, privilegesOf, segmentsOf, shortNumber } from './vip-rules'

const rows: Record<number, CfgAristocrat> = table
const rowOf = (level: number) => rows[level] ?? null

test.each([
  [1, 'frame table lvUpGift relief'],
  [3, 'lvUpGift+ relief+'],
  [8, 'Marquee shopBean lvUpGift+ relief+'],
  [11, 'frame lvUpGift+ Marquee+ relief+ shopBean+'],
])('level %i lists new privileges before raised ones', (level, keys) => {
  const lines = privilegesOf(level, rowOf).map(({ key, isRaised }) => (isRaised ? `${key}+` : key))
  expect(lines.join(' ')).toBe(keys)
})

// Shortening starts at 99999 and rounds down: 99999 becomes 9999 tens, thus 9.999. From 1e8 on,
// two decimals always stay, as in 2.50.
test.each([
  [99998, '99998'],
  [99999, '9.999万'],
  [123456, '12.345万'],
  [150000, '15万'],
  [250000000, '2.50亿'],
])('%i reads %s', (amount, text) => expect(shortNumber(amount)).toBe(text))

// Only the first run starts at the old points; later ones start at 0. Level 16 has no row, so it
// serves as the bar's end at level 15 (the player's own points) and yields no runs when reached.
test.each([
  ['within a level', [4, 2000], [4, 2995], ['2000-2995/5000']],
  ['over two levels', [7, 25000], [9, 60000], ['25000-30000/30000', '0-50000/50000', '0-60000/100000']],
  ['at the top', [15, 1000000], [15, 1000500], ['1000000-1000500/1000500']],
  ['beyond the table', [15, 1000000], [16, 2000000], []],
] as const)('the banner runs %s', (_, [level, point], [newLevel, newPoint], runs) => {
  const segments = segmentsOf({ level, point }, { level: newLevel, point: newPoint }, (each) => rowOf(each)?.lvPt ?? 0)
  expect(segments.map(({ from, to, max }) => `${from}-${to}/${max}`)).toEqual(runs)
})

// Six Chinese characters are exactly 12 wide and stay whole. In the last case the first Chinese
// character would make 9, so only 7 of the 8 columns are used.
test.each([
  ['山间小满听竹', '山间小满听竹'],
  ['山间小满听竹声', '山间小满...'],
  ['abcdefg山间小满', 'abcdefg...'],
])('%s is announced as %s', (name, short) => expect(getShortName(name, 12, 8)).toBe(short))
