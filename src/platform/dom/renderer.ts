import { guarded } from '../base/errors'
import { CHANGE, type Node, type TreeWatcher } from '../engine/node'
import type { Visual } from '../engine/visual'
import { PageVideo } from '../host/page-video'
import { topCover } from '../ui/reach'
import { Covered } from './covered'
import { createField, updateField } from './fields'
import { arrange } from './order'
import { owners } from './owners'
import { PicturesAhead } from './pictures'
import { boxStyles, fieldStyles, pictureStyles, restyle, type Styles, textStyles } from './styles'
import { fitted, mustFit, writeText } from './text'
import { createWebPage, openWebPage } from './web'

/** The elements that show a node, and what the renderer last wrote to them. */
class View {
  readonly element = document.createElement('div')
  /** What has changed since the last frame, as `CHANGE` flags. */
  changes = 0
  /** Whether the element already has its styles and children, which are written when the node is first shown. */
  filled = false
  children: Element[] = []
  /** The styles that were last written for the node's place. */
  place: Styles = {}
  /** The styles that were last written for the visual. */
  looks: Styles = {}
  visual: Visual | null = null
  /** The element in which the visual is drawn. */
  surface: HTMLElement | null = null
  /** What the function `surfaceKind` last gave for the node. */
  surfaceKind = ''
  /** The node's width when its text was last fitted to it. */
  fittedTo = 0
  /** The node's last position, scale, rotation and alpha, as one text. A change of this text counts as a movement. */
  spot = ''
  /** The number of the frame in which the node last moved. */
  movedAt = Number.NEGATIVE_INFINITY
  layer = false

  constructor(readonly node: Node) {
    owners.set(this.element, node)
  }
}

/**
 * The renderer hides the nodes behind a modal window from assistive tools. The renderer looks for these nodes only once
 * in this many frames, and only if something has changed.
 */
const FRAMES_A_LOOK = 15

/** Shows the tree of nodes on the page. In each frame, the renderer writes only what has changed. */
export class Renderer implements TreeWatcher {
  /** A node that leaves the tree keeps its view, so that it needs no new elements if it comes back. */
  private readonly views = new WeakMap<Node, View>()
  private readonly ahead = new PicturesAhead()
  private waiting: View[] = []
  private frame = 0
  /**
   * The number of the last frame in which the window's size changed. Nodes that get a new place in this frame aren't
   * animated, so the browser needn't draw them on a layer of their own.
   */
  private resizedAt = 0
  /** The number of device pixels for each pixel of the design (`DESIGN`). */
  private density = 0
  private readonly covered = new Covered()
  private mayCover = false

  constructor(
    private readonly root: Node,
    private readonly stage: HTMLElement,
  ) {
    stage.append(this.viewOf(root).element)
  }

  changed(node: Node, what: number): void {
    const view = this.views.get(node)
    if (!view) {
      if (what & CHANGE.visual) this.ahead.add(node)
      // If a node becomes visible or is about to move for the first time, its parent must add an element for the node.
      if (isWanted(node) && node.parent && what & CHANGE.place) this.changed(node.parent, CHANGE.children)
      return
    }
    if (view.changes === 0) this.waiting.push(view)
    view.changes |= what
  }

  /** Writes to the page all that has changed since the last call. */
  draw(): void {
    this.frame++
    const { waiting } = this
    this.waiting = []
    for (const view of waiting) {
      const { changes, filled } = view
      view.changes = 0
      if (changes & CHANGE.place) this.place(view)
      if (filled) this.update(view, changes)
    }
    this.mayCover ||= waiting.length > 0
    if (!this.mayCover || this.frame % FRAMES_A_LOOK > 0) return
    this.mayCover = false
    this.covered.update(this.below(topCover()))
  }

  /** The elements behind the node: those of its earlier siblings, and of the earlier siblings of its ancestors. */
  private below(node: Node | null): Set<Element> {
    const found = new Set<Element>()
    for (let at = node; at?.parent; at = at.parent)
      for (const layer of at.parent.children.slice(0, at.parent.children.indexOf(at))) {
        const view = this.views.get(layer)
        if (view) found.add(view.element)
      }
    return found
  }

  private viewOf(node: Node): View {
    let view = this.views.get(node)
    if (!view) {
      view = new View(node)
      this.views.set(node, view)
      this.place(view)
    }
    return view
  }

  private place(view: View): void {
    const { node, element } = view
    if (node === this.root) this.measureWindow()
    if (element.hidden === node.visible) element.hidden = !node.visible
    if (view.filled ? !node.visible : !isWanted(node)) return
    const styles: Styles = { width: `${node.width}px`, height: `${node.height}px` }
    if (node === this.root) styles.zoom = `${zoomOf(node)}`
    this.position(view, styles)
    if (node.pivotX || node.pivotY) styles.transformOrigin = `${node.pivotX * 100}% ${node.pivotY * 100}%`
    if (node.alpha < 1) styles.opacity = `${Math.max(0, node.alpha)}`
    if (node.faded) styles.filter = 'grayscale(1)'
    if (node.clipped) styles.overflow = 'clip'
    restyle(element, view.place, styles)
    view.place = styles
    if (!view.filled) {
      view.filled = true
      this.update(view, CHANGE.children | CHANGE.visual | CHANGE.access)
    }
  }

  /**
   * Writes the node's position. A node that lies still gets `left` and `top` instead of a transform, because each
   * transform costs the browser time in every frame in which anything moves.
   */
  private position(view: View, styles: Styles): void {
    const { node } = view
    const zoom = node === this.root ? zoomOf(node) : 1
    const [across, down] = [node.scaleX / zoom, node.scaleY / zoom]
    const upright = across === 1 && down === 1 && node.rotation === 0
    const corner = node.origin()
    let [x, y] = [corner.x / zoom, corner.y / zoom]
    if (upright) {
      // Rounded to whole pixels of the device, so that letters stay sharp.
      x = Math.round(x * this.density) / this.density
      y = Math.round(y * this.density) / this.density
    }
    const turned = upright ? '' : ` rotate(${node.rotation}deg) scale(${across}, ${down})`
    const spot = `translate(${x}px, ${y}px)${turned}`
    if (this.needsLayer(view, `${spot} ${node.alpha}`)) styles.willChange = 'transform, opacity'
    if (view.layer || turned) styles.transform = spot
    else {
      if (x) styles.left = `${x}px`
      if (y) styles.top = `${y}px`
    }
  }

  /**
   * Whether the browser draws the node on a layer of its own, so that it moves smoothly. The node gets a layer when it
   * is about to move or has moved twice in a row, and keeps the layer for good, because removing and adding layers
   * costs far more time than keeping them.
   */
  private needsLayer(view: View, spot: string): boolean {
    const { movedAt, spot: before } = view
    view.spot = spot
    view.layer ||= view.node.moves
    if (view.layer || !before || before === spot || this.resizedAt === this.frame) return view.layer
    view.movedAt = this.frame
    view.layer = this.frame - movedAt <= 2
    return view.layer
  }

  private measureWindow(): void {
    this.resizedAt = this.frame
    const zoom = zoomOf(this.root)
    const density = zoom * devicePixelRatio
    // Zooming the page changes only the zoom of the stage, and not the density.
    this.stage.style.setProperty('--zoom', `${zoom}`)
    if (density === this.density) return
    this.density = density
    this.stage.style.setProperty('--pixel', `${1 / density}px`)
    const again = (node: Node) => {
      for (const child of node.children) {
        this.changed(child, CHANGE.place)
        again(child)
      }
    }
    again(this.root)
  }

  private update(view: View, changes: number): void {
    const { node, element } = view
    // An error in one visual is reported, and all other nodes are still drawn.
    guarded('drawing', () => this.paint(view))
    if (changes & CHANGE.children) {
      // Children that have never been visible get no elements, unless they are about to move.
      const shown = node.children.filter((child) => isWanted(child) || this.views.has(child))
      const wanted = shown.map((child) => this.viewOf(child).element)
      arrange(element, view.children, wanted)
      view.children = wanted
    }
    if (node.access || changes & CHANGE.access) describe(view)
  }

  private paint(view: View): void {
    const { node } = view
    const { visual } = node
    const kind = surfaceKind(view)
    const isUnfitted = visual?.kind === 'text' && mustFit(visual.style) && view.fittedTo !== node.width
    if (visual === view.visual && kind === view.surfaceKind && !isUnfitted) return
    if (kind !== view.surfaceKind || visual?.kind !== view.visual?.kind) replaceSurface(view, kind)
    const before = view.visual
    view.visual = visual
    view.fittedTo = node.width
    if (!visual || !view.surface) return
    const looks = draw(visual, view.surface, node, before)
    restyle(view.surface, view.looks, looks)
    view.looks = looks
  }
}

/**
 * Whether the node needs an element. A hidden node that will move gets its element in advance, because creating the
 * element later would delay the first frame of the movement.
 */
const isWanted = (node: Node) => node.visible || node.moves

/**
 * The scale from the design to the window. It is written as CSS `zoom` and not as a transform, so that letters are
 * drawn at the size in which they are seen. If the scales for width and height differ, `zoom` gets the larger one, and
 * a transform corrects the other direction.
 */
const zoomOf = (root: Node) => Math.max(root.scaleX, root.scaleY) || 1

/**
 * The kind of element in which a node's visual is drawn. 'same' means the element of the node itself. If the node has
 * children, the visual gets an element of its own instead, because it could push, cut or blur them.
 */
function surfaceKind({ node, layer }: View): string {
  const { visual, children } = node
  if (!visual) return ''
  if (visual.kind === 'input') return visual.multiline ? 'textarea' : 'input'
  if (visual.kind === 'web') return 'iframe'
  if (visual.kind === 'video') return 'div'
  return children.length > 0 || isApart(visual, layer) ? 'div' : 'same'
}

/** Whether the visual needs an element of its own even if the node has no children. */
function isApart(visual: Visual, layer: boolean): boolean {
  if (visual.kind === 'box') return Boolean(visual.style.blur || visual.style.edge)
  // If the node's element is a layer and has a mask, Safari shows a line of the colour along the mask's edge.
  return layer && visual.kind === 'picture' && Boolean(visual.color)
}

function replaceSurface(view: View, kind: string): void {
  const { element, surface, node } = view
  if (surface === element) {
    restyle(element, view.looks, {})
    for (const part of [...element.childNodes]) if (!view.children.includes(part as Element)) part.remove()
  } else surface?.remove()
  view.looks = {}
  view.surfaceKind = kind
  view.surface = kind === '' ? null : kind === 'same' ? element : createSurface(node, kind)
  if (view.surface && view.surface !== element) element.prepend(view.surface)
}

function createSurface(node: Node, kind: string): HTMLElement {
  if (node.visual?.kind === 'input') return createField(node, node.visual)
  if (kind === 'iframe') return createWebPage(node)
  const surface = document.createElement('div')
  surface.className = 'own'
  return surface
}

/** Writes the visual's content into the element `surface` and returns the styles for it. */
function draw(visual: Visual, surface: HTMLElement, node: Node, before: Visual | null): Styles {
  switch (visual.kind) {
    case 'box':
      return boxStyles(visual.style)
    case 'picture':
      return pictureStyles(visual)
    case 'text': {
      const { runs, style } = fitted(visual, node.width)
      writeText(surface, runs, style)
      return textStyles(style)
    }
    case 'input':
      updateField(surface as HTMLInputElement, visual)
      return fieldStyles(visual.style)
    case 'video':
      if (visual.decoder instanceof PageVideo) surface.replaceChildren(visual.decoder.element)
      return {}
    case 'web':
      if (before?.kind !== 'web' || before.url !== visual.url) openWebPage(surface as HTMLIFrameElement, visual.url)
      return {}
  }
}

/** Writes role and name for assistive tools and tests. A text field needs no role, because browsers give it one. */
function describe({ node, element, surface }: View): void {
  const { access, visual } = node
  if (visual?.kind === 'input') {
    surface!.ariaLabel = access?.name || null
    return
  }
  const off = access && node.grayed && !node.touchable ? 'true' : null
  setAttribute(element, 'role', access?.role)
  setAttribute(element, 'aria-label', access?.name)
  setAttribute(element, 'aria-checked', access?.checked?.toString())
  setAttribute(element, 'aria-disabled', off)
  // With -1 the element can have the focus, but the browser's Tab key skips the element, because `moveFocus` handles
  // the Tab key.
  setAttribute(element, 'tabindex', access && '-1')
}

function setAttribute(element: Element, name: string, value: string | null | undefined): void {
  if (!value) element.removeAttribute(name)
  else if (element.getAttribute(name) !== value) element.setAttribute(name, value)
}
