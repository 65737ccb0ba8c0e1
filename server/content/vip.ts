import table from '../../assets/config/aristocrat.json'
import { item } from './grant'
import { ITEM } from './items'
import { free, type MallSeed, worth } from './mall-seed'

interface Privilege {
  des: string
  itemId?: number
  /** Buys it for who had passed the level before it came. */
  retroactiveMallId?: number
}

interface Level {
  lvPt: number
  freeMallId: number
  rechargeMallId: number
  /** Worth so many yuan. */
  lvUpGift: Privilege
  frame?: Privilege
  table?: Privilege
  /** Ten thousands of coins. */
  relief: Privilege
  /** Per cent more coins from the shop. */
  shopBean?: Privilege
}

/** From level 1 on, as the app shows them. */
const levels = Object.values<Partial<Level>>(table).slice(1) as Level[]

/** The number in a text like "转运基金提升至[color=#fe5139]21万/次[/color]". */
const promised = (privilege?: Privilege): number => Number(/]\D*(\d+)/.exec(privilege?.des ?? '')?.[1] ?? 0)

export const POINTS_A_YUAN = 10

export const levelOf = (points: number): number => levels.filter(({ lvPt }) => points >= lvPt).length

/** Coins of one relief. */
export const reliefOf = (vip: number): number => (promised(levels[vip - 1]?.relief) || 20) * 10000

export const shopBonusOf = (vip: number): number => promised(levels[vip - 1]?.shopBean)

const aids = (count: number) => [
  item(ITEM.cardCounter, 3 * count),
  item(ITEM.superDouble, count),
  item(ITEM.wildCard, count),
]

export const vipPacks: MallSeed[] = levels.flatMap((level, i): MallSeed[] => {
  const vip = i + 1
  const gift = promised(level.lvUpGift) * 10
  const worn = [level.frame, level.table].flatMap((one) => (one?.itemId ? [{ ...one, thing: item(one.itemId) }] : []))
  const own = worn.filter(({ retroactiveMallId }) => !retroactiveMallId).map(({ thing }) => thing)
  return [
    {
      ...free(level.freeMallId, `贵族${vip}免费礼包`, [1, 'ever'], ...[worth(gift), ...own, ...aids(vip)].slice(0, 4)),
      vip,
    },
    {
      ...{ id: level.rechargeMallId, name: `贵族${vip}特权礼包`, price: ['gold', gift] },
      ...{ gives: [worth(gift, 2), ...aids(3 * vip)], limit: [1, 'ever'], vip },
    },
    ...worn.flatMap(({ retroactiveMallId: id, thing }) =>
      id ? [{ ...free(id, `贵族${vip}专属装扮`, [1, 'ever'], thing), vip }] : [],
    ),
  ]
})
