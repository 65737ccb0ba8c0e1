import { canBeUsed, FIELDS, PRESSED } from './keys'

/**
 * Hides the layers behind a modal window from assistive tools and from the keyboard, because touches don't reach them
 * either.
 */
export class Covered {
  private layers: ReadonlySet<Element> = new Set()
  /**
   * The element that lost the focus because a window covered it. When the window has closed, the element gets the focus
   * back.
   */
  private left: HTMLElement | null = null

  update(layers: ReadonlySet<Element>): void {
    for (const layer of this.layers) if (!layers.has(layer)) layer.ariaHidden = null
    this.takeFocus((element) => [...layers].some((layer) => layer.contains(element)))
    for (const layer of layers) if (!this.layers.has(layer)) layer.ariaHidden = 'true'
    this.layers = layers
    if (!this.left || this.left.closest('[aria-hidden]')) return
    if (document.activeElement === document.body) this.left.focus({ preventScroll: true })
    this.left = null
  }

  /**
   * Takes the focus away from a covered element. Call this before the element is hidden, because browsers don't hide an
   * element that has the focus. A text field keeps the focus while there is nothing to press, as during a short wait.
   * Otherwise a phone's keyboard would close and open again.
   */
  private takeFocus(isCovered: (element: Element) => boolean): void {
    const focused = document.activeElement
    if (!(focused instanceof HTMLElement) || !isCovered(focused)) return
    const canPress = () =>
      [...document.querySelectorAll(PRESSED)].some((element) => !isCovered(element) && canBeUsed(element))
    if (!focused.matches(PRESSED) && !(focused.matches(FIELDS) && canPress())) return
    this.left = focused
    focused.blur()
  }
}
