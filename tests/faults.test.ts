import { expect, test } from 'vitest'
import { seeded } from '../src/platform/base/random'
import { ROOM } from './support/seated'
import { report, seeds } from './support/seeds'
import { Trouble } from './support/trouble'
import { openWorld, type World } from './support/world'

const ROOMS = [ROOM.plain, ROOM.eightWilds, ROOM.doubling]
/** All `ROOMS` take a player who has between `least` and `most` coins. He gets 15,000 when he has fewer or more. */
const PURSE = { least: 10000, most: 20000 }

/** How many steps the player takes while things fail, and in how many more at most he must finish two hands. */
const LOOKS = 300
const ENOUGH = 3000

/** What the player may do when nothing covers the screen. */
const wishes: Record<string, (world: World, chance: () => number) => unknown> = {
  enter: ({ app }, chance) => app.plazaCtrl.enterRoom(ROOMS[Math.floor(chance() * ROOMS.length)]!, 218, '房间列表'),
  create: ({ app }) => app.plazaCtrl.createBox(218, 2, ''),
  logout: ({ app }) => app.AppManager.instance.logout(),
  leave: ({ table }) => table.tryTo('exit') || (table.tryTo('btn_menu') && table.tryTo('exit')),
  vanish: ({ app }) => app.roomCtrl.exit(),
  stop: ({ table }) => ['btn_Exit', 'btn_changeTable', 'btn_match_cancel'].some(table.tryTo),
  reopen: (world) => world.open(),
}
/** The wishes that make sense in each place. One that is named several times is likelier. */
const possible: Record<string, string[]> = {
  hall: ['enter', 'enter', 'enter', 'enter', 'enter', 'create', 'create', 'logout', 'reopen'],
  table: ['leave', 'leave', 'stop', 'stop', 'vanish', 'reopen'],
}

/**
 * An evening on which phone and network fail now and then. In the end all is well, and the player must get to play
 * again.
 */
async function spendEvening(world: World): Promise<void> {
  const { player, seed } = world
  const chance = seeded(seed * 7919)
  const { user } = world.server.backend.accounts.create({}, '13800000001')
  const trouble = new Trouble(world, chance)

  const wish = async (choices = possible[world.place] ?? []) => {
    const choice = choices[Math.floor(chance() * choices.length)]
    if (!choice || world.screen.isCovered) return
    player.trail.push(choice)
    await wishes[choice]!(world, chance)
  }
  const look = async () => {
    if (user.profile.beans < PURSE.least || user.profile.beans > PURSE.most) user.change({ beans: 15000 })
    await player.act()
    // "continue" is the way on from a private room's final standings.
    if (world.place === 'table' && !world.screen.isCovered && !world.table.tryTo('continue')) world.table.act()
    await world.run(chance() < 0.3 ? 900 : 200)
  }

  for (let i = 0; i < LOOKS; i++) {
    await look()
    if (chance() < 0.1) player.trail.push(trouble.strike())
    if (chance() < 0.1) await wish()
  }
  expect(player.stuckAt).toEqual([])

  trouble.end()
  player.trail.push('[all is well]')
  // Two hands, because the server would finish a running one without the player. The next one he must start himself.
  const hands = world.table.ends.length + 2
  for (let i = 0; i < ENOUGH && world.table.ends.length < hands; i++) {
    await look()
    if (world.place === 'hall' && chance() < 0.1) await wish(['enter'])
  }
  expect(world.table.ends.length, 'hands played').toBe(hands)
  report({ evenings: 1, faults: trouble.count })
}

test.each(seeds(10))('whatever fails, the player gets back to his game: seed %i', async (seed) => {
  const world = await openWorld(seed)
  await spendEvening(world).catch((error) => expect.fail(`${error}\n${world.describe()}`))
})
