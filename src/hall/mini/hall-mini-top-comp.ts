import { EVT } from '../../framework/core/evt'
import { UserInfoSyncHelper } from '../../framework/ui/user-info-sync-helper'
import { UiButton } from '../../platform/ui/button'
import { HallTopComp } from '../main/bars/hall-top-comp'

/**
 * The hall's top bar in the mini-game build of this app. A mark on the player's picture offers to replace his name and
 * picture by those that he has in the mini-game host.
 */
export class HallMiniTopComp extends HallTopComp {
  private readonly own = this.parts({ wx_sync_btn: UiButton })

  protected override registEvents(): void {
    super.registEvents()
    this.own.wx_sync_btn.onClick(() => this.openProfile('微信同步'))
    this.listen(EVT.UpdatePlazaUser, () => this.offerSync())
  }

  protected override onUiLoad(): void {
    super.onUiLoad()
    this.offerSync()
  }

  private async offerSync(): Promise<void> {
    const isOffered = UserInfoSyncHelper.isSupported() && !(await UserInfoSyncHelper.isAuthorized())
    if (this.isAlive) this.setPage('cSyncHead', isOffered ? 1 : 0)
  }
}
