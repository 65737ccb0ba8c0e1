import type { Chair, opcodes, View } from '../client/global-def'
import type { CardVO } from '../rules/card-def'
import type { OutCardType } from '../rules/out-card-type'
import type { ReplayDurable } from './replay-durable'

// What is made of a recording's file. Nothing of it changes once the file is read.

/** How the multiplier of the bombs is shown. */
export enum EBoomDoubleType {
  None = 0,
  Add = 1,
  multiply = 2,
}

/** Why a score was cut or is marked. */
export enum EEndState {
  None = 0,
  WinLimit = 1,
  AutoPlay = 2,
  Bankrupt = 3,
  AutoPlayAndBankrupt = 4,
  AutoPlayAndWinLimit = 5,
}

/** By chair, each with its strongest card first. */
export type Hands = readonly (readonly CardVO[])[]

export interface OutCard {
  type: OutCardType
  keyCard: number
  /** As they were recorded. */
  cardsValue: number[]
  /** As they lie on the table. */
  cardsVo: CardVO[]
}

type Message<Name extends keyof typeof opcodes, Fields> = { opCode: (typeof opcodes)[Name] } & Fields

/** The table after a message. Ranks are by chair, 0 for who has not finished. */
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

/** What is shown at one time: the opening, a play, a pass or the end. */
export type ReplayStepSnapshot = ClosingMessage & {
  uIdx: number
  /** Who acts; -1 at the end. */
  curViewId: View
  /** By chair, in the step that follows the doubling; empty in all others. */
  doubleFlag: readonly number[]
  bombTimes: number
  /** Its trick and its place in that; -1 after the last trick of a recording that was cut short. */
  belongCycIdx: number
  cIdx: number
}

/** One trick. */
export interface ReplayCycleSnapshot {
  cycIdx: number
  steps: ReplayStepSnapshot[]
}

/** What the header of our servers' files says. */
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
  /** Seconds. */
  beginStamp: number
  endStamp: number
  mychairId: number
  currentRound: number
  /** Date and time as text, by the operator's calendar. */
  beginTime: string
  endTime: string
}

export interface ReplayData {
  /** Whose seat is at the bottom. */
  mainViewUId: number
  rgfHeader: RgfHeader
  fileInfo: FileInfo
  /** As it stands after the last record. */
  durable: ReplayDurable
  allSteps: ReplayStepSnapshot[]
  allCycles: ReplayCycleSnapshot[]
}

/** What players pass on to each other, to see the hand from the same seat. */
export const replayCode = ({ rgfHeader, mainViewUId, fileInfo }: ReplayData): string =>
  `${rgfHeader.uuid}_${mainViewUId}_${fileInfo.gameId}`
