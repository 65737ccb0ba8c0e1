import { UiButton } from '../../platform/ui/button'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { InfinitePlayModule } from './infinite-play-module'

/** Tells the player how many coins his pass has given him after a loss. */
export class InfinitePlayReplenishComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actInfinitePlay')
  static readonly MAIN_PACK = 'actInfinitePlay'
  static override readonly MAIN_NAME = 'MainReplenishComp'

  protected override rewarded = true
  private readonly ui = this.parts({ btn_ok: UiButton })

  protected override onUiLoad(): void {
    this.setText('card.count', `${InfinitePlayModule.replenishCount}金币`)
    this.ui.btn_ok.onClick(() => this.closeWin())
  }
}
