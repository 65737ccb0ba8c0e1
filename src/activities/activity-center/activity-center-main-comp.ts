/*
 * Shows two tabs of items and, beside them, the content of the chosen item. A tab hands its items
 * to `list`, which fills the rows and passes the first item to `choose`; a click on a row ends
 * there too. `choose` switches the page, stores that the item was opened and then draws the marks
 * again. `listed` tells which tab is shown and `chosen` which item.
 */
import { UiButton } from '../../platform/ui/button'
import type { UiComponent } from '../../platform/ui/component'
import { UiList } from '../../platform/ui/list'
import { UiLoader } from '../../platform/ui/loader'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import {
  ActivityCenterModule,
  ActivityCenterType,
  type CenterItem,
  isUnopened,
  itemsOf,
  pictureOf,
} from './activity-center-module'
import { ActivityCenterRuleComp107 } from './gift-page'
import { ActivityCenterImageComp, ActivityCenterScrollImageComp } from './image-pages'
import { ActivityCenterPluginComp } from './plugin-page'
import { ActivityCenterTextComp } from './text-page'

/** With more rows than this, the picture of the moon behind the list is hidden. */
const MAX_ROWS_WITH_MOON = 4

export class ActivityCenterMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actActivityCenter')
  static readonly MAIN_PACK = 'actActivityCenter'
  static get COMP_LINKS() {
    return {
      'ui://actActivityCenter/ActCompPlugin': ActivityCenterPluginComp,
      'ui://actActivityCenter/ActCompScrollTxt': ActivityCenterTextComp,
      'ui://actActivityCenter/ActCompImg': ActivityCenterImageComp,
      'ui://actActivityCenter/ActCompScrollImg': ActivityCenterScrollImageComp,
      'ui://actActivityCenter/ActCompGift': ActivityCenterRuleComp107,
    }
  }

  private readonly ui = this.parts({
    btn_acts: UiButton,
    btn_notice: UiButton,
    list_activity_tab: UiList,
    loader_bg: UiLoader,
    page_plugin: ActivityCenterPluginComp,
    page_text: ActivityCenterTextComp,
    page_image: ActivityCenterImageComp,
    page_scrollImage: ActivityCenterScrollImageComp,
  })
  /** The items that the two tabs list. The lists are made when the window opens, and don't change while it is open. */
  private readonly activities = itemsOf(ActivityCenterType.Activity)
  private readonly notices = itemsOf(ActivityCenterType.Notice)
  private listed: CenterItem[] = []
  private chosen: CenterItem | undefined

  private get tabs(): [UiButton, CenterItem[]][] {
    return [
      [this.ui.btn_acts, this.activities],
      [this.ui.btn_notice, this.notices],
    ]
  }

  protected override onUiLoad(): void {
    this.ui.list_activity_tab.itemRenderer = (index, row) => this.fillRow(row, this.listed[index]!)
    for (const [tab, items] of this.tabs) tab.onClick(() => this.list(items))
    this.list(this.activities)
  }

  protected override onDispose(): void {
    ActivityCenterModule.refreshRedTip()
  }

  private list(items: CenterItem[]): void {
    // The tabs pass the same two arrays each time, so comparing references is enough to ignore a
    // click on the tab that is already shown. `listed` starts as an array of its own, so the first
    // call gets through even if there are no activities.
    if (items === this.listed) return
    const { list_activity_tab: list } = this.ui
    this.listed = items
    this.setPage('rows', items.length > MAX_ROWS_WITH_MOON ? 'many' : 'few')
    // `listed` must be set before this, because the renderer looks up each row's item there.
    list.numItems = items.length
    list.selectedIndex = 0
    list.scrollToTop()
    this.choose(items[0])
  }

  private fillRow(row: UiComponent, item: CenterItem): void {
    row.title = item.itemName
    row.getChild('img_tip')!.visible = isUnopened(item)
    // A click on the chosen row does nothing, so its page isn't loaded a second time.
    row.setClick(() => item !== this.chosen && this.choose(item))
  }

  private choose(item: CenterItem | undefined): void {
    const { ui } = this
    this.chosen = item
    // This removes the last activity's page and also raises the request count, so a page that is
    // still loading is disposed of when it arrives.
    ui.page_plugin.clear()
    // With `||`, an empty `contentBg` gets the usual background too, as does an empty tab, which
    // has no item.
    ui.loader_bg.url = pictureOf(item?.contentBg || '通用背景')
    this.setPage('content', item?.contentType ?? 'none')
    if (item) {
      // The content type completes the name of the part, so 'text' is shown by `page_text`. There
      // is no part for 'custom', which only switches the page.
      if (item.contentType !== 'custom') ui[`page_${item.contentType}`].show(item)
      ActivityCenterModule.markOpened(item)
    }
    // The marks on rows and tabs are read from storage, so they are drawn only after `markOpened`
    // has stored this item.
    ui.list_activity_tab.refresh()
    for (const [tab, items] of this.tabs) tab.getChild('img_tip')!.visible = items.some(isUnopened)
  }
}
