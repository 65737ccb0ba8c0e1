import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiComponent } from '../../../platform/ui/component'
import type { ScreenPayloads } from '../../client/event-payloads'
import { GameEvents } from '../../client/game-events'
import { TABLE_PACKS } from '../packs'
import { GameSoundManager } from '../sound/game-sound-manager'

const DEFAULE_SHAKE_TIME = 3

/**
 * The only clock of the table. Other panels start and place it with the events `ResetClock` and `ResetClockPos`, whose
 * x and y are the clock's centre.
 */
export class ClockComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'ClockComp'

  private readonly ui = this.parts({ comp_clock_node: UiComponent })

  protected override registEvents(): void {
    this.listen(GameEvents.ResetClock, this.reset)
    this.listen(GameEvents.ResetClockPos, this.move)
  }

  /** Starts a countdown or hides the clock. The clock shows 0 for a whole second before it calls `callBack`. */
  private reset(order: ScreenPayloads['ResetClock']): void {
    const face = this.ui.comp_clock_node
    this.cancelAllSchedules()
    face.getTransition('shake')?.stop()
    face.visible = !order.isHide
    if (order.isHide) return
    const shakeTime = order.shakeTime || DEFAULE_SHAKE_TIME
    let left = Math.max(0, Math.ceil(order.time))
    face.setPosition(order.x, order.y)
    face.scale = order.scale
    face.setPage('cShake', 0)
    this.show(left, shakeTime)
    if (left > 0) this.schedule(1000, () => (left > 0 ? this.show(--left, shakeTime) : order.callBack?.()), left + 1)
  }

  private move({ x, y, isFourceShow }: ScreenPayloads['ResetClockPos']): void {
    const face = this.ui.comp_clock_node
    if (isFourceShow) face.visible = true
    if (face.visible) face.setPosition(x, y)
  }

  private show(seconds: number, shakeTime: number): void {
    const face = this.ui.comp_clock_node
    face.setText('txt', seconds)
    if (seconds === 0 || seconds > shakeTime) return
    face.setPage('cShake', 1)
    face.play('shake')
    GameSoundManager.instance.playClock()
  }
}
