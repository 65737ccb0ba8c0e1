/*
 * Records hands on the server side and opens them in the replay, at a chosen step or at the end,
 * or lists them for browsing and searching. `at` and `ending` hand back or use a replay scene
 * whose steps are in `replayData.allSteps`, and the scenes jump on from there. Data that is
 * changed for a picture is changed before the jump that shows it.
 */
import { recordHands } from '../../server/table/test-recordings'
import { opcodes as op } from '../../src/game218/client/global-def'
import { takerOver } from '../../src/game218/replay/snapshots'
import { addRecording, openList, openReplay, search } from '../support/watching'
import type { World } from '../support/world'
import type { Scenes } from './scene'

async function at(world: World, kind: Parameters<typeof recordHands>[0], step: number, hand = 3) {
  // Takes the last of the recorded hands, so `hand` says how many are recorded up to the one
  // shown.
  const scene = await openReplay(world, recordHands(kind, hand).at(-1)!.recording)
  scene.JumpToStep(scene.replayData.allSteps.at(step)!.uIdx)
  return scene
}

async function ending(world: World, isWin: boolean) {
  // Relies on eight hands holding both a win and a loss for seat 0; otherwise nothing is found and
  // the scene fails.
  const { recording } = recordHands('doubling', 8).find(({ isWinner }) => isWinner[0] === isWin)!
  const scene = await openReplay(world, recording)
  scene.JumpToStep(scene.replayData.allSteps.length - 1)
}

async function list(world: World) {
  // Two hands of each of three kinds are added before the list opens.
  for (const kind of ['classic', 'eight wilds', 'unshuffled'] as const)
    for (const { recording } of recordHands(kind, 2)) addRecording(world, recording)
  await openList(world)
}

export default {
  opening: (world) => at(world, 'classic', 0),
  'eight-wilds': (world) => at(world, 'eight wilds', 0),
  playing: (world) => at(world, 'doubling', 12),
  async bomb(world) {
    const scene = await at(world, 'unshuffled', 1)
    // The opcode is tested first, so `outCard` is read only on steps that play cards.
    const bomb = scene.replayData.allSteps.find((step) => step.opCode === op.SUB_S_OUT_CARD && step.outCard.type === 9)
    scene.JumpToStep(bomb!.uIdx)
    await world.run(600)
    return 'now'
  },
  async 'take-over'(world) {
    const scene = await at(world, 'classic', 1, 1)
    const { replayData } = scene
    // Compared with null and not by truth, so a result of 0 also counts.
    scene.JumpToStep(replayData.allSteps.findIndex((step) => takerOver(replayData, step) !== null))
  },
  won: (world) => ending(world, true),
  lost: (world) => ending(world, false),
  async crowded(world) {
    const scene = await at(world, 'classic', 1)
    const [first, end] = [scene.replayData.allSteps[20]!, scene.replayData.allSteps.at(-1)!]
    const score = [-12345678, 24000, -12345, 128000000]
    // The last step borrows the cards of step 20, so the players still show hands beside the long
    // scores and the many bombs.
    Object.assign(end, { score, endState: [4, 5, 2, 1], bombTimes: 256, handCardsVo: first.handCardsVo })
    for (const view of [0, 1, 2, 3]) scene.setText(`comp_player_${view}.txt_nickname`, '一个名字特别...')
    scene.setPage('bombs', 1)
    // The jump comes last, since it is what brings the changed step on screen.
    scene.JumpToStep(end.uIdx)
  },
  async info(world) {
    await at(world, 'doubling', 30)
    await world.screen.press('btn_replayInfo')
  },
  list,
  'empty-list': openList,
  async search(world) {
    await list(world)
    // This is the imported function; the method of the same name does not hide it here.
    await search(world, '5f0c81d27a9e4b36a1c4e88210b7')
  },
} satisfies Scenes
