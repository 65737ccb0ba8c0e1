/*
 * Shows the result of a hand by playing a real one to its end and then overwriting the figures.
 * `outcome` does this for most scenes and waits until the result stands; `coins` keeps the real
 * figures and stops earlier, in the middle of the effect.
 */
import type { HandEnd, HandEndPlayer } from '../../src/game218/client/settlement'
import { playUntil, sitDown } from '../support/seated'
import type { World } from '../support/world'
import type { Scenes } from './scene'

/**
 * Plays a hand and shows its result with other values. The first of `rows` is for the player, the others for the next
 * chairs.
 */
async function outcome(world: World, end: Partial<HandEnd>, rows: Partial<HandEndPlayer>[]): Promise<void> {
  await sitDown(world)
  await playUntil(world, () => world.table.ends.length)
  // Changes the very object that the table keeps, right after the hand ends, so the result that
  // appears later uses the new values. Fields not named keep their real ones.
  const real = Object.assign(world.table.ends[0]!, end)
  // Rows go round from the player's chair: in chair 2 they fill chairs 2, 3, 0 and 1. So the third
  // row is the partner.
  for (const [step, row] of rows.entries()) Object.assign(real.playerData[(real.myChairId + step) % 4]!, row)
  await world.run(2400)
}

/**
 * The player and the partner lose 48000 and 21000, the rivals win 46000 and 23000, so both sides
 * come to 69000.
 */
const lose = (world: World) =>
  outcome(world, { isWin: false, bombTimes: 4, rate: 4, rivalDoubles: [2, 1] }, [
    { rank: 4, score: -48000, doubleTimes: 2 },
    { rank: 1, score: 46000, doubleTimes: 2 },
    { rank: 3, score: -21000, state: 3 },
    { rank: 2, score: 23000, state: 2 },
  ])

export default {
  async coins(world) {
    await sitDown(world)
    while (!world.table.ends.length) {
      world.table.act()
      // Steps of 100 ms notice the end soon, so the 850 ms below start close to it.
      await world.run(100)
    }
    await world.run(850)
    return 'now'
  },
  win: (world) =>
    outcome(world, { isWin: true, bombTimes: 2, rate: 2 }, [
      { rank: 1, score: 48000 },
      { rank: 2, score: -48000 },
      { rank: 3, score: 48000 },
      { rank: 4, score: -48000 },
    ]),
  lose,
  async times(world) {
    await lose(world)
    world.table.press('btn_TipTimes')
  },
  // Tries the widest scores and names, an empty name, and a last row that keeps its real name.
  crowded: (world) =>
    outcome(world, { isWin: true, bombTimes: 256, rate: 4 }, [
      { rank: 1, score: 128000000, state: 5, name: '一个名字特别长的玩家' },
      { rank: 3, score: -128000000, state: 4, name: '一个名字特别长的玩家' },
      { rank: 2, score: 0, state: 1, name: '' },
      { rank: 4, score: -5 },
    ]),
} satisfies Scenes
