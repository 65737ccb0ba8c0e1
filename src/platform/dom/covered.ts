/** Layers behind a window: no finger reaches them, so assistive tools are not offered them either. */
export class Covered {
  private layers: ReadonlySet<Element> = new Set()
  /** The button that had the keyboard when it was covered, as the one that opened the window. */
  private left: HTMLElement | null = null

  update(layers: ReadonlySet<Element>): void {
    const focused = document.activeElement
    for (const layer of this.layers) if (!layers.has(layer)) layer.ariaHidden = null
    for (const layer of layers) {
      if (this.layers.has(layer)) continue
      layer.ariaHidden = 'true'
      // Browsers hide nothing that holds the keyboard.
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
