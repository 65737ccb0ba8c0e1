/*
 * Fills a drop-down list from a table of entries and shows or hides it together with its
 * background. The list is filled on its first opening, and later openings only flip its
 * visibility. Each entry carries its own action, which runs on a click. At the end of a hand the
 * rules and the task window are closed, but the list is closed only if the box is dismissed as
 * well.
 */
import { define } from '../../../framework/core/define'
import { activeActivity } from '../../../framework/services/activity-service'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { MenuSafeComp } from '../../../hall/common/menu-safe-comp'
import { UiButton } from '../../../platform/ui/button'
import { UiList } from '../../../platform/ui/list'
import { UiObject } from '../../../platform/ui/object'
import { currentClient } from '../../client/current-client'
import { GameClientEvent } from '../../client/game-client-interface'
import { GameInstance } from '../../client/game-instance'
import { GameShare, PlayMode } from '../../client/global-def'
import { TABLE_PACKS } from '../packs'
import { SettingComp } from './setting-comp'

/**
 * For each variant of the game (`PlayMode`), the tab with which the window of the rules opens. Some variants share a
 * tab.
 */
const RULE_MODES: Record<PlayMode, number> = {
  [PlayMode.JingDian]: 1,
  [PlayMode.TuantuanZhuan]: 2,
  [PlayMode.HuoPin]: 1,
  [PlayMode.LianDa]: 1,
  [PlayMode.BuXiPai]: 3,
  [PlayMode.BaHongTao]: 6,
}

function showRules(): void {
  const client = currentClient()
  // Without a client, or for a mode that the map lacks, the window opens with tab 0.
  AppEmbedModule.instance.showRuleByMode((client && RULE_MODES[client.playMode]) ?? 0, roomCtrl.gameId)
}

const MENU_ITEMS = [
  { name: 'exit', title: '退出', icon: 'quit', run: () => GameInstance.instance.exit() },
  { name: 'rule', title: '规则', icon: 'rule', run: showRules },
  {
    name: 'setting',
    title: '设置',
    icon: 'setting',
    run: () => SettingComp.mountOrTell(false, { isModal: true, onlyOne: true }),
  },
  {
    name: 'task',
    title: '任务',
    icon: 'task',
    run: () => activeActivity('Task')?.show(),
    // Evaluated when the list is filled, so a later change of `box` neither adds nor removes the
    // entry in this menu.
    isListed: () => !roomCtrl.box && define.GameId === GameShare.GAME_ID,
  },
]

/** The menu button in the corner of the table, and the list that it opens. */
export class MenuComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'MenuComp'
  static get COMP_LINKS() {
    return { 'ui://gCommon/MenuSafeComp': MenuSafeComp }
  }

  private readonly ui = this.parts({
    btn_menu: UiButton,
    listview: UiList,
    bg: UiObject,
    menu_group: UiObject,
    menu_point_normal: UiObject,
    menu_point_withsafe: UiObject,
  })

  protected override registEvents(): void {
    const { btn_menu, menu_point_normal, menu_point_withsafe } = this.ui
    btn_menu.onClick(this.toggle, this)
    for (const point of [menu_point_normal, menu_point_withsafe]) point.on('moved', this.keepClear, this)
    this.listen(GameClientEvent.GameEnd, ({ boxDismiss }) => {
      AppEmbedModule.instance.closeRule(roomCtrl.gameId)
      activeActivity('Task')?.close()
      // The check of `visible` is needed because `toggle` would otherwise open a list that is
      // closed.
      if (boxDismiss && this.ui.listview.visible) this.toggle()
    })
  }

  /**
   * Keeps the menu button to the left of the platform's own menu. This menu covers the corner if the app runs as a
   * mini-game.
   */
  private keepClear(): void {
    const { menu_group, menu_point_normal, menu_point_withsafe } = this.ui
    // The leftmost of the two points wins: with points at 600 and 540, the group stands at 540.
    menu_group.x = Math.min(menu_point_normal.x, menu_point_withsafe.x)
  }

  private toggle(): void {
    const { listview, bg, btn_menu } = this.ui
    // An empty list means that it was not filled yet. Without this check, each press would add the
    // entries again and make the background taller.
    if (listview.numItems === 0) this.lazyInit()
    listview.visible = !listview.visible
    bg.visible = listview.visible
    btn_menu.isWayBack = listview.visible
  }

  private lazyInit(): void {
    const { listview, bg } = this.ui
    for (const { name, title, icon, run, isListed } of MENU_ITEMS) {
      if (isListed?.() === false) continue
      const item = Object.assign(listview.addItem(), { name, title, icon: `ui://gMain/${icon}` })
      item.onClick(run)
    }
    listview.resizeToFit()
    // Must follow `resizeToFit`, which settles the height of the list. The background's own height
    // remains as a margin: 20 plus a list of 240 gives 260.
    bg.height += listview.height
  }
}
