/*
 * Opens the window of admission packs for a room's minimum score, from its entry or as a popup.
 * For a popup, `checkPopUp` tells whether a pack can still be bought, and `triggerPopup` opens the
 * window through `show`. Both ways use `USUAL_MIN_SCORE` if the score is missing or 0, so the
 * check and the window look at the same packs.
 */
import { USUAL_MIN_SCORE } from '../../framework/core/room-mode'
import type { PopupParams, PopupScene } from '../../framework/services/popup-service'
import type { EntryClickData } from '../../hall/common/base-entry'
import { Trace } from '../../shell/report/trace'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { AdmissionGiftWinMainComp } from './admission-gift-win-main-comp'
import { AdmissionGiftWinModule } from './admission-gift-win-module'

/**
 * Besides the usual handling, a click on this entry is logged as a click on a hall button, with an
 * empty scene if none is given.
 */
export class AdmissionGiftWinEntry extends entryOf('AdmissionGift', '入场礼包', 'ui://actAdmissionGiftWin/btn_entry') {
  override onClick(data: EntryClickData): void {
    super.onClick(data)
    Trace.logClickHallButton(data.fromScene ?? '', this.getEntryName())
  }
}

export class AdmissionGiftWinActivity extends WindowActivity {
  protected readonly Window = AdmissionGiftWinMainComp
  protected override readonly Entry = AdmissionGiftWinEntry

  override show({ fromScene, roomId, minScore }: PopupParams = {}): void {
    this.open(AdmissionGiftWinMainComp, { fromScene, roomId, minScore: minScore || USUAL_MIN_SCORE })
  }

  /**
   * The window pops up only if a pack is left to buy. If none is left, the next popup in the operator's list opens
   * instead.
   */
  override checkPopUp(_scene: PopupScene, { minScore }: PopupParams = {}): boolean {
    return AdmissionGiftWinModule.getAdmissionGiftList(minScore || USUAL_MIN_SCORE).some((pack) => !pack.isSoldOut)
  }

  /**
   * The parameters go on to `show` as they are, so the window also learns the scene and the room.
   */
  override triggerPopup(_scene: PopupScene, params?: PopupParams): boolean {
    this.show(params)
    return true
  }
}
