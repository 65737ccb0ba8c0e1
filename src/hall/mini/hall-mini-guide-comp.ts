import { logger } from '../../framework/core/logger'
import { dataStorage } from '../../framework/core/service-center'
import { IDataStorageType } from '../../framework/services/data-storage-service'
import { FuiComp } from '../../framework/ui/fui-comp'
import type { Rect } from '../../platform/base/geometry'
import { UiObject } from '../../platform/ui/object'
import { killTweens, tweenValue } from '../../platform/ui/tween'
import { PlazaGuideDef } from '../../shell/common/share-data-mgr'
import { grown, maskAround } from './guide-mask'

const KEY = PlazaGuideDef.NEW_PLAYER_GUIDE_JINGDIAN_KEY
const HOLE_PAD = 10
const SECONDS = 0.3
/**
 * The position of the picture with the pointing hand, measured from the lower right corner of the gap in the dark mask.
 * With this offset the finger points at the button in the gap.
 */
const HAND_OFFSET = { x: -78, y: -28 }

/** Whether this device has already shown the guide. */
export const wasGuided = (): boolean => dataStorage()?.get(KEY) === true

function place(object: UiObject, { x, y, width, height }: Rect): void {
  object.setPosition(x, y)
  object.setSize(width, height)
}

/** Darkens the hall except for one button. The player can press only this button. */
export class HallMiniGuideComp extends FuiComp {
  private readonly ui = this.parts({
    mask_top: UiObject,
    mask_bottom: UiObject,
    mask_left: UiObject,
    mask_right: UiObject,
    mask_border: UiObject,
    n21: UiObject,
  })
  private target: UiObject | null = null

  startGuide(button: UiObject): void {
    this.target = button
    this.visible = true
    this.setPage('c_state', 'opening')
    const hole = this.holeAround(button)
    const wide = Math.max(this.width, this.height)
    this.cutOut(grown(hole, wide))
    killTweens(this)
    tweenValue(this, SECONDS, wide, 0, (by) => this.cutOut(grown(hole, by)), { onEnd: () => this.relayoutHole() })
    dataStorage()?.set(KEY, true, IDataStorageType.APP, 0, true)
    logger.info('[HallMiniGuideComp] 引导挖孔', hole)
  }

  hideGuide(): void {
    killTweens(this)
    this.target = null
    this.visible = false
  }

  /**
   * Moves the gap in the guide's dark mask to the button's new place. Waits a tick, because the hall moves the button
   * only after this call.
   */
  protected override onWinSizeChanged(): void {
    this.scheduleOnce(0, this.relayoutHole)
  }

  private holeAround(button: UiObject): Rect {
    return grown(button.rectIn(this), HOLE_PAD)
  }

  private relayoutHole(): void {
    if (!this.target) return
    killTweens(this)
    const hole = this.holeAround(this.target)
    this.cutOut(hole)
    place(this.ui.mask_border, hole)
    this.ui.n21.setPosition(hole.x + hole.width + HAND_OFFSET.x, hole.y + hole.height + HAND_OFFSET.y)
    this.setPage('c_state', 'shown')
  }

  private cutOut(hole: Rect): void {
    const mask = maskAround(hole, this)
    for (const side of ['top', 'bottom', 'left', 'right'] as const) place(this.ui[`mask_${side}`], mask[side])
  }
}
