import type { AristocratInfo, AristocratLevelData } from '../../net/defs/user-def'
import type { IpReportEntry } from '../../net/room/info-handlers'
import type { MallItemResData, PurchaseOption } from '../services/mall-types'
import type { PopupScene } from '../services/popup-service'
import type { ReplayContext } from '../services/replay-service'
import type { PlazaParam } from '../states/plaza-state'
import type { GameStateCode } from './enums'

export interface GameStateChange {
  code: GameStateCode
  data?: PlazaParam
  uisilence?: boolean
  waitingText?: string
  /** Whether the number in `waitingText` counts up, once a second. */
  increase?: boolean
  cancleCall?: () => void
  gameId?: number
  replayCtx?: ReplayContext
}

/**
 * The lobby's answer to a request to the asset bank, in which the player can store currencies. An `error` of 0 means
 * success.
 */
export interface BankAnswer {
  error: number
  msg: string
}

/** The data of each event in `EVT`. An event that isn't listed has none. */
export interface EventPayloads {
  GameStateChange: GameStateChange
  GameConfigLoadFail: unknown
  LoginError: string
  GamePkgLoadResult: boolean
  QuestUpdated: number
  QuestGetRewardSuc: { quest_id: number; success: boolean; data: unknown }
  QBoxJoinFail: number
  /** The ids of the fields that have changed. */
  UpdatePlazaUser: number[]
  /** The item's id. */
  UpdateUserItem: number
  UserGameProfileUpdate: unknown
  GetFloatMsg: { msgType: number; flag: number; strMsg: string }
  RecvNewLetter: { id: number; type: number; sender: string; title: string }
  RecvUnreadLetters: { sysMailCount: number; userMailCount: number }
  LoginBankSuc: number
  LoginBankFail: number
  WithdrawMoneyFail: number
  BuyItemFail: number
  UseItemSuc: number
  UseItemFail: { result: number; itemId: number }
  SitDownFail: string
  TeamCreateFail: number
  TeamJoinFail: number
  TeamInfoUpdate: unknown
  TeamMemberUpdate: unknown
  TeamMemberQuit: number
  TeamMemberStateChange: unknown
  EquipSlotUpdate: number
  CheckInTeam: number
  TeamCheckOver: number
  /** False when the room could not be entered. */
  RoomInited: boolean
  RoomChanging: number
  /** The id of an uploaded player picture that has just been downloaded. */
  SetPlayerAvatar: string
  MatchTableInLine: number
  BeKickedoutOfRoom: number
  MallExchangeSuc: { options: PurchaseOption | undefined; res?: MallItemResData }
  MallExchangeFail: { code: number; msg?: string }
  LaunchWithQuery: Record<string, string>
  TeamPlayContinue: number
  /** Whether the other player of the team agrees to play on. */
  TeamPlayContinueAnswer: boolean
  SyncCustomData: { data: string; topic: string }
  SyncSystemTime: number
  UserAssetBankBalanceResponse: BankAnswer & { data: number }
  UserAssetBankDepositResponse: BankAnswer
  UserAssetBankWithdrawResponse: BankAnswer
  UpdateAristocratInfo: { schemeId: number; givepkgIdList: string; aristocratInfo: AristocratInfo }
  UpdateAristocratLevelData: { schemeId: number; aristocratLevelData: AristocratLevelData }
  ReplayStarted: { gameId: number; uuid?: string }
  ReplayEnded: { gameId: number }
  ReplayEnterFailed: { gameId: number; replayId?: string; reason: unknown }
  InfoIPReport: IpReportEntry[]
  PopupFlowFinished: { scene: PopupScene }
}
