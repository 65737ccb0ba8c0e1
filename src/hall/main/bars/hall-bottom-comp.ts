/*
 * Fills its list with activity buttons at loading and again on each ACTIVITY_ENTRY_REFRESH event,
 * both through `loadBottomActivities`, while the shop button stays fixed.
 */
import { configMgr } from '../../../framework/managers/config-mgr'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiButton } from '../../../platform/ui/button'
import { UiList } from '../../../platform/ui/list'
import { UIEvents } from '../../../shell/common/ui-events'
import { Trace } from '../../../shell/report/trace'
import { fillRow } from './fill-row'
import { ROWS } from './slots'

/** The hall's bottom bar: the shop's button and the buttons of activities. */
export class HallBottomComp extends FuiComp {
  private readonly ui = this.parts({ btn_shop: UiButton, listview: UiList })

  protected override bindUi(): void {
    this.ui.btn_shop.onClick(() => {
      AppEmbedModule.instance.openShop('')
      Trace.logClickHallButton(ROWS.bottom.scene, '商店')
    })
  }

  protected override registEvents(): void {
    this.listen(UIEvents.ACTIVITY_ENTRY_REFRESH, this.loadBottomActivities)
  }

  protected override onUiLoad(): void {
    // Read only at loading: a refresh of the activities leaves this page as it is.
    this.setPage('cState', configMgr.appSwitch.customservice ? 0 : 1)
    this.loadBottomActivities()
  }

  loadBottomActivities(): void {
    // `fillRow` removes the old buttons first, so a refresh adds no duplicates. Resizing comes
    // after it, to fit the new buttons.
    fillRow(this.ui.listview, 'bottom')
    this.ui.listview.resizeToFit()
  }
}
