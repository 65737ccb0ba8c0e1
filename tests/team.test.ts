import { expect, test } from 'vitest'
import { Mate } from './support/mate'
import { openWorld } from './support/world'

test('a team plays a hand as partners, and the next when the captain agrees to it', async () => {
  const world = await openWorld()
  await world.useMiniBuild()
  const mate = new Mate(world)
  await world.login()
  const { screen, table } = world
  const playUntil = async (isDone: () => unknown) => {
    for (let step = 0; !isDone(); step++) {
      if (step > 2000) throw new Error(world.describe())
      mate.act()
      if (world.place === 'table' && table.ends.length === 0) table.act()
      await world.run(300)
    }
  }
  world.user.change({ beans: 15000 })
  for (const name of ['agree_btn', 'btn_game_1', 'btn_return', 'btn_game_21', 'btn_Start']) {
    await world.run(1000)
    mate.act()
    await world.run(1000)
    await screen.press(name)
  }

  await playUntil(() => screen.shown.includes('TeamInviteComp'))
  expect(table.ends).toHaveLength(1)
  await world.run(500)
  await screen.press('btn_continue')
  await playUntil(() => world.server.backend.rooms.placeOf(world.user.id)?.isPlaying)
  await world.run(5000)
  expect([screen.shown, world.errors, world.server.complaints]).toEqual([['GameRootComp'], [], []])
})
