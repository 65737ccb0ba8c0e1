import type { Size } from '../base/geometry'
import type { Node } from '../engine/node'
import { addressOf } from './styles'

export async function loadPicture(url: string): Promise<Size | null> {
  const image = new Image()
  image.src = url
  try {
    await image.decode()
    return { width: image.naturalWidth, height: image.naturalHeight }
  } catch {
    return null
  }
}

/**
 * A drawing costs the page milliseconds when it is first shown, and a few together cost it a frame. So those of what
 * is built but still hidden are read one by one, while the page has nothing else to do.
 */
export class PicturesAhead {
  /** The page forgets a picture that nothing holds. */
  private readonly held = new WeakMap<Node, HTMLImageElement | null>()
  private readonly waiting: Node[] = []

  add(node: Node): void {
    if (this.held.has(node) || typeof requestIdleCallback === 'undefined') return
    this.held.set(node, null)
    if (node.visual?.kind === 'picture' && this.waiting.push(node) === 1) requestIdleCallback(this.readNext)
    for (const child of node.children) this.add(child)
  }

  private readonly readNext = (): void => {
    const node = this.waiting.shift()!
    if (this.waiting.length > 0) requestIdleCallback(this.readNext)
    const { visual } = node
    if (node.isDisposed || visual?.kind !== 'picture') return
    this.held.set(node, Object.assign(new Image(), { src: addressOf(visual.src, visual.fit === 'fill') }))
  }
}
