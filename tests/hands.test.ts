import { expect, test } from 'vitest'
import { seeded } from '../src/platform/base/random'
import { ROOM } from './support/seated'
import { report, seeds } from './support/seeds'
import { openWorld, type World } from './support/world'

const HANDS = 6
/** More steps than any hand takes. */
const LONGEST = 1500
/** Milliseconds after a lost line in which the player is back at his table. */
const WAY_BACK = 10000
/** Milliseconds in which dealt cards come to rest. */
const REST = 2500

const sum = (values: readonly number[]) => values.reduce((a, b) => a + b, 0)
const inRoom = (roomId: number) => (world: World) => world.app.plazaCtrl.enterRoom(roomId, 218, '房间列表')

const games: [name: string, enter: (world: World) => void, beans?: number][] = [
  ['ordinary', inRoom(ROOM.plain)],
  ['eight wild cards', inRoom(ROOM.eightWilds)],
  ['not shuffled', inRoom(2180031)],
  ['doubling, at a table that is found', inRoom(ROOM.doubling), 200000],
  ['a private room', (world) => world.app.plazaCtrl.createBox(218, HANDS, '')],
]

/** Cuts lines now and then, at any message. Returns a function that gives the time of the last cut. */
function loseLines(world: World): () => number {
  const chance = seeded(world.seed)
  let lostAt = Number.NEGATIVE_INFINITY
  world.trouble = ({ kind }) => {
    if (kind !== 'message' || chance() > 0.01) return undefined
    lostAt = world.clock.now()
    return 'cut'
  }
  return () => lostAt
}

/**
 * Plays `HANDS` hands. After each step, when all messages have been handled, the app must know and show what the server
 * has.
 */
async function playHands(world: World, enter: (world: World) => void, lostAt = () => Number.NEGATIVE_INFINITY) {
  const { table, player } = world
  let lookedAt = -1
  for (let step = 0; table.ends.length < HANDS; step++) {
    if (step > LONGEST * HANDS) throw new Error(`nobody goes on: ${world.describe()}`)
    await player.act()
    if (table.isMyTurn && lookedAt < table.ends.length) {
      lookedAt = table.ends.length
      await world.run(REST)
      expect(table.places, `seed ${world.seed}: his cards lie where they belong`).toEqual(table.placesAnew())
    }
    if (!world.screen.isCovered) {
      if (world.place === 'table') table.act()
      else if (world.place === 'hall') enter(world)
    }
    await world.settle()
    const seen = table.seen()
    const truth = seen && table.truth()
    if (world.clock.now() - lostAt() > WAY_BACK) expect(seen, `seed ${world.seed}`).toEqual(truth)
  }
}

for (const [lines, hasLosses] of [
  ['', false],
  [', and after lost lines again', true],
] as const)
  for (const [game, enter, beans = 15000] of games)
    test.each(seeds(1))(`${game}: the table always shows what the server knows${lines}: seed %i`, async (seed) => {
      const world = await openWorld(seed)
      await world.login()
      world.user.change({ beans })
      await playHands(world, enter, hasLosses ? loseLines(world) : undefined)
      for (const { playerData } of world.table.ends) expect(sum(playerData.map(({ score }) => score))).toBe(0)
      expect(world.server.complaints).toEqual([])
      report({ hands: HANDS })
    })
