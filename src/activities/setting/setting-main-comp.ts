/*
 * Frames the two settings pages in one activity window. `COMP_LINKS` maps the package's components
 * to the classes that run them, which is why `game` can be used as a `SettingGameComp`.
 */
import { SelfHeadComp } from '../../hall/services/dress-up/self-head-comp'
import { UiList } from '../../platform/ui/list'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { SettingGameComp } from './setting-game-comp'
import { SettingPrivacyComp } from './setting-privacy-comp'

export class SettingMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actSetting')
  static readonly MAIN_PACK = 'actSetting'
  static get COMP_LINKS() {
    return {
      ...SelfHeadComp.COMP_LINKS,
      'ui://actSetting/GameSettingComp': SettingGameComp,
      'ui://actSetting/PrivacySettingComp': SettingPrivacyComp,
    }
  }

  private readonly ui = this.parts({ list_switch: UiList, game: SettingGameComp })

  protected override bindUi(): void {
    const { list_switch, game } = this.ui
    list_switch.selectedIndex = 0
    // The index of the clicked entry is used directly as the page index, so the list and the pages
    // must keep the same order.
    list_switch.on('itemClick', () => this.setPage('page', list_switch.selectedIndex))
    game.setCloseCallback(() => this.closeWin())
  }
}
