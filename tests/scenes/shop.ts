/*
 * Opens the shop on its tabs, the windows of single goods, and the window for received rewards.
 * `shop` gives the player means and a VIP level and opens a tab, and `look` goes on to press the
 * button of one card. Rewards skip the shop and are shown directly, always at a fixed moment.
 */
import { ITEM } from '../../server/content/items'
import { ShopWinComp } from '../../src/hall/services/shop/shop-win-comp'
import { gDef } from '../../src/net/defs/g-def'
import type { UiList } from '../../src/platform/ui/list'
import { createReward } from '../../src/shell/common/rewards'
import type { World } from '../support/world'
import type { Scenes } from './scene'

const { GIVE_ITEM_TYPE_HB, GIVE_ITEM_TYPE_AWDTICKET, GIVE_ITEM_TYPE_ITEM } = gDef.GiveItemType

async function shop(world: World, tab: string): Promise<void> {
  // Sets the gold too, so a scene that needs a poorer player must lower it after this call.
  world.user.change({ beans: 1285000, gold: 1280 })
  world.user.changeVip({ level: 3, point: 1200, expiry: 2 ** 32 })
  // Wait until the message about the new VIP level has gone.
  await world.run(10000)
  world.app.AppEmbedModule.instance.openShop(tab)
  await world.run(1000)
}

async function look(world: World, name: string): Promise<void> {
  await shop(world, 'zbitem')
  const list = world.screen.find('listview_content') as UiList
  // Matches the start of the name, so a suffix on the card does no harm. The name must exist: with
  // no match the index is -1 and there is no card to press.
  const index = list.items.findIndex((card) => card.getChild('txt_name')?.text.startsWith(name))
  list.scrollToItem(index)
  world.app.driver.press(list.items[index]!.getChild('btn_buy'))
  await world.run(500)
}

async function rewards(world: World, count: number, ms = 2500): Promise<'now'> {
  const things = [ITEM.cardCounter, ITEM.superDouble, ITEM.scoreCard, ITEM.wildCard, 2230, 2103, 2701]
  // Two currency rewards and the seven things twice make 16 in all, the most that `count` can
  // show. The amounts of the things run from 1 to 14.
  const all = [
    createReward(GIVE_ITEM_TYPE_HB, 0, 2400000),
    createReward(GIVE_ITEM_TYPE_AWDTICKET, 0, 50),
    ...[...things, ...things].map((id, i) => createReward(GIVE_ITEM_TYPE_ITEM, id, i + 1)),
  ]
  // A `count` of 3 is the only one that also marks the rewards as coming from an ad.
  world.app.AppEmbedModule.instance.showReciveRewardsComp(all.slice(0, count), {
    fromScene: '图册',
    isAds: count === 3,
  })
  await world.run(ms)
  return 'now'
}

export default {
  gold: (world) => shop(world, 'hpbean'),
  async pay(world) {
    await shop(world, 'zb')
    const list = world.screen.find('listview_content') as UiList
    // Index 1 is the second card of the tab.
    world.app.driver.press(list.items[1]!.getChild('btn_buy'))
  },
  z: (world) => shop(world, 'zb'),
  items: (world) => shop(world, 'zbitem'),
  detail: (world) => look(world, '春生桃花'),
  async dear(world) {
    await look(world, '全签卡')
    // Comes after the window is open, so the player could afford less than before only once the
    // item is on screen.
    world.user.change({ gold: 30 })
    await world.screen.press('btn_add')
  },
  table: (world) => look(world, '阳光海滩'),
  window: () => ShopWinComp.mountToRoot(false, { isModal: true }),
  'reward-one': (world) => rewards(world, 1),
  'reward-again'(world) {
    // Puts the registration 30 days back, in seconds: 30 * 86400 is 2592000. It must be set before
    // the rewards are shown.
    Object.assign(world.app.mySelf.tag, { PT_USER_REGISTER_TIME_I: world.clock.now() / 1000 - 30 * 86400 })
    return rewards(world, 3)
  },
  'reward-turning': (world) => rewards(world, 4, 560),
  'reward-eight': (world) => rewards(world, 8),
  'reward-many': (world) => rewards(world, 16, 4000),
  async relief(world) {
    world.user.change({ beans: 320 })
    await world.run(500)
    world.app.AppEmbedModule.instance.showRelief({})
    await world.run(500)
  },
} satisfies Scenes
