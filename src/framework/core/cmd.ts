import type { PlazaParam } from '../states/plaza-state'
import type { ReplayParam } from '../states/replaying-state'

/** The place in this list is the command's number in `CMD`, so add new names at the end. */
const names = [
  'Reconnect',
  'PlazaLogin',
  'WaitForRoom',
  'ExitRoom',
  'EnterRoom',
  'QueryScore',
  'CompleteShare',
  'ModifyProfile',
  'BuyItem',
  'UseItem',
  'LoginMyBank',
  'WithdrawMoney',
  'DepositMoney',
  'CreateTeam',
  'InviteToTeam',
  'ChangeStateInTeam',
  'TeamEnterRoom',
  'ChooseTeamRoom',
  'QuitTeam',
  'AnswerTeamInvite',
  'JoinTeam',
  'QueryTeam',
  'KickoutTeamMember',
  'Equip',
  'UnEquip',
  'QueryCreateBox',
  'QueryJoinBox',
  'CreateBox',
  'JoinBox',
  'SitDown',
  'Dismiss',
  'CheckPlazaStatus',
  'MatchTable',
  'MatchCancel',
  'ContinuePlay',
  'AnswerContinue',
  'ClearNegScore',
  'QuerySystemTime',
  'UserAssetBankWithdraw',
  'UserAssetBankDeposit',
  'UserAssetBankGetBalance',
  'UseProp',
  'EnterReplay',
  'ExitReplay',
  'FrameGameMetaData',
  'QueryOwnTeam',
] as const

type Name = (typeof names)[number]

interface Assets {
  assetType?: number
  amount?: number
}

/** The data of each command. A command that isn't listed has none. */
interface Payloads {
  ExitRoom: [param?: PlazaParam]
  CompleteShare: [questId: number]
  /** The keys are the ids of the user's fields that change, the values are the new values of these fields. */
  ModifyProfile: [fields: Record<number, string | number>]
  BuyItem: [item: { id: number; count: number; payType: number }]
  UseItem: [itemId: number]
  WithdrawMoney: [amount: number]
  DepositMoney: [amount: number]
  InviteToTeam: [userId: number]
  ChangeStateInTeam: [state: number]
  TeamEnterRoom: [roomId: number]
  ChooseTeamRoom: [roomId: number]
  AnswerTeamInvite: [answer: { teamId: string; agree: boolean }]
  JoinTeam: [teamId: string]
  QueryTeam: [teamId: string]
  KickoutTeamMember: [userId: number]
  Equip: [place: { slotId: number; itemId: number }]
  UnEquip: [slotId: number]
  QueryCreateBox: [game: { gameId: number; categoryId?: number }]
  QueryJoinBox: [boxId: number]
  CheckPlazaStatus: [state: number]
  AnswerContinue: [answer: { target: number; agree: boolean }]
  UserAssetBankWithdraw: [assets?: Assets]
  UserAssetBankDeposit: [assets?: Assets]
  UserAssetBankGetBalance: [assets?: Assets]
  UseProp: [item: { itemId: number }]
  EnterReplay: [replay: ReplayParam]
  FrameGameMetaData: [data: ReadonlyMap<string, string | number>]
}

/** The arguments that the handler of each command takes. */
export type Commands = { [Each in Name as `CMD.${Each}`]: Each extends keyof Payloads ? Payloads[Each] : [] }
export type Command = keyof Commands

/**
 * The commands that the app's state and the connections to lobby and room handle. A command is never sent on the bus.
 */
export const CMD = Object.fromEntries(names.map((name, index) => [name, `_cmd${index + 1}` as string])) as {
  readonly [Each in Name]: `CMD.${Each}`
}
