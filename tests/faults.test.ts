import { expect, test } from 'vitest'
import { seeded } from '../src/platform/base/random'
import { ROOM } from './support/seated'
import { report, seeds } from './support/seeds'
import { Trouble } from './support/trouble'
import { openWorld, type World } from './support/world'

/** Plain, with eight wild cards, and one that finds a table and lets the players double. */
const ROOMS = [ROOM.plain, ROOM.eightWilds, ROOM.doubling]
/** All three take who has so much, whatever his luck has been. */
const PURSE = { least: 10000, most: 20000 }

/** How often the player looks at his phone while things go wrong, and until he must have played on after that. */
const LOOKS = 300
const ENOUGH = 3000

/** What a player wants who isn't waiting for anything. */
const wishes: Record<string, (world: World, chance: () => number) => unknown> = {
  enter: ({ app }, chance) => app.plazaCtrl.enterRoom(ROOMS[Math.floor(chance() * ROOMS.length)]!, 218, '房间列表'),
  create: ({ app }) => app.plazaCtrl.createBox(218, 2, ''),
  logout: ({ app }) => app.AppManager.instance.logout(),
  leave: ({ table }) => table.tryTo('exit') || (table.tryTo('btn_menu') && table.tryTo('exit')),
  vanish: ({ app }) => app.roomCtrl.exit(),
  stop: ({ table }) => ['btn_Exit', 'btn_changeTable', 'btn_match_cancel'].some(table.tryTo),
  reopen: (world) => world.open(),
}
const possible: Record<string, string[]> = {
  hall: ['enter', 'enter', 'enter', 'enter', 'enter', 'create', 'create', 'logout', 'reopen'],
  table: ['leave', 'leave', 'stop', 'stop', 'vanish', 'reopen'],
}

/** A player's evening with a phone and a network that fail now and then, and in the end don't any more. */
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
  // The server would end a running hand without him; the next one he has to ask for.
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
