import type { PlazaParam } from '../states/plaza-state'
import type { ReplayParam } from '../states/replaying-state'

/** The order fixes the values: a new name goes to the end. */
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

/** What comes with each command; one that isn't named here comes alone. */
interface Payloads {
  ExitRoom: [param?: PlazaParam]
  CompleteShare: [questId: number]
  /** New values by the ids of the user's attributes. */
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

/** Each command with what its handler takes. */
export type Commands = { [Each in Name as `CMD.${Each}`]: Each extends keyof Payloads ? Payloads[Each] : [] }
export type Command = keyof Commands

/**
 * What the app logic and the holders of the sessions are told to do; never sent on the bus. The types know each by its
 * name.
 */
export const CMD = Object.fromEntries(names.map((name, index) => [name, `_cmd${index + 1}` as string])) as {
  readonly [Each in Name]: `CMD.${Each}`
}
