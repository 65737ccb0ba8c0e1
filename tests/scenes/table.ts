/*
 * Brings the player to a real table and stops at a given stage: matching, the fee, the player's
 * turn, a later hand, or after the result. The helpers each play to one stage, and the scenes
 * press a button or send an event from there. Scenes that return 'now' fix a passing moment, the
 * others wait for the table to settle.
 */
import { EVT } from '../../src/framework/core/evt'
import { mvc } from '../../src/net/core/mvc'
import { playUntil, ROOM, sitDown } from '../support/seated'
import type { World } from '../support/world'
import type { Scenes } from './scene'

async function atMyTurn(world: World): Promise<void> {
  await sitDown(world)
  await playUntil(world, () => world.table.isMyTurn)
  await world.run(2500)
}

async function afterResult(world: World, roomId: number): Promise<void> {
  await sitDown(world, roomId)
  await playUntil(world, () => world.table.ends.length)
  // Gives the result three seconds to come up, since its exit button is pressed next.
  await world.run(3000)
  world.table.press('btn_Exit')
}

async function privateRoom(world: World): Promise<void> {
  world.app.plazaCtrl.createBox(218, 8, '')
  // The chair below is read from the client, which must have finished its setup.
  await world.clock.until(() => !!world.table.client?.isInitComplete)
  await world.run(100)
  const chair = world.table.client!.myChairId
  // Reports the two neighbours as sharing an address: for chair 2 these are chairs 3 and 1. The
  // player is reported alone.
  mvc.send(EVT.InfoIPReport, [
    { IP: '112.80.248.75', userCount: 2, chairIds: [(chair + 1) % 4, (chair + 3) % 4] },
    { IP: '36.152.44.96', userCount: 1, chairIds: [chair] },
  ])
}

export default {
  async matching(world) {
    // Holds only for traffic that comes from the server while the player is at the table; anything
    // else gets undefined. The 8200 ms below stay under the 9000 given here.
    world.trouble = ({ url, toServer }) =>
      world.place === 'table' && url.includes(':7001') && !toServer ? 9000 : undefined
    await sitDown(world, ROOM.doubling)
    await world.run(8200)
    return 'now'
  },
  async fee(world) {
    await sitDown(world)
    await playUntil(world, () => world.table.hand.length)
    await world.run(400)
    return 'now'
  },
  async menu(world) {
    await atMyTurn(world)
    world.table.press('btn_menu')
    world.table.press('btn_chat')
  },
  async emoji(world) {
    await atMyTurn(world)
    world.table.press('btn_chat')
    // The emoji button belongs to the chat panel, which needs a moment to open.
    await world.run(300)
    await world.screen.press('btn_emoji')
  },
  async settings(world) {
    await atMyTurn(world)
    world.table.press('btn_menu')
    world.table.press('setting')
  },
  async seats(world) {
    await sitDown(world, ROOM.doubling, 200000)
    // Three waits in order: the first hand must end, the next must be dealt past 20 cards, and
    // only then is the rank mark looked for. Without the first two, an earlier state could match.
    await playUntil(world, () => world.table.ends.length)
    await playUntil(world, () => world.table.hand.length > 20)
    await playUntil(world, () => world.table.find('loader_rank'))
    await world.run(350)
    return 'now'
  },
  ready: (world) => afterResult(world, ROOM.plain),
  start: (world) => afterResult(world, ROOM.doubling),
  async private(world) {
    await privateRoom(world)
    return 'now'
  },
  async tribute(world) {
    await privateRoom(world)
    // Goes on until the tribute card is there and the player is the one to act.
    await playUntil(world, () => world.table.find('card_swap') && world.table.isMyTurn)
  },
  async addresses(world) {
    await privateRoom(world)
    world.table.press('ip_check_btn')
  },
  async invitation(world) {
    await sitDown(world)
    await playUntil(world, () => world.table.find('btn_Again'))
    // Sent only when the button for another game is there, so the invitation meets a finished
    // hand.
    mvc.send(EVT.TeamPlayContinue, 7)
  },
} satisfies Scenes
