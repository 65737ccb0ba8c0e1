/*
 * Ties an offer to the player's balance: the activity is active only while `zb` is exactly 0.
 * `preload` notes this state and then follows updates of the user, and the hall is asked to
 * refresh the button only when the state has flipped. A popup has to meet further conditions,
 * which `checkPopUp` tests.
 */
import { EVT } from '../../framework/core/evt'
import { mySelf } from '../../framework/managers/my-self'
import type { PopupParams, PopupScene } from '../../framework/services/popup-service'
import { mvc } from '../../net/core/mvc'
import { UIEvents } from '../../shell/common/ui-events'
import { entryOf } from '../shared/entry'
import { knownTimesLeft } from '../shared/packs'
import { WindowActivity } from '../shared/window-activity'
import { SuperSaverHpBeanMainComp } from './super-saver-hp-bean-main-comp'
import { SuperSaverHpBeanModule } from './super-saver-hp-bean-module'

export const SuperSaverHpBeanEntry = entryOf('SuperSaverHpBean', '特价银蛋', 'ui://activities/superSaverHpBean_btn')

/** Offers a pack of coins to players who have no premium coin. */
export class SuperSaverHpBeanActivity extends WindowActivity {
  protected readonly Window = SuperSaverHpBeanMainComp
  protected override readonly Entry = SuperSaverHpBeanEntry
  protected override readonly hasPage = true
  private wasActive = false

  override preload(uid: number): void {
    super.preload(uid)
    // Noted before the first update can arrive, so that the update is compared with the real state
    // and not with the initial false.
    this.wasActive = this.isActive()
    mvc.on(EVT.UpdatePlazaUser, this.followBalance, this)
  }

  /**
   * A balance that goes from 5 to 3 sends nothing; one that goes from 3 to 0, or back, refreshes
   * the button.
   */
  private followBalance(): void {
    if (this.wasActive === this.isActive()) return
    this.wasActive = this.isActive()
    mvc.send(UIEvents.ACTIVITY_ENTRY_REFRESH, this.name)
  }

  override isActive(): boolean {
    return mySelf.zb === 0
  }

  /**
   * The chosen pack may be sold out, so the times left are checked here too. They count as 0 until
   * the server has told them, so nothing pops up before that.
   */
  override checkPopUp(_scene: PopupScene, { minScore = 0 }: PopupParams = {}): boolean {
    const pack = this.isActive() && SuperSaverHpBeanModule.getSuperSaverHpBean()
    return !!pack && knownTimesLeft(pack.id) > 0 && pack.coins >= minScore
  }
}
