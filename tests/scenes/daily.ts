/*
 * Leads the daily activities to the point where rewards are waiting, taken or used up. Progress is
 * given to the user first, then the activity is opened by name and its button pressed, since a
 * reward can be taken only once it has been earned.
 */
import { getActivity } from '../../src/framework/services/activity-service'
import { sitDown } from '../support/seated'
import type { World } from '../support/world'
import type { Scenes } from './scene'

const DAY = 86400000

async function open(world: World, name: string): Promise<void> {
  getActivity(name)?.show()
  await world.run(1000)
}

/**
 * The waits let the reward window appear before btn_ok is pressed, and close before the scene goes
 * on.
 */
async function take(world: World, button: string): Promise<void> {
  await world.screen.press(button)
  await world.run(3000)
  await world.screen.press('btn_ok')
  await world.run(2000)
}

/**
 * Stands for a session of 22.5 minutes, given in seconds as 1350, with three wins and ten hands.
 */
async function played(world: World): Promise<void> {
  world.user.playedFor(22.5 * 60)
  world.user.happened('win', undefined, 3)
  world.user.happened('hand', undefined, 10)
  await world.run(2000)
}

async function comer(world: World, tab: string): Promise<void> {
  await played(world)
  await open(world, 'ComerWelfare')
  await take(world, 'signin_item_1.btn_recive')
  // The first sign-in is taken before the day passes, so the tab shows the second day with the
  // first already collected.
  await world.sleepUntil(world.clock.now() + DAY)
  await world.screen.press(`btn_${tab}`)
}

export default {
  async lucky(world) {
    await open(world, 'LuckSign')
    await take(world, 'btn_sign')
  },
  async luckyRules(world) {
    await open(world, 'LuckSign')
    await world.screen.press('btn_help')
  },
  async luckyDone(world) {
    world.user.give(20201010)
    await open(world, 'LuckSign')
    await take(world, 'btn_all_tools')
  },
  async tasks(world) {
    await played(world)
    await open(world, 'Task')
    await take(world, 'btn_recive')
  },
  async stars(world) {
    for (const mark of [21801006, 21801007]) world.user.give(mark, 22)
    world.user.happened('second', undefined, 300)
    await world.run(500)
    await open(world, 'ActiveStar')
    await world.screen.press('btn_ok')
    await take(world, 'btn_recive_all')
    // Playing comes after everything was taken, so new progress arrives while the window is open.
    await played(world)
  },
  async ring(world) {
    world.user.happened('second', undefined, 200)
    await sitDown(world)
    await world.run(8000)
  },
  comerDays: (world) => comer(world, 'signin'),
  comerQuests: (world) => comer(world, 'task'),
  comerGifts: (world) => comer(world, 'gift'),
  async comerMoreGifts(world) {
    await comer(world, 'gift')
    await world.screen.press('btn_right')
  },
  async perks(world) {
    getActivity('NewVersionPerks')?.isActive()
    await open(world, 'NewVersionPerks')
    await take(world, 'comp_reward_1.button_get')
    await world.sleepUntil(world.clock.now() + DAY)
  },
} satisfies Scenes
