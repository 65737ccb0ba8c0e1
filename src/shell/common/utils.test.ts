/*
 * Checks the helpers in `Utils` and `MallUtils`, largely with tables of inputs and expected
 * results. The tests on gifts, packs and purchases first put what they need into shared objects:
 * an item in `theObjectMgr`, a fake service in `ServiceCenter`, and an adapter in
 * `AppEmbedModule`. Nothing here takes these entries out again, so a new test has to register its
 * own data and not count on an empty start.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ServiceCenter } from '../../framework/core/service-center'
import { MallPriceType, MallPrototype } from '../../framework/services/mall-prototype'
import type { PurchaseResult } from '../../framework/services/mall-types'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { gDef } from '../../net/defs/g-def'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import { ItemPrototype } from '../../net/lobby/model/prototypes'
import { MallUtils } from './mall-utils'
import { Utils } from './utils'

const { GIVE_ITEM_TYPE_WEALTH, GIVE_ITEM_TYPE_HB, GIVE_ITEM_TYPE_ITEM, GIVE_ITEM_TYPE_VIP } = gDef.GiveItemType

beforeEach(() => {
  for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {})
})

test('money is cut to its units, never rounded up', () => {
  // Each row holds the input, the long form and the short form. 1234567 is 123.4567万, which is cut
  // to 123.45万 in the long form and to 123.4万 in the short one. 19999.9999999999 guards against
  // rounding, which would show 2.00万. Text that isn't a number counts as 0.
  const cases: [value: number | string, long: string, short: string][] = [
    [0, '0', '0'],
    ['gold', '0', '0'],
    [9999, '9999', '9999'],
    [12.5, '12.5', '12.5'],
    ['30000', '3万', '3万'],
    [10050, '1.00万', '1.00万'],
    [-15000, '-1.50万', '-1.50万'],
    [12900, '1.29万', '1.29万'],
    [19999.9999999999, '1.99万', '1.99万'],
    [1234567, '123.45万', '123.4万'],
    [99999999, '9999.99万', '9999万'],
    [123456789, '1.23亿', '1.23亿'],
    [5e9, '50亿', '50亿'],
  ]
  // The input is put into both arrays so that a failure shows which row it belongs to.
  for (const [value, ...expected] of cases)
    expect([value, Utils.formatMoney(value), Utils.formatMoneyShort(value)]).toEqual([value, ...expected])
})

test('versions are compared part by part', () => {
  // Parts are compared as numbers, and a part that is absent or doesn't start with a digit counts
  // as 0. So '1.0' equals '1', and '1.a' equals '1.0'.
  const cases: [first: string, second: string, expected: number][] = [
    ['3.12.40', '3.12.4', 1],
    ['1.0', '1', 0],
    ['1.a', '1.0', 0],
    ['0.9.9', '1', -1],
  ]
  for (const [first, second, expected] of cases)
    expect([first, second, Utils.compareVersion(first, second)]).toEqual([first, second, expected])
})

test('dates fill in a pattern', () => {
  // JavaScript counts months from 0, so 2 is March.
  const date = new Date(2024, 2, 5, 7, 8, 9)
  expect(Utils.formatDate(date, 'yyyy-mm-dd hh:ii:ss')).toBe('2024-03-05 07:08:09')
  // A single letter gives the number without a leading zero. `q` is the quarter, which is 1 for
  // March.
  expect(Utils.formatDate(date, 'yy/m/d q')).toBe('24/3/5 1')
})

test('a label condition that makes no sense holds for nobody', () => {
  expect([undefined, '', '1 == 1', '((('].map((text) => Utils.checkActivityLables(text))).toEqual([
    true,
    true,
    true,
    false,
  ])
})

test('gifts of every source become rewards with their names and icons', () => {
  // The item must be known before the gifts are converted, because the expected name and icon come
  // from it.
  theObjectMgr.setItemPrototype(new ItemPrototype({ itemId: 30012, name: '喇叭', imagePath: 'ui://items/30012' }))
  const hb = { itemId: 0, itemType: GIVE_ITEM_TYPE_HB, itemNum: 5, icon: 'ui://common/reward_hb', itemName: '金币' }
  const horn = {
    itemId: 30012,
    itemType: GIVE_ITEM_TYPE_ITEM,
    itemNum: 3,
    icon: 'ui://items/30012',
    itemName: '喇叭',
  }
  const fromQuest = Utils.questGiveItemToRewards([
    { giveItemType: GIVE_ITEM_TYPE_HB, param1: 5, param2: 0 },
    { giveItemType: GIVE_ITEM_TYPE_ITEM, param1: 30012, param2: 3 },
  ])
  // The VIP gift has no counterpart in the expected rewards, so the conversion has to drop it.
  // Here the number of horns is in `item_count`, while the other two sources have it in their
  // second parameter.
  const fromPackage = Utils.givepkgToRewards([
    { item_type: GIVE_ITEM_TYPE_HB, item_param1: 5 },
    { item_type: GIVE_ITEM_TYPE_VIP, item_param1: 1 },
    { item_type: GIVE_ITEM_TYPE_ITEM, item_param1: 30012, item_count: 3 },
  ])
  const fromMall = Utils.mGivePkgToRewards([
    { give_item_type: GIVE_ITEM_TYPE_HB, give_item_count: 5 },
    { give_item_type: GIVE_ITEM_TYPE_ITEM, give_item_param1: 30012, give_item_param2: 3 },
  ])
  for (const rewards of [fromQuest, fromPackage, fromMall]) expect(rewards).toEqual([hb, horn])
})

test('a pack says what it gives, with the extra of a first purchase', () => {
  const gift = (type: number, amount: number) => ({ item_type: type, item_param1: amount, item_param2: 0 })
  const pack = new MallPrototype({
    item_id: 7,
    price_type: MallPriceType.ZB,
    price: 6,
    givepkg: [gift(GIVE_ITEM_TYPE_HB, 150000)],
    discount_givepkg: [gift(GIVE_ITEM_TYPE_HB, 1000), gift(GIVE_ITEM_TYPE_WEALTH, 2)],
  })
  // The fake service hands out this very object, so the change further down takes effect without
  // registering the service again.
  const counters = { discountableTimes: 1 }
  ServiceCenter.instance.register({ name: 'MallService', getMallDynData: () => counters } as never)
  const amounts = (merge: boolean) => MallUtils.parseMallRewards(pack, { merge }).map(({ itemNum }) => itemNum)

  // Together the two counts make 151000 coins: 150000 from the pack and 1000 from the first
  // purchase. The 2 of the other type are in neither.
  expect([MallUtils.getRawRewardCount(pack), MallUtils.getMallExRewardCount(pack)]).toEqual([120000, 31000])
  // Merging adds up gifts of the same type, 150000 + 1000, and leaves the other type on its own.
  expect([amounts(false), amounts(true)]).toEqual([
    [150000, 1000, 2],
    [151000, 2],
  ])
  // `toBe` compares identity, so repeated calls must return the same array. The next check shows
  // that such a remembered result mustn't outlive a change of `discountableTimes`.
  expect(MallUtils.parseMallRewards(pack)).toBe(MallUtils.parseMallRewards(pack))
  counters.discountableTimes = 0
  expect([amounts(true), MallUtils.getMainRewardCount(pack)]).toEqual([[150000], 150000])
})

test('a failed purchase is explained, unless the player said no', () => {
  const shown: string[] = []
  AppEmbedModule.instance.registAdapter({ showToast: (text: string) => shown.push(text) } as never)
  // Four results give only three messages: a declined purchase is silent, a cancelled one has a
  // fixed text, and the last falls back to the text that the caller passes.
  const results: Partial<PurchaseResult>[] = [{ declined: true }, { cancelled: true }, { message: '余额不足' }, {}]
  for (const result of results)
    MallUtils.toastPurchaseFailure({ isRecharge: false, success: false, ...result }, '购买出错')
  expect(shown).toEqual(['支付取消', '余额不足', '购买出错'])
})
