/*
 * Opens the longest of 40 recorded hands as a replay and puts its number of steps and a jump on
 * `window` for the bench to call.
 */
import { recordHands } from '../server/table/test-recordings'
import { openReplay } from '../tests/support/watching'
import { hallOnPage } from './world-page'

const world = await hallOnPage()
const hands = recordHands('classic', 40).map(({ recording }) => recording)
const longest = hands.reduce((a, b) => (b.messages.length > a.messages.length ? b : a))
const scene = await openReplay(world, longest)

Object.assign(window, {
  steps: scene.replayData.allSteps.length,
  /** Jumps to a step and waits until its frame is drawn. */
  async jump(step: number): Promise<void> {
    await new Promise(requestAnimationFrame)
    scene.JumpToStep(step)
    world.clock.advance(16)
    // The code above still runs before this frame is painted, so the timeout normally comes after
    // the painting.
    await new Promise((done) => setTimeout(done))
  },
})
