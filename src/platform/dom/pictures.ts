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

const keptImages = new Map<string, HTMLImageElement>()

/**
 * Loads a picture in idle time and draws it once on a canvas. The first drawing of an SVG takes long. Afterwards the
 * page can show the picture without delay.
 */
export function keepPicture({ src, color }: Picture): void {
  const address = addressOf(src)
  if (!address || keptImages.has(address)) return
  const image = new Image()
  // A picture with a colour is shown as a mask. Browsers load masks with CORS, and keep them apart from other pictures.
  if (color) image.crossOrigin = 'anonymous'
  keptImages.set(address, image)
  image.onload = () => document.createElement('canvas').getContext('2d')?.drawImage(image, 0, 0)
  image.onerror = () => keptImages.delete(address)
  const whenIdle = globalThis.requestIdleCallback ?? setTimeout
  whenIdle(() => {
    image.src = address
  })
}

/**
 * Decodes the drawings of hidden nodes in idle time, one by one. Otherwise the browser would decode them in the frame
 * that first shows them, and several at once would delay that frame. Pictures from files aren't decoded here.
 */
export class PicturesAhead {
  /** The decoded pictures. This map keeps them, because the browser forgets a picture that nothing refers to. */
  private readonly decoded = new WeakMap<Node, HTMLImageElement>()
  /** The pictures that must still be decoded, by their `src`. For each picture, one of the nodes that show it. */
  private readonly undecoded = new Map<string, Node>()

  add(node: Node): void {
    if (node.visual?.kind !== 'picture' || typeof requestIdleCallback === 'undefined') return
    if (this.undecoded.size === 0) requestIdleCallback(this.readNext)
    this.undecoded.set(node.visual.src, node)
  }

  private readonly readNext = (): void => {
    const [name, node] = this.undecoded.entries().next().value!
    this.undecoded.delete(name)
    if (this.undecoded.size > 0) requestIdleCallback(this.readNext)
    const { visual } = node
    const src = visual?.kind === 'picture' ? addressOf(visual.src) : ''
    if (src.startsWith('data:')) this.decoded.set(node, Object.assign(new Image(), { src }))
  }
}
