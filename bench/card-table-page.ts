import { CardViewManager } from '../src/game218/client/card-view-manager'
import { machineWork } from '../src/platform/base/clock'
import { STAGE_EVENT, stage } from '../src/platform/engine/stage'
import { touchBegin, touchEnd, touchMove } from '../src/platform/ui/input'
import { StagedHand } from '../tests/support/staged-hand'
import { bareTable } from './card-table-bare'
import { BOMBS, FRAME, HAND, type Moment, type Moments, NEXT_HAND, slideAt } from './card-table-moments'
import { hallOnPage } from './world-page'

const nextFrame = () => new Promise<number>(requestAnimationFrame)

/** The app's table, in a world whose clock moves on by one frame at a time. */
async function realTable(): Promise<Moments> {
  const world = await hallOnPage()
  // The table prepares the hand while it waits for the other players, so the page must draw the frames of this wait.
  const waitForPage = () => machineWork(nextFrame())
  stage.on(STAGE_EVENT.draw, waitForPage)
  const staged = await StagedHand.sitDown(world)
  await world.run(200)
  stage.off(STAGE_EVENT.draw, waitForPage)
  let isStaged = false
  const moment = (act: (frame: number) => void) => (frame: number) => {
    act(frame)
    world.clock.advance(FRAME)
  }
  const bomb = (cards: string) =>
    moment((frame) => {
      if (frame > 0) return
      staged.announceBomb()
      staged.play(0, cards)
    })
  return {
    // The deal has already been sent and begins by itself.
    deal: moment(() => {}),
    slide: moment((frame) => {
      const { x, y, isLast } = slideAt(frame)
      ;(frame === 0 ? touchBegin : isLast ? touchEnd : touchMove)(1, x, y)
    }),
    'first bomb': bomb(BOMBS[0]),
    'next bomb': bomb(BOMBS[1]),
    tap: moment((frame) => {
      if (frame === 0) world.app.driver.press(staged.card('♠A'))
    }),
    'next deal': moment((frame) => {
      if (frame === 0) staged.deal({ hands: [NEXT_HAND, HAND, HAND, HAND] })
    }),
    rest() {
      // The slide has selected all cards, but nobody plays a bomb with all his cards selected.
      CardViewManager.inst.clearSelection()
      if (isStaged) staged.pass(1, 2, 3)
      else staged.deal({ hands: [HAND, HAND, HAND, HAND] })
      isStaged = true
      return world.run(3000)
    },
  }
}

const table = location.search === '?bare' ? bareTable() : await realTable()

Object.assign(window, {
  rest: table.rest,
  /** Does one frame of a moment and waits until it is drawn. */
  async step(moment: Moment, frame: number): Promise<void> {
    await nextFrame()
    table[moment](frame)
    await new Promise((done) => setTimeout(done))
  },
  /** Does all frames of a moment as fast as the page draws them. Gives the times between them. */
  async run(moment: Moment, frames: number): Promise<number[]> {
    const times = [await nextFrame()]
    for (let frame = 0; frame < frames; frame++) {
      table[moment](frame)
      times.push(await nextFrame())
    }
    return times.slice(1).map((time, frame) => time - times[frame]!)
  },
})
