/*
 * Puts a player's account into the state that a recharge or card window needs, then opens that
 * window for the picture. The helpers write straight into the server's account, log the player out
 * and in again, and show the activity last. Scenes that need no such history only show the window.
 */
import { card, item } from '../../server/content/grant'
import { ITEM } from '../../server/content/items'
import { WEEK_CARD } from '../../server/content/month-cards'
import { give } from '../../server/http/gifts'
import { getActivity } from '../../src/framework/services/activity-service'
import { DAY, dayStart } from '../../src/sdk/http/calendar'
import type { World } from '../support/world'
import type { Scenes } from './scene'

const accountOf = (world: World) => world.server.backend.accounts.get(world.user.id)!

async function show(world: World, name: string): Promise<void> {
  // An activity that is not found opens nothing, yet the second still passes.
  getActivity(name)?.show()
  await world.run(1000)
}

/** Opens the first recharge for a player who has bought it, and has taken its gifts on the last `days` days. */
async function buyer(world: World, days: number): Promise<void> {
  const account = accountOf(world)
  const now = world.clock.now()
  give(account, [item(ITEM.firstRecharge)], now, () => 0)
  account.goods.sales.push({ itemId: 155364, count: 1, time: now })
  // With `days` 2 the record starts at dayStart(now, -2), holds [true, true] and was last touched
  // a day ago, so today has no entry yet.
  const record = { start: dayStart(now, -days), days: Array(days).fill(true), last: now - DAY }
  account.goods.signins.set(2108227422, { ...record, taken: new Set() })
  await world.logout()
  await world.login()
  await show(world, 'NewFirstRecharge')
}

async function holder(world: World, activity: string, ids: number[]): Promise<void> {
  const account = accountOf(world)
  const now = world.clock.now()
  give(account, ids.map(card), now - 2 * DAY, () => 0)
  // This runs over all cards of the account, not just `ids`. The week card's last return lies a
  // day back, any other card's is now.
  for (const [id, held] of account.goods.cards) held.lastReturn = id === WEEK_CARD ? now - DAY : now
  await world.logout()
  await world.login()
  await show(world, activity)
}

export default {
  offer: (world) => show(world, 'NewFirstRecharge'),
  async discountOver(world) {
    await show(world, 'NewFirstRecharge')
    // The event takes seconds, the clock gives milliseconds. Only the app is told of the four
    // days; the world's own clock does not jump.
    world.app.mvc.send(world.app.EVT.SyncSystemTime, (world.clock.now() + 4 * DAY) / 1000)
    await world.run(1500)
  },
  secondDay: (world) => buyer(world, 1),
  async weekCardWon(world) {
    await buyer(world, 2)
    await world.screen.press('btn_claim')
    await world.run(1000)
  },
  weekCard: (world) => holder(world, 'NewFirstRechargeWeekCard', [WEEK_CARD]),
  monthCards: (world) => show(world, 'MonthCard'),
  monthCardHeld: (world) => holder(world, 'MonthCard', [154026, 92005]),
  memberCards: (world) => holder(world, 'LimitTimeAristocrat', [92005]),
} satisfies Scenes
