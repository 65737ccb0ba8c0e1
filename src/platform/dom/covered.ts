/** Hides the layers behind a modal window from assistive tools, because touches don't reach them either. */
export class Covered {
  private layers: ReadonlySet<Element> = new Set()
  /**
   * The button that lost the focus because a window covered the button. When the window has closed, the button gets the
   * focus back.
   */
  private left: HTMLElement | null = null

  update(layers: ReadonlySet<Element>): void {
    const focused = document.activeElement
    for (const layer of this.layers) if (!layers.has(layer)) layer.ariaHidden = null
    for (const layer of layers) {
      if (this.layers.has(layer)) continue
      layer.ariaHidden = 'true'
      // Takes the focus away, because browsers don't hide an element that contains the focus.
      if (!(focused instanceof HTMLElement) || !focused.matches('[role]') || !layer.contains(focused)) continue
      this.left = focused
      focused.blur()
    }
    this.layers = layers
    if (!this.left || this.left.closest('[aria-hidden]')) return
    if (document.activeElement === document.body) this.left.focus({ preventScroll: true })
    this.left = null
  }
}
