import { GameShare, opcodes as op, type View } from '../client/global-def'
import {
  EBoomDoubleType,
  type ReplayCycleSnapshot,
  type ReplayData,
  type ReplayMessage,
  type ReplayStepSnapshot,
} from './replay-data'
import type { ReplayDurable } from './replay-durable'

const NONE = -1

const displayTimes = (type: EBoomDoubleType, winTimes: number) =>
  type === EBoomDoubleType.Add ? winTimes + 1 : winTimes || 1

/**
 * Turns messages into steps. A new multiplier is recorded before the bomb that causes it, so the multiplier is kept
 * until the step of that bomb.
 */
export function recordStepSnapshots(messages: readonly ReplayMessage[], table: ReplayDurable): ReplayStepSnapshot[] {
  const steps: ReplayStepSnapshot[] = []
  let doubleFlag: number[] = []
  let bombTimes = 1
  let comingTimes = 1
  for (const message of messages) {
    if (message.opCode === op.SUB_S_UPDATE_BOMB_TIMES) {
      const type = table.boomDoubleType
      if (type !== EBoomDoubleType.None) comingTimes = displayTimes(type, message.winBombTimes)
    } else if (message.opCode === op.SUB_S_DOUBLE_OVER) doubleFlag = message.doubleFlag
    else {
      if (message.opCode === op.SUB_S_OUT_CARD) bombTimes = comingTimes
      const curViewId = message.opCode === op.SUB_S_GAME_END ? NONE : table.chairToView(message.curChairId)
      steps.push({ ...message, uIdx: steps.length, curViewId, doubleFlag, bombTimes, belongCycIdx: NONE, cIdx: NONE })
      doubleFlag = []
    }
  }
  return steps
}

const endsTrick = (step: ReplayStepSnapshot) =>
  step.opCode === op.SUB_S_PASS ? step.turnWinChairId === GameShare.INVALID_CHAIR_ID : step.opCode === op.SUB_S_GAME_END

/** Divides the steps into tricks, and sets `belongCycIdx` and `cIdx` of each step. */
export function recordCycleSnapshots(allSteps: readonly ReplayStepSnapshot[]): ReplayCycleSnapshot[] {
  const cycles: ReplayCycleSnapshot[] = []
  let first = 0
  for (const last of allSteps.filter(endsTrick)) {
    const steps = allSteps.slice(first, last.uIdx + 1)
    for (const [cIdx, step] of steps.entries()) Object.assign(step, { belongCycIdx: cycles.length, cIdx })
    cycles.push({ cycIdx: cycles.length, steps })
    first = last.uIdx + 1
  }
  return cycles
}

const trickBefore = ({ allCycles }: ReplayData, { belongCycIdx, cIdx }: ReplayStepSnapshot) =>
  allCycles[belongCycIdx]?.steps.slice(0, cIdx) ?? []

/** The plays and passes that lie on the table at a step. The last of them is the step itself. */
export const onTheTable = (data: ReplayData, step: ReplayStepSnapshot): ReplayStepSnapshot[] =>
  step.opCode === op.SUB_S_GAME_END ? [] : [...trickBefore(data, step).slice(-3), step]

/** The seat that leads next because its partner has won the trick with his last cards. Null at all other steps. */
export function takerOver(data: ReplayData, step: ReplayStepSnapshot): View | null {
  if (step.opCode !== op.SUB_S_PASS || !endsTrick(step)) return null
  const won = trickBefore(data, step).findLast((each) => each.opCode === op.SUB_S_OUT_CARD)
  if (!won || step.handCardsVo[won.curChairId]!.length > 0) return null
  const partner = data.durable.partnerOf(won.curChairId)
  return step.nextChairId === partner ? data.durable.chairToView(partner) : null
}

/** Whether the player at the bottom or his partner has finished first. */
export function isWon({ durable }: ReplayData, end: ReplayStepSnapshot): boolean {
  const main = durable.viewToChair(GameShare.MY_POS)
  return [main, durable.partnerOf(main)].some((chair) => end.rank[chair] === GameShare.USER_RANK_SATAES_FIRST)
}
