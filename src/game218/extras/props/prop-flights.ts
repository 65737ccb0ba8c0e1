import { logger } from '../../../framework/core/logger'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { theObjectMgr } from '../../../net/lobby/model/object-mgr'
import type { Point } from '../../../platform/base/geometry'
import { UiLoader } from '../../../platform/ui/loader'
import type { UiObject } from '../../../platform/ui/object'
import { ensureUiRoot } from '../../../platform/ui/root'
import { delayedCall, killTweens, tweenValue } from '../../../platform/ui/tween'
import { GameSoundManager } from '../../table/sound/game-sound-manager'
import { ITEM_PACKS, propOf } from './catalogue'
import { PropItemAnimationComp } from './prop-item-animation-comp'
import { ViewPool } from './view-pool'

/** Seconds for which a thrown item flies. */
const FLIGHT = 0.8
/** Seconds between two items that are thrown together. */
const SPACING = 0.045
/** Pixels by which the arc of a flight is pulled up above the higher of the two seats. */
const LIFT = 200
/** The share of the flight after which the item hits the player. */
const HIT = 0.95

/** The picture of a thrown item that is flying. */
class PropItemFlayComp extends FuiComp {
  static PACKS = ITEM_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'PropItemsInfo'

  private readonly ui = this.parts({ icon: UiLoader })

  show(url: string): void {
    this.ui.icon.url = url
  }
}

function middleOf(head: UiObject): Point {
  const { x, y, width, height } = head.rectIn(ensureUiRoot())
  return { x: x + width / 2, y: y + height / 2 }
}

const along = (t: number, from: number, by: number, to: number) =>
  (1 - t) ** 2 * from + 2 * (1 - t) * t * by + t ** 2 * to

const logFailure = (error: unknown) => logger.warn('[PropFlights] 道具动画加载失败: ', error)

/**
 * Shows the items ("props") that players throw at each other. Each item flies from one player's picture to another's,
 * and bursts there.
 */
export class PropFlights {
  private readonly icons = new ViewPool(() => PropItemFlayComp.createAsync({ gate: false }))
  private readonly bursts = new ViewPool(() => PropItemAnimationComp.createAsync({ gate: false }))

  play(thrower: UiObject, target: UiObject, propId: number, count: number): void {
    const item = theObjectMgr.findItemPrototype(propId)
    if (!item) return
    const [from, to] = [middleOf(thrower), middleOf(target)]
    for (let i = 0; i < (count || 1); i++)
      delayedCall(
        SPACING * i,
        () => this.fly(item.imagePath, from, to, () => this.hit(propId, to).catch(logFailure)).catch(logFailure),
        this,
      )
  }

  dispose(): void {
    killTweens(this)
    this.icons.dispose()
    this.bursts.dispose()
  }

  private async fly(picture: string, from: Point, to: Point, onHit: () => void): Promise<void> {
    const icon = await this.icons.acquire()
    if (!icon) return
    const top = Math.min(from.y, to.y) - LIFT
    let hasHit = false
    const move = (t: number) => {
      icon.setPosition(along(t, from.x, (from.x + to.x) / 2, to.x), along(t, from.y, top, to.y))
      if (t < HIT || hasHit) return
      hasHit = true
      onHit()
    }
    icon.show(picture)
    move(0)
    tweenValue(icon, FLIGHT, 0, 1, move, { ease: 'quadOut', onEnd: () => this.icons.recycle(icon) })
  }

  private async hit(propId: number, { x, y }: Point): Promise<void> {
    const sound = propOf(propId)?.soundKey
    if (sound) GameSoundManager.instance.playInteractionItemBySoundKey(sound)
    const burst = await this.bursts.acquire()
    burst?.setPosition(x, y)
    await burst?.playAnimation(propId, () => this.bursts.recycle(burst))
  }
}
