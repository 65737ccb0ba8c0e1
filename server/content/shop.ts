/*
 * Lists what the mall sells, as plain data built once on load: `shop` for gold, coins, videos and
 * other payments, and `prizes` for tickets. Small builders fix the currency and the fields that
 * similar offers share, and a spread adds a tag or limit where one offer needs more.
 */
import { tools } from '../table/tools'
import { coins, type Grant, item } from './grant'
import { ITEM, props } from './items'
import { forVideo, type MallSeed, worth } from './mall-seed'

/**
 * The name counts in units of 10,000 coins, two for each gold: 60 gold gives "120万金币". The bonus
 * comes once, and `bonus` is its share of the pack, so 0.5 adds half.
 */
const coinPack = (id: number, gold: number, tag: string, picture: string, bonus = 1): MallSeed => ({
  id,
  name: `${gold * 2}万金币`,
  price: ['gold', gold],
  gives: [worth(gold)],
  tags: [tag],
  picture,
  bonus: { gives: [worth(gold, bonus)], times: 1 },
})

const thing = (id: number, name: string, gold: number, gives: Grant, ...tags: string[]): MallSeed => ({
  id,
  name,
  price: ['gold', gold],
  gives: [gives],
  tags: ['zbitem', ...tags],
})

/**
 * Sets neither tags nor a limit. An offer that needs them adds them around this call, as 185139
 * does.
 */
const forCoins = (id: number, name: string, price: number, gives: Grant): MallSeed => ({
  id,
  name,
  price: ['happyBeans', price],
  gives: [gives],
})

/**
 * Ids follow the position in the list of amounts, so an amount put in the middle would move the
 * ids after it. Pictures repeat: 300 and 600 gold both show `happybeans_03`. The absolute value of
 * `charm` gives a prop with negative charm a positive price too: -10 costs 5000.
 */
export const shop: MallSeed[] = [
  ...[60, 120, 300, 600, 1180, 1980, 2880, 5880].map((gold, i) =>
    coinPack(185101 + i, gold, 'hpbean3', `happybeans_0${'12334556'[i]}`, i < 4 ? 1 : 0.5),
  ),
  // These packs are shown to players who have run out of coins, beside the free coins ("relief").
  ...[60, 120, 300, 600].map((gold, i) => coinPack(185121 + i, gold, 'hpbean2', `happybeans_0${i + 1}`)),
  { ...forVideo(185130, '记牌器', 3, item(ITEM.cardCounter)), tags: ['zbitem'] },
  thing(185131, '记牌器', 10, item(ITEM.cardCounter)),
  thing(185132, '超级加倍卡', 10, item(ITEM.superDouble)),
  thing(185133, '全签卡', 20, item(ITEM.allSign)),
  { ...forCoins(185139, '积分x2(时)', 100000, item(ITEM.scoreDoubling)), limit: [3, 'day'], tags: ['zbitem'] },
  thing(185134, '春生桃花（7天）', 60, item(2230)),
  thing(185135, '海洋牌面（7天）', 60, item(2701)),
  thing(185136, '锦绣牌面（7天）', 60, item(2702)),
  thing(185137, '阳光海滩（7天）', 120, item(2103), 'scene'),
  thing(185138, '峥嵘岁月（7天）', 120, item(2106), 'scene'),
  ...props.map(({ id, mallId, name, charm }) => forCoins(mallId, name, Math.abs(charm) * 500, item(id))),
  { id: 91414, name: '金蛋换金币', price: ['wealth', 1], gives: [coins(20)] },
  forVideo(185419, '看视频再领', 5, coins(10000)),
  forCoins(60381, '清零橡皮擦', 50000, item(ITEM.clearScore)),
  forCoins(60384, '魅力清零', 50000, item(ITEM.clearCharm)),
  forCoins(60406, '冲分卡', 100000, item(ITEM.scoreDoubling)),
  forCoins(tools.cardCounter.mallId, '记牌器', tools.cardCounter.price, item(ITEM.cardCounter)),
  forCoins(tools.superDouble.mallId, '超级加倍卡', tools.superDouble.price, item(ITEM.superDouble)),
]

const prize = (id: number, name: string, price: number, picture: string, gives: Grant): MallSeed => ({
  id,
  name,
  price: ['ticket', price],
  gives: [gives],
  picture,
  limit: [10, 'day'],
})

/** Items that are sold for tickets. */
export const prizes: MallSeed[] = [
  prize(185201, '20万金币', 100, 'happybeans_02', coins(200000)),
  prize(185202, '100万金币', 480, 'happybeans_05', coins(1000000)),
  prize(185203, '记牌器x5', 200, 'item_2003', item(ITEM.cardCounter, 5)),
  prize(185204, '超级加倍卡x5', 200, 'item_34', item(ITEM.superDouble, 5)),
  prize(185205, '红桃福卡x5', 300, 'item_21804091', item(ITEM.wildCard, 5)),
  prize(185206, '春生桃花（7天）', 800, 'item_2230', item(2230)),
]
