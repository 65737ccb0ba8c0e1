/*
 * Builds the welfare centre's window, which has one list of free coins and one of prizes. Each
 * event in `WELFARE_NEWS` runs a complete fill, which asks `WelfareCenterModule` for the rows
 * again, so a row whose activity has ended drops out. A tap passes the row to `runCommand`, with
 * the scene from which the window was opened.
 */
import { EVT } from '../../framework/core/evt'
import { activeActivity } from '../../framework/services/activity-service'
import { RELIEF_CHANGED } from '../../framework/services/relief-service'
import { timesLeft } from '../../hall/common/purchase'
import { REFERRAL_STATE_UPDATED } from '../../hall/services/referral/referral-mgr'
import { UiButton } from '../../platform/ui/button'
import type { UiComponent } from '../../platform/ui/component'
import { UiList } from '../../platform/ui/list'
import { AppEvent } from '../../shell/common/app-event'
import { UIEvents } from '../../shell/common/ui-events'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { SIGNIN_CHANGED } from '../shared/cumulative-signin'
import { NEW_HOUR } from '../shared/days'
import { runCommand } from './welfare-center-command'
import { isAdRow, type PrizeRow, standingOf, WelfareCenterModule, type WelfareRow } from './welfare-center-module'

/** The events after which the rows may show other numbers. */
export const WELFARE_NEWS = [
  UIEvents.RECEIVE_REWARD_BTN_CLICK,
  REFERRAL_STATE_UPDATED,
  AppEvent.MallDynDataReady,
  RELIEF_CHANGED,
  SIGNIN_CHANGED,
  EVT.QuestCreated,
  EVT.QuestUpdated,
  NEW_HOUR,
] as const

const pictureOf = (file: string): string => `ui://actWelfareCenter/${file.replace('.png', '')}`

export class WelfareCenterMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actWelfareCenter')
  static readonly MAIN_PACK = 'actWelfareCenter'

  private readonly ui = this.parts({ list_item: UiList, list_ticket: UiList, btn_click: UiButton })

  protected override registEvents(): void {
    // The activity is looked up again at the tap, because it can end after `onUiLoad` has decided
    // whether the button is visible. The tap then does nothing.
    this.ui.btn_click.onClick(() => activeActivity('Exchange')?.show())
    for (const news of WELFARE_NEWS) this.listen(news, this.fill)
  }

  protected override onUiLoad(): void {
    this.ui.btn_click.visible = !!activeActivity('Exchange')
    this.fill()
  }

  showInfoType(infoType?: string): void {
    // Anything but 'prize', including no value at all, leads to the page with the free coins.
    this.setPage('switch', infoType === 'prize' ? 'ticket' : 'free_hpbean')
  }

  private fill(): void {
    const { list_item, list_ticket } = this.ui
    const welfares = WelfareCenterModule.getWelfareItems()
    const prizes = WelfareCenterModule.getPrizeItems()
    list_item.fill(welfares, (card, each) => this.fillWelfare(card, each))
    list_ticket.fill(prizes, (row, each) => this.fillPrize(row, each))
  }

  private fillWelfare(card: UiComponent, row: WelfareRow): void {
    const { left, waits } = standingOf(row)
    // A `left` of null means that the row has no number, so such a row is never over.
    const isOver = left !== null && left <= 0
    const button = card.getChild<UiButton>('btn_welfare')!
    card.getChild('loader_title_icon')!.icon = pictureOf(row.title)
    card.getChild('loader_item_icon')!.icon = pictureOf(row.icon)
    card.getChild('tip_flag')!.visible = waits
    // With 2 claims left, "$relief$" becomes "2". Without a number, the span stays as written,
    // dollar signs included.
    button.title = isOver ? '明日再来' : row.desc.replace(/\$[^$]*\$/g, (span) => String(left ?? span))
    // The button only looks disabled. A tap still follows the link of the row.
    button.grayed = isOver
    button.setClick(() => runCommand(row, this.fromScene))
  }

  private fillPrize(line: UiComponent, row: PrizeRow): void {
    // A row without a mall item has no limit to check, so it never counts as used up.
    const isUsedUp = !!row.mallIds && timesLeft(row.mallIds) <= 0
    line.setText('txt_title', row.title)
    line.setText('txt_desc', row.desc)
    line.setPage('state', isAdRow(row) ? (isUsedUp ? 'received' : 'video') : 'go')
    // Both buttons follow the same link, so the tap works the same on every page of `state`.
    for (const name of ['btn_go', 'btn_video']) line.getChild(name)!.setClick(() => runCommand(row, this.fromScene))
  }
}
