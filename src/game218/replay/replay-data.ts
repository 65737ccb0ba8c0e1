import type { Chair, opcodes, View } from '../client/global-def'
import type { CardVO } from '../rules/card-def'
import type { OutCardType } from '../rules/out-card-type'
import type { ReplayDurable } from './replay-durable'

// The types for the data of a recording. This data never changes after the recording was read.

/** How the multiplier for bombs is shown: not at all, as the recorded number plus 1, or as the recorded number. */
export enum EBoomDoubleType {
  None = 0,
  Add = 1,
  multiply = 2,
}

/** The remark beside a player's final score, such as the reason why the score was limited. */
export enum EEndState {
  None = 0,
  WinLimit = 1,
  AutoPlay = 2,
  Bankrupt = 3,
  AutoPlayAndBankrupt = 4,
  AutoPlayAndWinLimit = 5,
}

/** The four hands by chair, each with its strongest card first. */
export type Hands = readonly (readonly CardVO[])[]

export interface OutCard {
  type: OutCardType
  keyCard: number
  /** The card bytes as they were recorded. */
  cardsValue: number[]
  /** The cards in the order in which they lie on the table. */
  cardsVo: CardVO[]
}

type Message<Name extends keyof typeof opcodes, Fields> = { opCode: (typeof opcodes)[Name] } & Fields

/**
 * The state of the table after a recorded message. `rank` holds the place in which each player has finished, or 0 while
 * the player still has cards.
 */
interface Standing {
  handCardsVo: Hands
  rank: readonly number[]
}

export type ClosingMessage = Standing &
  (
    | Message<'SUB_S_GAME_PLAY', { curChairId: Chair }>
    | Message<'SUB_S_OUT_CARD', { curChairId: Chair; outCard: OutCard }>
    | Message<'SUB_S_PASS', { curChairId: Chair; nextChairId: Chair; turnWinChairId: Chair }>
    | Message<'SUB_S_GAME_END', { score: number[]; endState: EEndState[] }>
  )

export type ReplayMessage =
  | ClosingMessage
  | Message<'SUB_S_UPDATE_BOMB_TIMES', { winBombTimes: number }>
  | Message<'SUB_S_DOUBLE_OVER', { doubleFlag: number[] }>

/** One step of the replay: the opening, a play, a pass or the end. */
export type ReplayStepSnapshot = ClosingMessage & {
  uIdx: number
  /** The seat of the player who acts; -1 at the end. */
  curViewId: View
  /**
   * The choice of doubling of each chair. Only the first step after the players have chosen has this list; in all other
   * steps the list is empty.
   */
  doubleFlag: readonly number[]
  bombTimes: number
  /**
   * `belongCycIdx` is the index of the step's trick, `cIdx` the index of the step within this trick. Both are -1 if the
   * recording ends before the trick does.
   */
  belongCycIdx: number
  cIdx: number
}

/** The steps of one trick. */
export interface ReplayCycleSnapshot {
  cycIdx: number
  steps: ReplayStepSnapshot[]
}

/** What the header of a recording contains if our servers have written the file. */
export const RGF = { magic: 'rgf', headerSize: 68, version: 1 }

export interface RgfHeader {
  magic: string
  headerSize: number
  version: number
  uuid: string
  opt: number
  crc32: number
  gameVer: number
  reserved: number
}

export interface FileInfo {
  gameId: number
  roomId: number
  roomName: string
  scoreType: number
  tableId: number
  chairCount: number
  playerCount: number
  /** Both times are in seconds since 1970. */
  beginStamp: number
  endStamp: number
  mychairId: number
  currentRound: number
  /** `beginStamp` and `endStamp` as text, in China's time. */
  beginTime: string
  endTime: string
}

export interface ReplayData {
  /** The id of the player whose seat is at the bottom. */
  mainViewUId: number
  rgfHeader: RgfHeader
  fileInfo: FileInfo
  /** The table of the recorded hand, as it was at the end. */
  durable: ReplayDurable
  allSteps: ReplayStepSnapshot[]
  allCycles: ReplayCycleSnapshot[]
}

/**
 * The code by which players share a replay. The code names the hand, and the player from whose seat the hand is shown.
 */
export const replayCode = ({ rgfHeader, mainViewUId, fileInfo }: ReplayData): string =>
  `${rgfHeader.uuid}_${mainViewUId}_${fileInfo.gameId}`
