import table from '../../assets/config/aristocrat.json'
import { item } from './grant'
import { ITEM } from './items'
import { free, type MallSeed, worth } from './mall-seed'

interface Worn {
  itemId?: number
  /**
   * The id of a free mall item that holds the decoration. This item is for players who reached the level when the level
   * didn't bring a decoration yet.
   */
  retroactiveMallId?: number
}

interface Level {
  lvPt: number
  freeMallId: number
  rechargeMallId: number
  frame?: Worn
  table?: Worn
}

/** The levels of the app's configuration, from level 1 on. */
const levels = Object.values<Partial<Level>>(table).slice(1) as Level[]

/**
 * What each level brings, from level 1 on. The app's configuration shows players the same values, so a change here must
 * also be made in that configuration.
 */
const values: [giftInYuan: number, reliefInTenThousands: number, shopBonusInPercent: number][] = [
  [2, 21, 0],
  [4, 22, 0],
  [9, 23, 0],
  [14, 24, 0],
  [20, 26, 0],
  [25, 28, 0],
  [56, 30, 0],
  [128, 32, 5],
  [168, 34, 10],
  [218, 50, 15],
  [288, 70, 20],
  [388, 90, 25],
  [488, 110, 30],
  [588, 130, 40],
  [888, 150, 50],
]

export const POINTS_A_YUAN = 10

export const levelOf = (points: number): number => levels.filter(({ lvPt }) => points >= lvPt).length

/** The free coins ("relief") that a player of this VIP level gets when he has run out of coins. */
export const reliefOf = (vip: number): number => (values[vip - 1]?.[1] ?? 20) * 10000

export const shopBonusOf = (vip: number): number => values[vip - 1]?.[2] ?? 0

const aids = (count: number) => [
  item(ITEM.cardCounter, 3 * count),
  item(ITEM.superDouble, count),
  item(ITEM.wildCard, count),
]

export const vipPacks: MallSeed[] = levels.flatMap((level, i): MallSeed[] => {
  const vip = i + 1
  const gift = values[i]![0] * 10
  const worn = [level.frame, level.table].flatMap((one) => (one?.itemId ? [{ ...one, thing: item(one.itemId) }] : []))
  const own = worn.filter(({ retroactiveMallId }) => !retroactiveMallId).map(({ thing }) => thing)
  return [
    {
      ...free(level.freeMallId, `贵族${vip}免费礼包`, [1, 'ever'], ...[worth(gift), ...own, ...aids(vip)].slice(0, 4)),
      vip,
    },
    {
      id: level.rechargeMallId,
      name: `贵族${vip}特权礼包`,
      price: ['gold', gift],
      gives: [worth(gift, 2), ...aids(3 * vip)],
      limit: [1, 'ever'],
      vip,
    },
    ...worn.flatMap(({ retroactiveMallId: id, thing }) =>
      id ? [{ ...free(id, `贵族${vip}专属装扮`, [1, 'ever'], thing), vip }] : [],
    ),
  ]
})
