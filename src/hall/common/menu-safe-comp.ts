import { logger } from '../../framework/core/logger'
import { FuiComp } from '../../framework/ui/fui-comp'
import type { Size } from '../../platform/base/geometry'
import { DESIGN, stage } from '../../platform/engine/stage'
import { TOVI } from '../../sdk/core/service'

const RECT_RETRY_INTERVAL = 250
const RECT_RETRY_MAX = 12
const RECT_MAX_SAFE_WIDTH = 300
const MARGIN = 20

/** The menu that a mini-game host lays over the app's top right corner, in points of the host's window. */
interface Capsule extends Size {
  left: number
  right: number
  bottom: number
}

/**
 * The size of the corner that the host's menu (`Capsule`) covers, in the app's own pixels. Null if the host reports an
 * impossible place for its menu.
 */
export function safeSize({ left, right, bottom, width, height }: Capsule, window: Size): Size | null {
  if (left <= 0 || bottom < 0 || right <= left || !(width > 0 && height > 0)) return null
  const scale = Math.max(DESIGN.height / window.height, DESIGN.width / window.width)
  const covered = (window.width - left) * scale
  return covered > RECT_MAX_SAFE_WIDTH ? null : { width: covered + MARGIN, height: bottom * scale }
}

/**
 * An empty box as large as the corner that the menu of a mini-game host covers. Other objects are placed relative to
 * the box, so that they stay clear of the menu.
 */
export class MenuSafeComp extends FuiComp {
  private isWatching = false
  private retries = 0

  protected override onUiLoad(): void {
    const { platform = '', system = '' } = TOVI.Service.instance().getSystemInfo() ?? {}
    const isDesktop = /^(windows|mac)$/.test(platform) || (platform !== 'devtools' && /windows|mac/i.test(system))
    logger.info('[MenuSafeDiag][init]', platform, system, isDesktop)
    if (isDesktop) return
    this.isWatching = true
    TOVI.Service.instance().onMenuBoundingRectChange(this.applyMenuSafeRect)
    // Measures the menu only in the next tick. By then the objects beside the menu are tied to this box, so that they
    // move when the box gets its size.
    this.scheduleOnce(1, this.measure)
  }

  protected override onWinSizeChanged(): void {
    if (this.isWatching) this.measure()
  }

  protected override unregistEvents(): void {
    if (this.isWatching) TOVI.Service.instance().offMenuBoundingRectChange(this.applyMenuSafeRect)
  }

  private measure(): void {
    const capsule = TOVI.Service.instance().getMenuBoundingRect()
    if (capsule) this.applyMenuSafeRect(capsule)
    else if (this.retries > 0) this.retry()
  }

  private readonly applyMenuSafeRect = (capsule: Capsule): void => {
    const size = safeSize(capsule, stage.windowSize)
    if (!size) {
      logger.warn('[MenuSafeDiag][reject]', capsule)
      this.retry()
      return
    }
    logger.info('[MenuSafeDiag][apply]', size)
    this.cancelAllSchedules()
    this.retries = 0
    this.setSize(size.width, size.height)
  }

  private retry(): void {
    if (this.retries++ >= RECT_RETRY_MAX) return
    this.cancelAllSchedules()
    this.scheduleOnce(RECT_RETRY_INTERVAL, this.measure)
  }
}
