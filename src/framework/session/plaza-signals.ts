/*
 * Translates what the lobby reports into changes of shared models such as `mySelf` and `mailMgr`,
 * and into `mvc` events. Handlers that change a model do so before they send the event, so its
 * listeners can already read the new value. The bank and team handlers also get the session,
 * because some answers lead to a further request. The news handlers get a `Lifetime`, because some
 * of their events are sent later. All groups are spread into one object, so a signal listed in two
 * groups would keep only the later handler.
 */
import { type EventWith, mvc } from '../../net/core/mvc'
import type { AristocratInfo, AristocratLevelData } from '../../net/defs/user-def'
import { theMyself } from '../../net/lobby/model/plaza-user'
import type { PlazaSession } from '../../net/lobby/plaza-session'
import type { Listener } from '../../platform/base/emitter'
import { EItemUseErr, ETeamOpeRes, SIG } from '../core/define'
import { EVT } from '../core/evt'
import type { BankAnswer } from '../core/evt-payloads'
import { laterSingletons } from '../core/later-singletons'
import { logger } from '../core/logger'
import { mailMgr } from '../managers/mail-mgr'
import { mySelf } from '../managers/my-self'
import { questMgr } from '../managers/quest-mgr'
import { toast } from '../ui/tell'
import { type Lifetime, type Signals, tell } from './lifetime'
import { bankPassword } from './plaza-commands'

/** Gives a listener for a result code: sends `success` for 0, and `failure` with any other code. */
const result =
  (success: EventWith<undefined>, failure: EventWith<number>): Listener =>
  (code: number) =>
    code === 0 ? mvc.send(success) : mvc.send(failure, code)

/**
 * Shows one of two fixed texts and sends no event. Every code other than 0 gives the same failure
 * text.
 */
const toastResult =
  (success: string, failure: string): Listener =>
  (code: number) =>
    toast(code === 0 ? success : failure)

/**
 * Sends the same event for success and failure, so its listeners must look at `error` themselves.
 */
const assetResult =
  (event: EventWith<BankAnswer>): Listener =>
  (error: number, msg: string) =>
    mvc.send(event, { error, msg })

/**
 * Gives an empty object if the text isn't valid JSON, if it is `null`, or if it has no `labels`.
 * For example, `{"labels":{"a":1}}` gives `{a: 1}`, and `{}` gives `{}`.
 */
function labelsOf(text: string): Record<string, unknown> {
  try {
    return JSON.parse(text)?.labels ?? {}
  } catch {
    return {}
  }
}

const userSignals: Signals = {
  [SIG.sigUserCreate]: () => mySelf.init(),
  [SIG.sigUserUpdate]: (fields: number[]) => mySelf.updateUser(fields),
  [SIG.sigItem]: tell(EVT.UpdateUserItem),
  [SIG.sigBuyMall]: result(EVT.BuyItemSuc, EVT.BuyItemFail),
  [SIG.sigItemUse](result: number, itemId: number) {
    if (result === EItemUseErr.success) mvc.send(EVT.UseItemSuc, itemId)
    else mvc.send(EVT.UseItemFail, { result, itemId })
  },
  [SIG.sigUserThousandFaces](text: string) {
    // Replaces the whole tag, so a text without labels also clears the labels of an earlier one.
    mySelf.tag = labelsOf(text)
  },
  [SIG.sigUserQueryGameProfile]: tell(EVT.UserGameProfileUpdate),
  [SIG.sigEquipSlotEquip]: toastResult('装备成功', '装备失败'),
  [SIG.sigEquipSlotUnwield]: toastResult('卸下成功', '卸下失败'),
  [SIG.sigEquipSlotUpdateSlots]: tell(EVT.EquipSlotUpdate),
  [SIG.sigUpdateAristocratInfo]: (schemeId: number, givepkgIdList: string, aristocratInfo: AristocratInfo) =>
    mvc.send(EVT.UpdateAristocratInfo, { schemeId, givepkgIdList, aristocratInfo }),
  [SIG.sigUpdateAristocratLevelData]: (schemeId: number, aristocratLevelData: AristocratLevelData) =>
    mvc.send(EVT.UpdateAristocratLevelData, { schemeId, aristocratLevelData }),
}

function bankSignals(session: PlazaSession): Signals {
  // Shared by two handlers below: the login follows either the check that finds a password already
  // set, or the successful setting of a new one. Without a password at hand, nothing is sent.
  const login = () => {
    const password = bankPassword()
    if (password) session.sendLoginBank(password, 0)
  }
  return {
    [SIG.sigCheckBankPassInit](isInitialised: boolean) {
      if (isInitialised) login()
      else if (bankPassword()) session.sendInitBankPass(bankPassword())
    },
    [SIG.sigInitBankPass]: (code: number) => code === 0 && login(),
    [SIG.sigLoginBank](code: number, amount: number) {
      if (code !== 0) return mvc.send(EVT.LoginBankFail, code)
      mySelf.wealthInBank = amount
      mvc.send(EVT.LoginBankSuc, amount)
    },
    [SIG.sigBankWithdraw]: result(EVT.WithdrawMoneySuc, EVT.WithdrawMoneyFail),
    [SIG.sigUserAssetBankGetBalance]: (error: number, msg: string, _assetType: number, data: number) =>
      mvc.send(EVT.UserAssetBankBalanceResponse, { error, msg, data }),
    [SIG.sigUserAssetBankDeposit]: assetResult(EVT.UserAssetBankDepositResponse),
    [SIG.sigUserAssetBankWithdraw]: assetResult(EVT.UserAssetBankWithdrawResponse),
  }
}

const newsSignals = (life: Lifetime): Signals => ({
  [SIG.sigMailNewLetter](id: number, type: number, sender: string, title: string) {
    const letter = { id, type, sender, title }
    // The event waits until the mails are fetched again, so its listeners find the refreshed
    // mails. If the fetch fails, only a warning is logged and no event is sent.
    mailMgr.fetch().then(
      life.guard(() => mvc.send(EVT.RecvNewLetter, letter)),
      (error: unknown) => logger.warn('[gs->plaza] 刷新邮件失败', error),
    )
  },
  [SIG.sigMailUnread](sysMailCount: number, userMailCount: number) {
    // The manager gets one total, while the event keeps the counts apart: 2 system mails and 3
    // user mails are stored as 5.
    mailMgr.setUnReadCnt(sysMailCount + userMailCount)
    mvc.send(EVT.RecvUnreadLetters, { sysMailCount, userMailCount })
  },
  [SIG.sigPlazaMessage]: (msgType: number, flag: number, strMsg: string) =>
    mvc.send(EVT.GetFloatMsg, { msgType, flag, strMsg }),
  [SIG.sigPlazaConfigSysMsg]: () => mvc.send(EVT.GetSystemMsg),
  [SIG.sigSystemSync]: tell(EVT.SyncSystemTime),
  [SIG.sigSyncCustomData]: (data: string, topic: string) => mvc.send(EVT.SyncCustomData, { data, topic }),
  [SIG.sigQuestCreateProgress]: () => life.after(500, () => mvc.send(EVT.QuestCreated)),
  [SIG.sigQuestUpdateProgress](questId: number) {
    const send = () => mvc.send(EVT.QuestUpdated, questId)
    // A quest already known as rewarded is reported at once. Any other is reported after 300
    // milliseconds, including one that `getQuest` doesn't find.
    if (questMgr.getQuest(questId)?.rewarded) send()
    else life.after(300, send)
  },
})

export const IN_TEAM = '组队失败，已在队伍中'
export const OUT_OF_TEAM = '您已不在队伍中'
const DISMISSED = '队伍已解散'

/**
 * Texts for particular failures. A code that isn't listed here gets the general text '组队失败'.
 */
const TEAM_FAILURES: Record<number, string> = {
  [ETeamOpeRes.InTeam]: IN_TEAM,
  [ETeamOpeRes.Full]: '组队失败，队伍已满',
  [ETeamOpeRes.InviteExpire]: '组队失败，邀请过期',
  [ETeamOpeRes.CtrlFail]: '组队失败，锁队伍信息失败',
  [ETeamOpeRes.TeamModeNotMatch]: '组队失败，队伍模式不匹配',
}

const teamSignals = (session: PlazaSession): Signals => ({
  [SIG.sigCreatePlazaTeam]: result(EVT.TeamCreateSuc, EVT.TeamCreateFail),
  [SIG.sigJoinPlazaTeam]: result(EVT.TeamJoinSuc, EVT.TeamJoinFail),
  [SIG.sigInvitePlazaTeamAnswer](code: number) {
    // Being in a team already counts as success if it is the team of the invitation. With
    // `invitedTo` 7, a player in team 7 has joined, but a player in team 9 gets the failure text
    // and event.
    const isInIt =
      code === ETeamOpeRes.InTeam && theMyself.getTeam()?.getTeamId() === laterSingletons.plazaCtrl.invitedTo
    if (code === ETeamOpeRes.Success || isInIt) return mvc.send(EVT.TeamAnswerJoin)
    toast(TEAM_FAILURES[code] ?? '组队失败')
    mvc.send(EVT.TeamAnswerFail)
  },
  [SIG.sigPlazaTeamInfo]: (team: unknown) => team && mvc.send(EVT.TeamInfoUpdate),
  /**
   * The lobby's answer when the app has asked for the player's team. If `team` is missing although the app still has
   * the data of a team, the player has lost his team while the connection was lost.
   */
  [SIG.sigUserQueryPlazaTeamInfo](team: unknown) {
    if (team) return mvc.send(EVT.TeamInfoUpdate)
    // Neither the lobby nor the app has a team, so there is nothing to clear or tell.
    if (!theMyself.getTeam()) return
    // Captaincy is read before `clearTeam`, while the team's data is still there.
    toast(mySelf.isCaptain ? DISMISSED : OUT_OF_TEAM)
    theMyself.clearTeam()
    mvc.send(EVT.TeamDismiss)
  },
  [SIG.sigPlazaTeamMemberCreate]: tell(EVT.TeamInfoUpdate),
  [SIG.sigPlazaTeamMemberUpdate]: tell(EVT.TeamMemberUpdate),
  [SIG.sigPlazaTeamMemberStatusChange]: () => mvc.send(EVT.TeamMemberStateChange),
  [SIG.sigPlazaTeamMemberQuit]: tell(EVT.TeamMemberQuit),
  [SIG.sigPlazaTeamDismiss]() {
    toast(DISMISSED)
    mvc.send(EVT.TeamDismiss)
  },
  // Being removed, the team's dismissal and the player's own successful exit all end in the same
  // event. Only the toast differs, and an exit by choice shows none.
  [SIG.sigPlazaTeamKickout]() {
    toast('已被请离队伍')
    mvc.send(EVT.TeamDismiss)
  },
  [SIG.sigPlazaTeamQuit]: (code: number) => code === 0 && mvc.send(EVT.TeamDismiss),
  // Choosing a room takes two steps: after a successful choice, the app asks to go there, and the
  // handler below enters the room whose id the lobby sends.
  [SIG.sigPlazaTeamChoiceRoom]: (code: number) =>
    code === 0 ? session.teamGotoRoom(0) : mvc.send(EVT.TeamRoomChooseFail),
  [SIG.sigPlazaTeamGotoRoom](roomId: number) {
    laterSingletons.plazaCtrl.enterRoom(roomId)
    laterSingletons.roomCtrl.teamRoomId = roomId
    mvc.send(EVT.TeamChooseRoomSuc)
  },
  [SIG.sigUserPlazaTeamGoToRoom]: (code: number) => code !== 0 && toast(`EPlazaTeamGoToRoomResult_${code}`),
})

/** Listeners for all that the lobby reports while the player is logged in. */
export const plazaSignals = (session: PlazaSession, life: Lifetime): Signals => ({
  ...userSignals,
  ...bankSignals(session),
  ...newsSignals(life),
  ...teamSignals(session),
})
