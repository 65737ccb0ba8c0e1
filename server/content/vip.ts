import { item } from './grant'
import { ITEM } from './items'
import { free, type MallSeed, worth } from './mall-seed'

interface Level {
  points: number
  freeMall: number
  paidMall: number
  /** What the free gift is worth, in yuan. */
  gift: number
  /** Ten thousands of coins that relief gives. */
  relief: number
  /** Per cent more coins from the shop. */
  more: number
}

const level = (
  ...[points, freeMall, paidMall, gift, relief, more]: [number, number, number, number, number, number?]
): Level => ({ points, freeMall, paidMall, gift, relief, more: more ?? 0 })

/** From level 1 on. */
const levels = [
  level(150, 185393, 155355, 2, 21),
  level(500, 155351, 185404, 4, 22),
  level(1000, 185394, 185405, 9, 23),
  level(2000, 185395, 155356, 14, 24),
  level(5000, 185396, 185406, 20, 26),
  level(10000, 185397, 185407, 25, 28),
  level(20000, 155352, 185408, 56, 30),
  level(30000, 185398, 185409, 128, 32, 5),
  level(50000, 155353, 185410, 168, 34, 10),
  level(100000, 185399, 155357, 218, 50, 15),
  level(200000, 185400, 155358, 288, 70, 20),
  level(300000, 185401, 185411, 388, 90, 25),
  level(500000, 155354, 155359, 488, 110, 30),
  level(750000, 185402, 155360, 588, 130, 40),
  level(1000000, 185403, 155361, 888, 150, 50),
]

export const POINTS_A_YUAN = 10

export const levelOf = (points: number): number => levels.filter((level) => points >= level.points).length

/** Coins of one relief. */
export const reliefOf = (vip: number): number => (levels[vip - 1]?.relief ?? 20) * 10000

export const shopBonusOf = (vip: number): number => levels[vip - 1]?.more ?? 0

/** Frames and scenes in the free gift of their level. */
const decorations: Record<number, number[]> = { 1: [2301, 2503], 4: [2302], 6: [2506], 7: [2303], 9: [2304] }

const aids = (count: number) => [
  item(ITEM.cardCounter, 3 * count),
  item(ITEM.superDouble, count),
  item(ITEM.wildCard, count),
]

function freeGift(vip: number, yuan: number) {
  const worn = (decorations[vip] ?? []).map((id) => item(id))
  return [worth(yuan * 10), ...worn, ...aids(vip)].slice(0, 4)
}

/** Frames and scenes that came to a level after players had passed it. */
const later: [vip: number, mallId: number, itemId: number][] = [
  [10, 185546, 20201101],
  [11, 185547, 20201102],
  [13, 185548, 20201103],
  [15, 155486, 20201104],
]

export const vipPacks: MallSeed[] = [
  ...levels.flatMap(({ freeMall, paidMall, gift }, i): MallSeed[] => [
    { ...free(freeMall, `贵族${i + 1}免费礼包`, [1, 'ever'], ...freeGift(i + 1, gift)), vip: i + 1 },
    {
      ...{ id: paidMall, name: `贵族${i + 1}特权礼包`, price: ['gold', gift * 10] },
      ...{ gives: [worth(gift * 10, 2), ...aids(3 * (i + 1))], limit: [1, 'ever'], vip: i + 1 },
    },
  ]),
  ...later.map(([vip, id, itemId]) => ({ ...free(id, `贵族${vip}专属装扮`, [1, 'ever'], item(itemId)), vip })),
]
