/*
 * Connects the rows of rules and the check boxes with the creation of a private room, and opens
 * the windows for joining a room and for past rooms. The rules chosen last time are put into the
 * rows on loading. From then on the controls themselves hold the choice, and `create` reads them
 * only when the button is clicked. It reports to the analytics, sends the request and then stores
 * the rules for the next room.
 */
import { logger } from '../../framework/core/logger'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { FuiComp } from '../../framework/ui/fui-comp'
import { mvc } from '../../net/core/mvc'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { tellFailedToOpen } from '../../shell/common/screens'
import { UIEvents } from '../../shell/common/ui-events'
import { EnterAction, EnterScene, makeEnterType, Trace } from '../../shell/report/trace'
import { GameTreeHelper } from '../rooms/game-tree-helper'
import { MAIN_GAME_ID } from '../rooms/node-props'
import { BoxAttribute218 } from './box-attribute-218'
import { BoxHistoryComp } from './box-history-comp'
import { BoxIpRuleComp } from './box-ip-rule-comp'
import { configDetail, optionText } from './box-options'
import { JoinBoxComp } from './join-box-comp'

/** The name under which the analytics know this page. */
const PAGE_NAME = '翻簇'
const WINDOW = { isModal: true, onlyOne: true }

/** The page on which a player sets up a private room, or goes on to join one. */
export class GameBoxEnterComp extends FuiComp {
  private readonly ui = this.parts({
    btn_return: UiButton,
    btn_Create: UiButton,
    btn_Join: UiButton,
    btn_Record: UiButton,
    btn_rule: UiButton,
    comp_game218: UiComponent,
    comp_Other: UiComponent,
  })

  getPageName(): string {
    return PAGE_NAME
  }

  notifyShown(fromScene = ''): void {
    Trace.logShowBox(fromScene, this.getPageName())
  }

  protected override onUiLoad(): void {
    const { ui } = this
    const rules = new BoxAttribute218(ui.comp_game218)
    const extras = new BoxIpRuleComp(ui.comp_Other)
    rules.getLocalization()
    // Takes the window's name when the button is wired and the error only if opening fails, so
    // both windows share one handler.
    const failed = (name: string) => (error: unknown) => tellFailedToOpen(name, error, '[GameBoxEnterComp]')
    ui.btn_Create.onClick(() => this.create(rules, extras))
    ui.btn_Join.onClick(() => JoinBoxComp.mountToRoot(false, WINDOW).catch(failed('JoinBoxComp')))
    ui.btn_Record.onClick(() => BoxHistoryComp.mountToRoot(false, WINDOW).catch(failed('BoxHistoryComp')))
    ui.btn_rule.onClick(() => AppEmbedModule.instance.showRuleByMode(0, MAIN_GAME_ID))
    // The page doesn't close itself; it only announces that the player wants to go back.
    ui.btn_return.onClick(() => mvc.send(UIEvents.RETURN_FROM_GAME_BOX))
  }

  /**
   * The destructuring runs the getters of `extras` once per click, so the three values match the
   * check boxes at that moment.
   */
  private create(rules: BoxAttribute218, { option, playWithJinGong, enableIpReport }: BoxIpRuleComp): void {
    const chosen = rules.readSelections()
    // With the first option in each row and the box for `playWithJinGong` ticked, this gives
    // "GameMode=0,cycleDissmissBox=6,promotionLevel=3,showCardsCount=27,tuoGuanTime=0,playWithJinGong=1".
    const text = optionText(chosen, playWithJinGong)
    logger.info('[GameBoxEnterComp] 创建包厢:', MAIN_GAME_ID, chosen.round, text, option, enableIpReport)
    // The last argument is the room's number, which is 0 here because the room doesn't exist yet.
    Trace.logEnterBox(configDetail(chosen), '创建', 0)
    const gameName = GameTreeHelper.getGameTreeNode(MAIN_GAME_ID)?.getName()
    Trace.logEnterGame(makeEnterType(EnterScene.Box, EnterAction.CreateRoom), MAIN_GAME_ID, gameName)
    // `chosen.round` must be passed on its own: outside the classic mode the text says
    // `cycleDissmissBox=0`, and the number of hands appears nowhere else in the request.
    plazaCtrl.createBox(MAIN_GAME_ID, chosen.round, text, undefined, undefined, true, option, enableIpReport)
    rules.setLocalization()
  }
}
