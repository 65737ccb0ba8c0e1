/*
 * Keeps the whole look of a shape in `visual`, from which `style` and `color` are read and which
 * each change replaces.
 */
import type { BoxStyle } from '../engine/visual'
import { UiObject } from './object'

/** A filled shape. It catches touches, also when it is transparent. */
export class UiBox extends UiObject {
  constructor(style: BoxStyle = {}) {
    super()
    this.opaque = true
    this.visual = { kind: 'box', style }
  }

  get style(): BoxStyle {
    return this.visual?.kind === 'box' ? this.visual.style : {}
  }
  set style(style: BoxStyle) {
    this.visual = { kind: 'box', style }
  }

  override get color(): string {
    return this.style.fill ?? ''
  }
  /**
   * Copies the style, so that an object shared with other boxes keeps its fill.
   */
  override set color(fill: string) {
    this.style = { ...this.style, fill }
  }
}
