/*
 * Plays real or staged hands until a certain part of the table is on screen, and stops there for
 * the picture. `moment` enters a room and drives the table in small steps, while `pressCounter`
 * waits for the player's turn and presses the counter button. Scenes that depend on items give,
 * equip or take them before they go to the table. The short waits pick one point of an animation,
 * so changing them changes the picture.
 */
import { defaultTablePace } from '../../server/table/card-table'
import { tools } from '../../server/table/tools'
import { playUntil, ROOM, sitDown } from '../support/seated'
import { StagedHand } from '../support/staged-hand'
import type { World } from '../support/world'
import type { Scenes } from './scene'

/** Enters a room and plays until a part of the table appears. The picture is taken `ms` milliseconds later. */
const moment = (roomId: number, part: string, ms: number) => async (world: World) => {
  world.user.change({ beans: 15000 })
  world.app.plazaCtrl.enterRoom(roomId, 218, '房间列表')
  // Looks for the part every 30 ms, so `ms` counts from at most one such step after it appears.
  // The loop ends only when the part is there.
  while (!world.table.find(part)) {
    // A world deals quickly. Deal at the usual pace, so that the first turn comes as late as for a player.
    Object.assign(world.tableOf(world.user.id)?.pace ?? {}, { deal: defaultTablePace.deal })
    world.table.act()
    await world.run(30)
  }
  await world.run(ms)
  // Keeps the picture from waiting for the table to come to rest.
  return 'now'
}

async function pressCounter(world: World): Promise<void> {
  await sitDown(world)
  await playUntil(world, () => world.table.isMyTurn)
  await world.run(2000)
  world.table.press('btn_use')
}

export default {
  level: moment(ROOM.plain, 'txt_maincard', 100),
  eightSuits: moment(ROOM.eightWilds, 'comp_card_0', 420),
  eightHearts: moment(ROOM.eightWilds, 'comp_card_0', 850),
  async eightTitle(world) {
    const { itemId } = tools.wildCard
    // Loaded inside the scene, so the other scenes do not ask for this module.
    const { BaseActivity } = await import('../../src/hall/common/base-activity')
    const activity = Object.assign(new BaseActivity('EightWilds'), {
      getBaseActivityData: () => ({ rewardsTime: 0, customData: { itemId } }),
      checkWildCardBeforeStart: () => true,
      clearPendingConsume() {},
    })
    world.app.ServiceCenter.instance.getService('ActivityService')?.addActivity(activity)
    world.app.mvc.on('GameStart', () => {
      const client = world.table.client!
      // The chair is read when the game starts, not when the listener is added, since it is not
      // known before the player sits.
      client.toolStateMap[client.myChairId] = { [itemId]: true }
    })
    return moment(ROOM.eightWilds, 'n1', 300)(world)
  },
  async dressedUp(world) {
    // Each item is given before it is equipped, and the pause lets the app take in both changes
    // before the table opens.
    world.user.give(2101)
    world.user.equip(23001, 2101)
    world.user.give(2301)
    world.user.equip(23002, 2301)
    await world.run(500)
    await pressCounter(world)
  },
  doubling: moment(ROOM.doubling, 'btn_double', 900),
  doublingWithCard(world) {
    world.user.give(tools.superDouble.itemId, 3)
    return moment(ROOM.doubling, 'btn_double', 900)(world)
  },
  async doublingAboveBombs(world) {
    const staged = await StagedHand.sitDown(world, ROOM.doubling, 50000)
    // The player gets fifteen cards with two sixfold ranks, kings and fives; the other seats hold
    // one card each.
    staged.deal({ hands: ['♠A ♠K ♠K ♥K ♥K ♣K ♣K ♦9 ♠5 ♠5 ♥5 ♥5 ♣5 ♣5 ♦4', '♦3', '♦3', '♣3'] })
    await world.run(2500)
  },
  async counter(world) {
    world.user.give(tools.cardCounter.itemId, 120)
    await pressCounter(world)
  },
  async counterOffer(world) {
    // Takes exactly as many as the player has, so the count is zero whatever it was before.
    world.user.take(tools.cardCounter.itemId, world.user.itemCount(tools.cardCounter.itemId))
    await pressCounter(world)
  },
  async bomb(world) {
    const hand = await StagedHand.begin(world, { hands: ['♠5 ♥5 ♣5 ♦5 ♠9 ♠T ♠J ♠Q ♠K', '♠3', '♠4', '♠6'] })
    hand.announceBomb()
    hand.play(0, '♠5 ♥5 ♣5 ♦5')
    // The bomb was played just before, so the picture falls 750 ms into what follows.
    await world.run(750)
    return 'now'
  },
} satisfies Scenes
