/*
 * Turns the app's commands into requests to the lobby. `PlazaCtrl` passes on a command with its
 * data, and the function listed here under that command calls the matching method of the session.
 * The functions keep no state and return no answer to the caller. Bank login and withdrawal need a
 * configured password, and without one they report failure on the bus instead of sending anything.
 */
import { mvc } from '../../net/core/mvc'
import { gDef } from '../../net/defs/g-def'
import type { PlazaSession } from '../../net/lobby/plaza-session'
import { CMD } from '../core/cmd'
import { define } from '../core/define'
import { EVT } from '../core/evt'
import { configMgr } from '../managers/config-mgr'
import type { Requests } from './session-state'

/**
 * Used when a command names no asset type. Because of `||`, a type of 0 counts as none, too.
 */
const BEANS = gDef.ASSET_TYPE_HAPPYBEAN

/** The lobby's bank has one password for all players of the app, which the operator configures. Never log it. */
export const bankPassword = (): string => String(configMgr.getConfig('global.bankPassword') ?? '')

/** For each command, the function that sends its request to the lobby. */
export const requests: Requests<PlazaSession> = {
  [CMD.CompleteShare]: (session, questId) => session.sendShareWeixin(questId),
  [CMD.ModifyProfile]: (session, fields) => session.sendModifyProfile(fields),
  [CMD.QueryScore]: (session) => session.sendQueryUserScore(define.GameId),
  [CMD.QuerySystemTime]: (session) => session.getSystemTime(),

  [CMD.LoginMyBank](session) {
    // An empty string means that no password is configured. The failure is then announced at once,
    // because no request goes out that the lobby could answer.
    const password = bankPassword()
    if (password) session.sendLoginBank(password, 0)
    else mvc.send(EVT.LoginBankFail, -1)
  },
  [CMD.WithdrawMoney](session, amount) {
    const password = bankPassword()
    if (password) session.sendWithdrawWealth(password, amount, 0)
    else mvc.send(EVT.WithdrawMoneyFail, -1)
  },
  // Unlike a withdrawal, a deposit needs no password.
  [CMD.DepositMoney]: (session, amount) => session.sendDepositWealth(amount),
  [CMD.UserAssetBankGetBalance]: (session, data) => session.sendUserAssetBankGetBalance(data?.assetType || BEANS),
  // Missing data doesn't stop the request: without `data`, it asks to deposit an amount of 0 of
  // the type `BEANS`.
  [CMD.UserAssetBankDeposit]: (session, data) =>
    session.sendUserAssetBankDeposit(data?.assetType || BEANS, data?.amount || 0),
  [CMD.UserAssetBankWithdraw]: (session, data) =>
    session.sendUserAssetBankWithdraw(data?.assetType || BEANS, data?.amount || 0),

  [CMD.BuyItem]: (session, data) => session.sendBuyMallItem(data.id, data.count, data.payType),
  [CMD.UseItem]: (session, itemId) => session.sendUseItem(itemId, define.GameId),
  [CMD.Equip]: (session, data) => session.sendEquipSlotEquip(data.slotId, data.itemId),
  [CMD.UnEquip]: (session, slotId) => session.sendEquipSlotUnwield(slotId),

  [CMD.CreateTeam]: (session) => session.createPlazaTeam(define.GameId, 2),
  [CMD.JoinTeam]: (session, teamId) => session.joinPlazaTeam(teamId),
  [CMD.QueryTeam]: (session, teamId) => session.sendQueryTeamInfo(teamId),
  [CMD.QueryOwnTeam]: (session) => session.queryTeamInfo(),
  [CMD.InviteToTeam]: (session, id) => session.invitePlazaTeam(id),
  [CMD.AnswerTeamInvite]: (session, data) => session.invitePlazaTeamAnswer(data.teamId, data.agree),
  [CMD.ChangeStateInTeam]: (session, state) => session.changePlazaTeamStatus(state),
  [CMD.TeamEnterRoom]: (session, roomId) => session.plazaTeamChoiceRoom(roomId),
  // Sends the same request as `TeamEnterRoom`. That only the captain may choose is checked in
  // `PlazaCtrl.chooseTeamRoom`, not here.
  [CMD.ChooseTeamRoom]: (session, roomId) => session.plazaTeamChoiceRoom(roomId),
  [CMD.KickoutTeamMember]: (session, userId) => session.kickoutPlazaTeam(userId),
  [CMD.QuitTeam]: (session) => session.quitPlazaTeam(),

  [CMD.QueryCreateBox]: (session, data) => session.sendCreateBox(data.gameId, data.categoryId),
  // May be sent more than once for one wish, because `PlazaCtrl.joinBox` repeats it after a new
  // login. `QueryCreateBox` isn't repeated.
  [CMD.QueryJoinBox]: (session, boxId) => session.sendJoinBox(0, boxId),
}
