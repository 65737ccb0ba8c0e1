/*
 * Fills the profile's data page from the player models and wires its buttons. The component keeps
 * no copy of the values: `onUiLoad` reads them afresh and writes the whole page, and
 * `registEvents` runs that same method again on four events, so it has to stay repeatable. The
 * buttons write nothing to the page. They hand over to other windows, the shop, a URL jump or the
 * clipboard, and a change made there reaches the page through one of the events.
 */
import { define } from '../../../framework/core/define'
import { EVT } from '../../../framework/core/evt'
import { formatMoney } from '../../../framework/core/texts'
import { mySelf } from '../../../framework/managers/my-self'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { toast } from '../../../framework/ui/tell'
import { theMyself } from '../../../net/lobby/model/plaza-user'
import { UiButton } from '../../../platform/ui/button'
import { TOVI } from '../../../sdk/core/service'
import { SlotsId } from '../../../shell/common/app-constants'
import { Trace } from '../../../shell/report/trace'
import { UrlJumper } from '../../../shell/start/url-jumper'
import { OpenDataContextMgr } from '../../common/open-data-context-mgr'
import { SelfHeadComp } from '../dress-up/self-head-comp'
import { HonoraryTitleComp } from '../titles/honorary-title-comp'
import { HonoraryTitleRuleComp } from '../titles/honorary-title-rule-comp'
import { AristocratBtn } from '../vip/aristocrat-btn'
import { AristocratModule } from '../vip/aristocrat-module'
import { PROFILE_PACKS } from './packs'
import { UserFaceComp } from './user-face-comp'

/**
 * Passed to click logging for the aristocrat button. The page itself doesn't display it.
 */
const SCENE = '个人信息'
const WINDOW = { isModal: true, onlyOne: true }

/** The profile's first page: the player's name and picture, his balances, and how many hands he has played and won. */
export class UserInfoDataComp extends FuiComp {
  static readonly PACKS = PROFILE_PACKS
  static readonly MAIN_PACK = 'userInfo'
  static readonly MAIN_NAME = 'UserInfoDataCompt'
  /**
   * As a getter it reads the imported classes on access and not while this module is evaluated,
   * which matters if imports form a cycle. The spread comes first, so an entry below it with the
   * same URL would win.
   */
  static get COMP_LINKS() {
    return {
      ...SelfHeadComp.COMP_LINKS,
      'ui://userInfo/AristocratWay': AristocratBtn,
      'ui://honorary/HonoraryTitleComp': HonoraryTitleComp,
    }
  }

  /**
   * The text fields aren't among these parts, because `onUiLoad` reaches them by name through
   * `setText`.
   */
  private readonly ui = this.parts({
    head: SelfHeadComp,
    label_mask: UiButton,
    btn_change: UiButton,
    btn_copy: UiButton,
    btn_hpbean: UiButton,
    btn_zb: UiButton,
    btn_ticket: UiButton,
    btn_aristocrat: AristocratBtn,
    btn_honorary: UiButton,
    honorary_title_comp: HonoraryTitleComp,
  })

  protected override bindUi(): void {
    const { ui } = this
    for (const button of [ui.label_mask, ui.btn_change]) button.onClick(() => UserFaceComp.mountOrTell(false, WINDOW))
    ui.btn_copy.onClick(copyAccount)
    ui.btn_hpbean.onClick(() => AppEmbedModule.instance.openShop('hpbean'))
    ui.btn_zb.onClick(() => AppEmbedModule.instance.openShop('zb'))
    ui.btn_ticket.onClick(() => UrlJumper.jump('qzgame://goto_freewelfare?welfareType=prize'))
    ui.btn_honorary.onClick(() => HonoraryTitleRuleComp.mountOrTell(false, WINDOW))
    ui.btn_aristocrat.logClick(SCENE, () => Trace.logClickHallButton(SCENE, '贵族标志'))
  }

  /** Fills the page again whenever the player's data change, for example by a purchase in the shop. */
  protected override registEvents(): void {
    const changes = [EVT.UpdatePlazaUser, EVT.EquipSlotUpdate, EVT.UpdateAristocratInfo, EVT.UserGameProfileUpdate]
    // `onUiLoad` is handed over unbound, so it relies on `listen` to call it on this component.
    for (const event of changes) this.listen(event, this.onUiLoad)
  }

  protected override onUiLoad(): void {
    const { head, btn_aristocrat, honorary_title_comp } = this.ui
    const game = mySelf.findUserGameInfo(define.GameId)
    // A player without a record for this game counts as having 0 wins and 0 rounds.
    const won = game?.getWinRound() ?? 0
    // Fled rounds count as played, so they lower the win rate: 30 won, 50 lost, 15 drawn and 5
    // fled make 100 rounds and "30.00%". With 0 rounds the rate is a fixed "0%", since 0 / 0 would
    // show as "NaN%".
    const rounds = game ? won + game.getLostRound() + game.getDrawRound() + game.getFleeRound() : 0
    const texts = {
      txt_nickname: mySelf.name,
      txt_account: `账号:${mySelf.UID}`,
      txt_hpbean: formatMoney(mySelf.happybean),
      txt_zb: formatMoney(mySelf.zb),
      txt_wealth: formatMoney(mySelf.wealth),
      txt_ticket: formatMoney(mySelf.ticket),
      txt_charm: theMyself.getCharm(),
      txt_match_num: rounds,
      txt_win_rate: rounds ? `${((won / rounds) * 100).toFixed(2)}%` : '0%',
    }
    // The keys of `texts` are the names of the text fields, so a new entry there is enough to fill
    // another field.
    for (const [name, text] of Object.entries(texts)) this.setText(name, text)
    head.wear(mySelf.getItemIdBySlot(SlotsId.HEAD_SLOT))
    honorary_title_comp.showHonoraryTitle(mySelf.score)
    btn_aristocrat.grayed = AristocratModule.instance.getMyAristocratInfo()?.isFrozen ?? false
  }
}

/**
 * Privacy consent has to come before the clipboard call. Without it the function ends with no
 * message. It copies the bare UID, without the prefix that the page shows.
 */
async function copyAccount(): Promise<void> {
  if (!(await OpenDataContextMgr.instance.ensurePrivacyAuthorized())) return
  const isCopied = await TOVI.Service.instance().copyToClipboard(String(mySelf.UID))
  toast(isCopied ? '复制成功!' : '复制失败，请手动复制')
}
