import type { PopupParams, PopupScene } from '../../framework/services/popup-service'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { InfinitePlayMainComp } from './infinite-play-main-comp'
import { InfinitePlayModule } from './infinite-play-module'
import { InfinitePlayReplenishComp } from './infinite-play-replenish-comp'

export const InfinitePlayEntry = entryOf('InfinitePlay', '无限畅玩', 'ui://activities/infinitePlay_btn')

/**
 * Sells passes. A pass is an item that gives the player new coins after a loss. After a lost hand, the popup tells him
 * how many coins he got. On other occasions the popup offers a pass to players who have none.
 */
export class InfinitePlayActivity extends WindowActivity {
  protected readonly Window = InfinitePlayMainComp
  protected override readonly Entry = InfinitePlayEntry

  setServerReplenishInfo({ replenishCount }: { replenishCount: number }): boolean {
    InfinitePlayModule.replenishCount = replenishCount
    return true
  }

  override checkPopUp(scene: PopupScene): boolean {
    return scene === 'playLose' ? InfinitePlayModule.replenishCount > 0 : !InfinitePlayModule.hasPass()
  }

  override triggerPopup(scene: PopupScene, params?: PopupParams): boolean {
    if (scene !== 'playLose') return super.triggerPopup(scene, params)
    this.open(InfinitePlayReplenishComp, {})
    return true
  }
}
