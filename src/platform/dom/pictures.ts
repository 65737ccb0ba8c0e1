import type { Size } from '../base/geometry'
import type { Node } from '../engine/node'
import type { Picture } from '../engine/pictures'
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

const kept = new Map<string, HTMLImageElement>()

/** A drawing is laid out when it is first painted, wherever that is. */
export function keepPicture({ src, fit }: Picture): void {
  const address = addressOf(src, fit === 'fill')
  if (!address || kept.has(address)) return
  const image = new Image()
  kept.set(address, image)
  image.onload = () => document.createElement('canvas').getContext('2d')?.drawImage(image, 0, 0)
  image.onerror = () => kept.delete(address)
  const whenIdle = globalThis.requestIdleCallback ?? setTimeout
  whenIdle(() => {
    image.src = address
  })
}

/**
 * A drawing that came with the code is read in the middle of the frame that first shows it, and a few together cost
 * that frame. So those of what is built but still hidden are read one by one, while the page has nothing else to do.
 */
export class PicturesAhead {
  /** The page forgets a picture that nothing holds. */
  private readonly held = new WeakMap<Node, HTMLImageElement>()
  /** One node for each picture. */
  private readonly waiting = new Map<string, Node>()

  add(node: Node): void {
    if (node.visual?.kind !== 'picture' || typeof requestIdleCallback === 'undefined') return
    if (this.waiting.size === 0) requestIdleCallback(this.readNext)
    this.waiting.set(node.visual.src, node)
  }

  private readonly readNext = (): void => {
    const [name, node] = this.waiting.entries().next().value!
    this.waiting.delete(name)
    if (this.waiting.size > 0) requestIdleCallback(this.readNext)
    const { visual } = node
    const src = visual?.kind === 'picture' ? addressOf(visual.src, visual.fit === 'fill') : ''
    if (src.startsWith('data:')) this.held.set(node, Object.assign(new Image(), { src }))
  }
}
