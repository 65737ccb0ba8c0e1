import { hasReturned, isBroke, isDayOf, lacksUpTo } from './conditions'
import { coins, type Grant, item, luckyCoins, tickets } from './grant'
import { ITEM } from './items'
import { forVideo, free, type MallSeed, pack, traded, worth } from './mall-seed'

/**
 * Packs with the same name and different prices. Each pack gives `times` as many coins as the shop sells for the same
 * price. A row can set a `times` of its own.
 */
const packs = (name: string, times: number, rows: [id: number, gold: number, times?: number][]): MallSeed[] =>
  rows.map(([id, gold, own = times]) => pack(id, name, gold, own))

const oftenADay = (seed: MallSeed): MallSeed => ({ ...seed, limit: [10, 'day'] })

/**
 * Three packs, each better than the one before, and a fourth that holds all three for less. On the same day a player
 * can buy either single packs or the fourth.
 */
function surprises(singles: [id: number, gold: number][], [allId, allGold]: [id: number, gold: number]): MallSeed[] {
  const three = singles.map(([id, gold], i) => ({
    ...pack(id, '每日惊喜礼包', gold, 1.5 + i / 4, item(ITEM.cardCounter, 2 << i), item(ITEM.superDouble, 1 << i)),
    unless: [allId],
  }))
  const sumOf = (n: number) => three.reduce((sum, { gives }) => sum + gives[n]!.amount, 0)
  const gives = three[0]!.gives.map((grant, n) => ({ ...grant, amount: sumOf(n) }))
  return [...three, { ...pack(allId, '每日惊喜全部礼包', allGold, 1), gives, unless: three.map(({ id }) => id) }]
}

const welcomePacks = (name: string, ids: number[]): MallSeed[] =>
  [10, 30, 60, 120, 300, 600].map((gold, i) => {
    const extras = [item(ITEM.cardCounter, 2 * i + 2), item(ITEM.superDouble, i + 1)]
    return pack(ids[i]!, name, gold, 1.5, ...extras)
  })

/**
 * The pack for a first recharge is offered at two prices. A player can buy the pack only once, at one of these prices.
 * The pack also opens a daily check-in, which brings further rewards on three days.
 */
const firstRecharges = (rows: [id: number, gold: number][]): MallSeed[] =>
  rows.map(([id, gold]) => ({
    id,
    name: '首充礼包',
    price: ['gold', gold],
    gives: [item(ITEM.firstRecharge), item(2639)],
    limit: [1, 'ever'],
    alike: rows.map(([other]) => other),
  }))

/**
 * The coins that each pass gives. A pass is an item that tops up its holder's coins when a loss leaves him too few for
 * the room.
 */
export const TOP_UP = { [ITEM.dayPass]: 160000, [ITEM.bigDayPass]: 360000 }
/**
 * The modes (`roomMode`) of the rooms in which a pass tops up its holder's coins: the second grade of the classic and
 * of the unshuffled rooms.
 */
export const PASS_MODES = [12, 32]

const passPack = (id: number, name: string, gold: number, pass: number): MallSeed => ({
  ...pack(id, name, gold, 1, item(pass), item(ITEM.cardCounter, 5)),
  limit: [5, 'day'],
})

const hourly = (id: number, hours: MallSeed['hours'], isVideo: boolean): MallSeed => ({
  ...(isVideo ? forVideo(id, '整点福利', 1, coins(100000)) : free(id, '整点福利', [1, 'day'], coins(50000))),
  hours,
})
const noon: MallSeed['hours'] = [10, 14]
const night: MallSeed['hours'] = [19, 22]

/** The free coins that a newcomer gets when he has too few coins for a room. */
const SUPPLEMENT = 360000

const RANDOM_VIDEO = 185320
const afterVideos = (id: number, times: number, gives: Grant): MallSeed => ({
  ...forVideo(id, `看${times}次广告奖励`, 1, gives),
  after: [RANDOM_VIDEO, times],
})

/** What the activities sell, exchange and give away. */
export const offers: MallSeed[] = [
  ...firstRecharges([
    [155364, 60],
    [155365, 120],
  ]),
  ...packs('入场礼包', 1.2, [
    [185293, 30, 1.17],
    [185294, 60, 1.3],
    [185295, 120, 1.46],
    [155262, 300, 1.6],
    [185296, 600, 1.8],
    [185297, 1180, 2],
    [155263, 2880, 2.2],
    [185431, 5880, 2.4],
  ]).map(oftenADay),
  ...packs('超值返利礼包', 1.5, [
    [185298, 30],
    [185299, 60],
    [185300, 120],
    [185301, 300],
    [185302, 600],
    [155264, 1180],
    [155481, 1980],
    [185303, 2880],
  ]).map(oftenADay),
  ...packs('特价金币礼包', 1.3, [
    [155270, 10, 3],
    [155271, 30],
    [155272, 60],
    [155273, 120],
    [155274, 300],
    [155275, 600],
    [155276, 1180],
  ]),
  ...welcomePacks('新人礼包', [185420, 155372, 185421, 155373, 185422, 155374]),
  ...welcomePacks('回归礼包', [155376, 185423, 155377, 155378, 185424, 155379]),
  ...surprises(
    [
      [155283, 60],
      [155284, 120],
      [185322, 300],
    ],
    [185323, 380],
  ),
  ...surprises(
    [
      [155288, 120],
      [155285, 300],
      [155286, 600],
    ],
    [155287, 800],
  ),

  { ...passPack(185412, '无限畅玩', 60, ITEM.dayPass), limit: [3, 'ever'] },
  passPack(185413, '豪华无限畅玩', 120, ITEM.bigDayPass),
  // Nobody can buy these two items. The items only tell the app how many coins each pass gives its holder after a loss.
  free(155362, '无限畅玩补充', [0, 'ever'], coins(TOP_UP[ITEM.dayPass])),
  free(155363, '豪华无限畅玩补充', [0, 'ever'], coins(TOP_UP[ITEM.bigDayPass])),

  { ...free(155375, '回归豪礼', [1, 'ever'], item(ITEM.returner)), only: hasReturned },
  free(155370, '更新福利', [1, 'ever'], item(ITEM.newVersion)),
  free(155482, '货币升级礼包', [1, 'ever'], coins(100000)),
  free(155491, '储蓄罐升级资格', [1, 'ever'], item(ITEM.piggyPass)),
  free(185529, '红桃福卡', [1, 'ever'], item(ITEM.wildCard)),
  // The app calls this pack "6折", which means 60 percent: the pack costs six tenths of the price of 100 single cards.
  { id: 155477, name: '红桃福卡x100', price: ['gold', 60], gives: [item(ITEM.wildCard, 100)], limit: [9, 'day'] },
  { id: 185531, name: '红桃福卡', price: ['happyBeans', 20000], gives: [item(ITEM.wildCard)], limit: [999, 'day'] },
  forVideo(155475, '红桃福卡', 5, item(ITEM.wildCard)),

  traded(185313, '全签卡', ITEM.allSign),
  { ...traded(185414, '活跃之星次日奖励', ITEM.oddStar, coins(5000)), only: isDayOf('even') },
  { ...traded(185415, '活跃之星次日奖励', ITEM.evenStar, coins(5000)), only: isDayOf('odd') },
  { ...traded(155366, '新手补充', ITEM.supplement, coins(SUPPLEMENT)), only: lacksUpTo(SUPPLEMENT) },

  forVideo(155369, '看视频领奖券', 2, tickets(30)),
  forVideo(155371, '看视频领金币', 1, coins(200000)),
  forVideo(RANDOM_VIDEO, '看广告领福利', 6, luckyCoins(20000, 100000)),
  afterVideos(155281, 3, item(ITEM.cardCounter, 2)),
  afterVideos(185321, 6, item(ITEM.superDouble, 2)),
  hourly(155367, noon, false),
  hourly(155368, night, false),
  hourly(185416, noon, true),
  hourly(185417, night, true),
  { ...free(155483, '救济金', [2, 'day'], worth(10)), only: isBroke },
  { ...forVideo(155484, '看广告领救济金', 3, worth(10)), only: isBroke },
  { ...free(155485, '救济金', [3, 'day'], worth(10)), only: isBroke },
]
