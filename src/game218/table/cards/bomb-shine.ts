import type { Rect } from '../../../platform/base/geometry'
import type { UiComponent } from '../../../platform/ui/component'
import { createObject } from '../../../platform/ui/factory'

/** A bomb with this many cards or more gets the stronger light. */
const HIGH_LINE = 6

export interface ShownBomb {
  /** The bytes of the bomb's cards, by which the bomb is recognised. */
  signature: string
  count: number
  area: Rect
}

/** Lets a light cross a bomb once, after the player has arranged the bomb's cards as a group. */
export class BombShine {
  private known = new Set<string>()
  private readonly lights: UiComponent[] = []

  constructor(private readonly view: UiComponent) {}

  /**
   * Lets a light cross each bomb that is new since the last call. `bombs` are all bombs that are arranged groups in the
   * hand. Lights that are still crossing older bombs are hidden.
   */
  show(bombs: readonly ShownBomb[]): void {
    for (const light of this.lights) light.visible = false
    for (const [index, { count, area }] of bombs.filter(({ signature }) => !this.known.has(signature)).entries()) {
      this.lights[index] ??= createObject('gCard', 'card_texiao')
      const light = this.view.addChild(this.lights[index])
      light.name = 'BombEffect'
      light.touchable = false
      light.visible = true
      light.setPosition(area.x, area.y)
      light.setSize(area.width, area.height)
      light.setPage('cAniType', Number(count >= HIGH_LINE))
      light.play('shine', () => {
        light.visible = false
      })
    }
    this.known = new Set(bombs.map(({ signature }) => signature))
  }
}
