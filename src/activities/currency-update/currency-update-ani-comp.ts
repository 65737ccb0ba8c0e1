import { FuiComp } from '../../framework/ui/fui-comp'
import { UiComponent } from '../../platform/ui/component'
import { activityPacks } from '../shared/activity-window'

const ANI_TIMEOUT_MS = 12000
const ANI_TO_WIN_DELAY_MS = 1500

/**
 * The animation of an egg that hatches a coin. Calls `onGone` with true when the animation has ended, and with false if
 * the player left the screen before.
 */
export class CurrencyUpdateAniComp extends FuiComp<{ onGone(wasSeen: boolean): void }> {
  static readonly PACKS = activityPacks('actCurrencyUpdate')
  static readonly MAIN_PACK = 'actCurrencyUpdate'
  static readonly MAIN_NAME = 'CurrencyUpdateAniComp'

  private readonly ui = this.parts({ comp_ani: UiComponent })
  private wasSeen = false

  protected override onUiAttached(): void {
    const end = () =>
      this.scheduleOnce(ANI_TO_WIN_DELAY_MS, () => {
        this.wasSeen = true
        this.dispose()
      })
    this.ui.comp_ani.play('t0', end)
    this.scheduleOnce(ANI_TIMEOUT_MS, end)
  }

  protected override onDispose(): void {
    this.createData.onGone(this.wasSeen)
  }
}
