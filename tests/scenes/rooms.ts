/*
 * Opens the room list with different amounts of beans and the rules window on its tabs and pages.
 * `open` sets the beans and enters a game from the hall, and `rules` goes on from there to one
 * page. The number of beans matters to the picture, as the rooms have minimum scores.
 */
import { room } from '../../src/hall/rooms/test-tree'
import { theObjectMgr } from '../../src/net/lobby/model/object-mgr'
import type { UiList } from '../../src/platform/ui/list'
import type { World } from '../support/world'
import type { Scenes } from './scene'

async function open(world: World, beans = 1285000, entry = 'btn_game_1'): Promise<void> {
  world.user.change({ beans })
  // The app must know the new beans before the entry is pressed.
  await world.settle()
  await world.screen.press(entry)
  await world.run(500)
}

/**
 * Both numbers count from 0, so `rules(2, 0)` is the first page of the third tab.
 */
const rules = (tab: number, page: number) => async (world: World) => {
  await open(world)
  await world.screen.press('btn_rule')
  await world.run(500)
  await world.screen.pick('list_tabBtn', tab)
  ;(world.screen.find('list_rule') as UiList).scrollToItem(page, false, true)
}

export default {
  list: (world) => open(world),
  master: (world) => open(world, 5000000),
  async many(world) {
    const classic = theObjectMgr.getGameTreeNodeByGameId(218)?.getChild(0)
    // Adds 195 rooms, with minimum scores from 3000000 at step 100 to 8820000 at step 294. The
    // 4000000 beans below reach up to step 133, which asks 3990000.
    for (let step = 100; step < 295; step++) {
      const node = room(15, { minScore: step * 30000, displayField1: `${step}500` })
      node.setName(`大师${step}场`)
      // The rooms join the tree before the list is opened, so the list is built with them.
      classic?.addChild(node)
    }
    await open(world, 4000000)
  },
  async poor(world) {
    await open(world, 500, 'btn_game_2')
    await world.screen.pick('list_room_type', 0)
  },
  pictures: (world) => open(world, 60000, 'btn_game_3'),
  rules: rules(0, 0),
  kinds: rules(0, 1),
  bombs: rules(0, 2),
  wilds: rules(0, 3),
  tribute: rules(0, 4),
  details: rules(0, 5),
  partners: rules(1, 0),
  unshuffled: rules(2, 0),
  eight: rules(3, 1),
} satisfies Scenes
