import { expect, test } from 'vitest'
import { purchase } from '../server/http/mall'
import { tools } from '../server/table/tools'
import { playUntil, ROOM, sitDown } from './support/seated'
import { tapAtTable } from './support/steps'
import { openWorld } from './support/world'

const WILD_CARD = { id: 185531, price: 20000 }
const LIKE = { id: 60389, price: 500 }

test("a player can't spend the coins that his hand may cost, except on the props that the app allows", async () => {
  const world = await openWorld()
  await world.login()
  await sitDown(world, ROOM.doubling, 100000)
  await playUntil(world, () => world.table.isMyTurn)
  const { user, server, table } = world
  const buysDownTo = (left: number, { id, price }: typeof LIKE) => {
    user.change({ beans: left + price })
    try {
      purchase(server.backend.world, server.backend.accounts.get(user.id)!, { id, count: 1 })
    } catch (error) {
      expect(String(error)).toContain('游戏中请保留足够的财富')
    }
    return user.profile.beans === left
  }
  const hasFloor = (floor: number, item: typeof LIKE) =>
    expect([buysDownTo(floor, item), buysDownTo(floor - 1, item)]).toEqual([true, false])

  const round = world.tableOf(user.id)!.current!
  round.doubling.choices.fill(0)
  round.bombs = 0
  hasFloor(10000, WILD_CARD)
  hasFloor(10000, LIKE)

  // A defeat can cost 40,000: the base of 500, times 5 by the bombs, times 4 for a double defeat, times 4 by the
  // doubling.
  round.doubling.choices.fill(1)
  round.bombs = 4
  hasFloor(40000, WILD_CARD)
  hasFloor(40000, LIKE)

  round.bombs = 9
  hasFloor(80000, WILD_CARD)
  hasFloor(table.client!.lockHbNum, LIKE)

  // With less than `least` the table refuses a card counter silently, and the app with a message. With `least` both
  // allow it.
  const { itemId, price } = tools.cardCounter
  user.take(itemId, user.itemCount(itemId))
  const least = table.client!.lockHbNum + price
  user.change({ beans: least - 1 })
  await world.run(3000)
  table.client!.sendUseTool(itemId, 1)
  await tapAtTable(world, 'btn_use', 'btn_buy')
  expect([user.profile.beans, world.screen.toast]).toEqual([least - 1, '游戏中请保留足够的财富！'])
  user.change({ beans: least })
  await world.run(400)
  await tapAtTable(world, 'btn_use', 'btn_buy')
  expect(user.profile.beans).toBe(least - price)
})
