import { mvc } from '../../net/core/mvc'
import { gDef } from '../../net/defs/g-def'
import type { PlazaSession } from '../../net/lobby/plaza-session'
import { CMD } from '../core/cmd'
import { define } from '../core/define'
import { EVT } from '../core/evt'
import { late } from '../core/late'

type Requests = { readonly [command: string]: (session: PlazaSession, data: never) => void }

interface Assets {
  assetType?: number
  amount?: number
}

const BEANS = gDef.ASSET_TYPE_HAPPYBEAN

/** The lobby's bank has one password for all players of the app, which the operator configures. Never log it. */
export const bankPassword = (): string => String(late.configMgr.getConfig('global.bankPassword') ?? '')

/** What each command asks of the lobby. */
export const requests: Requests = {
  [CMD.CompleteShare]: (session, questId: number) => session.sendShareWeixin(questId),
  [CMD.ModifyProfile]: (session, fields: Record<number, string | number>) => session.sendModifyProfile(fields),
  [CMD.QueryScore]: (session) => session.sendQueryUserScore(define.GameId),
  [CMD.QuerySystemTime]: (session) => session.getSystemTime(),

  [CMD.LoginMyBank](session) {
    const password = bankPassword()
    if (password) session.sendLoginBank(password, 0)
    else mvc.send(EVT.LoginBankFail, -1)
  },
  [CMD.WithdrawMoney](session, amount: number) {
    const password = bankPassword()
    if (password) session.sendWithdrawWealth(password, amount, 0)
    else mvc.send(EVT.WithdrawMoneyFail, -1)
  },
  [CMD.DepositMoney]: (session, amount: number) => session.sendDepositWealth(amount),
  [CMD.UserAssetBankGetBalance]: (session, data?: Assets) =>
    session.sendUserAssetBankGetBalance(data?.assetType || BEANS),
  [CMD.UserAssetBankDeposit]: (session, data?: Assets) =>
    session.sendUserAssetBankDeposit(data?.assetType || BEANS, data?.amount || 0),
  [CMD.UserAssetBankWithdraw]: (session, data?: Assets) =>
    session.sendUserAssetBankWithdraw(data?.assetType || BEANS, data?.amount || 0),

  [CMD.BuyItem]: (session, data: { id: number; count: number; payType: number }) =>
    session.sendBuyMallItem(data.id, data.count, data.payType),
  [CMD.UseItem]: (session, itemId: number) => session.sendUseItem(itemId, define.GameId),
  [CMD.Equip]: (session, data: { slotId: number; itemId: number }) =>
    session.sendEquipSlotEquip(data.slotId, data.itemId),
  [CMD.UnEquip]: (session, slotId: number) => session.sendEquipSlotUnwield(slotId),

  [CMD.CreateTeam]: (session) => session.createPlazaTeam(define.GameId, 2),
  [CMD.JoinTeam]: (session, teamId: string) => session.joinPlazaTeam(teamId),
  [CMD.QueryTeam]: (session, teamId: string) => session.sendQueryTeamInfo(teamId),
  [CMD.QueryOwnTeam]: (session) => session.queryTeamInfo(),
  [CMD.InviteToTeam]: (session, id: number) => session.invitePlazaTeam(id),
  [CMD.AnswerTeamInvite]: (session, data: { teamId: string; agree: boolean }) =>
    session.invitePlazaTeamAnswer(data.teamId, data.agree),
  [CMD.ChangeStateInTeam]: (session, state: number) => session.changePlazaTeamStatus(state),
  [CMD.TeamEnterRoom]: (session, roomId: number) => session.plazaTeamChoiceRoom(roomId),
  [CMD.ChooseTeamRoom]: (session, roomId: number) => session.plazaTeamChoiceRoom(roomId),
  [CMD.KickoutTeamMember]: (session, userId: number) => session.kickoutPlazaTeam(userId),
  [CMD.QuitTeam]: (session) => session.quitPlazaTeam(),

  [CMD.QueryCreateBox]: (session, data: { gameId: number; categoryId?: number }) =>
    session.sendCreateBox(data.gameId, data.categoryId),
  [CMD.QueryJoinBox]: (session, boxId: number) => session.sendJoinBox(0, boxId),
}
