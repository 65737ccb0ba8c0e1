/*
 * Plays hands in a simulated world with a logged-in user, then on a table alone, and reports the
 * average milliseconds for one hand: the whole, the app's part and the bare table.
 */
import { test } from 'vitest'
import { TestTable } from '../server/table/test-table'
import { report } from '../tests/support/seeds'
import { openWorld } from '../tests/support/world'

const HANDS = 40

test('hands in a world', async () => {
  const world = await openWorld()
  await world.login()
  world.user.change({ beans: 15000 })
  await world.enterRoom(2180011)
  const { table } = world
  const play = async (hands: number) => {
    // Counts on from the hands already ended, so a second call plays as many again.
    const end = table.ends.length + hands
    while (table.ends.length < end) {
      table.act()
      await world.settle()
    }
  }
  // The first round warms the code up and isn't timed.
  await play(HANDS)
  const [start, before] = [performance.now(), world.appTime]
  await play(HANDS)
  const whole = performance.now() - start

  const alone = new TestTable(1)
  for (let hand = 0; hand < HANDS; hand++) alone.playHand()
  const tableStart = performance.now()
  for (let hand = 0; hand < HANDS; hand++) alone.playHand()
  const tableAlone = performance.now() - tableStart
  report({ whole: whole / HANDS, app: (world.appTime - before) / HANDS, table: tableAlone / HANDS })
})
