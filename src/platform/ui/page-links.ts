import type { UiBox } from './box'
import type { UiComponent } from './component'
import { HIDDEN, type UiObject } from './object'
import type { ChildDef, PageValues } from './package'
import type { UiText } from './text'
import { type Tween, tweenValue } from './tween'

type Key = keyof PageValues
type Value = PageValues[Key]
type Property = [get: (object: UiObject) => Value, set: (object: UiObject, value: never) => void]

/**
 * How to read and write each property that a page can change. `x`, `y`, `w` and `h` don't count how far relations and
 * the group have moved or stretched the child.
 */
const PROPERTIES: Record<Key, Property> = {
  x: [(o) => o.x - o.shift.x, (o, v: number) => (o.x = v + o.shift.x)],
  y: [(o) => o.y - o.shift.y, (o, v: number) => (o.y = v + o.shift.y)],
  w: [(o) => o.width - (o.relations?.dw ?? 0), (o, v: number) => (o.width = v + (o.relations?.dw ?? 0))],
  h: [(o) => o.height - (o.relations?.dh ?? 0), (o, v: number) => (o.height = v + (o.relations?.dh ?? 0))],
  alpha: [(o) => o.alpha, (o, v: number) => (o.alpha = v)],
  scale: [(o) => o.scale, (o, v: number) => (o.scale = v)],
  rotation: [(o) => o.rotation, (o, v: number) => (o.rotation = v)],
  grayed: [(o) => o.grayed, (o, v: boolean) => (o.grayed = v)],
  touchable: [(o) => o.touchable, (o, v: boolean) => (o.touchable = v)],
  text: [(o) => o.text, (o, v: string) => (o.text = v)],
  color: [(o) => o.color, (o, v: string) => (o.color = v)],
  size: [(o) => (o as UiText).fontSize, (o, v: number) => ((o as UiText).fontSize = v)],
  url: [(o) => o.icon, (o, v: string) => (o.icon = v)],
  style: [(o) => (o as UiBox).style, (o, v: UiBox['style']) => ((o as UiBox).style = v)],
  face: [
    (o) => (o as UiComponent).getController('face')?.selectedPage,
    (o, v: string) => (o as UiComponent).setPage('face', v),
  ],
}

/** Shows, hides and changes a child according to the selected pages of its component's controllers. */
export class PageLinks {
  /**
   * The child's own values of the properties that the selected page has changed. The child gets them back on other
   * pages.
   */
  private readonly own: PageValues = {}
  private readonly held: PageValues = {}
  private gliding: Tween[] = []

  constructor(
    private readonly component: UiComponent,
    private readonly child: UiObject,
    private readonly def: Pick<ChildDef, 'pages' | 'on' | 'glide'>,
  ) {
    // The component calls `update` when one of its own controllers changes. Controllers of its children
    // ("child.controller") must be listened to here.
    for (const name in { ...def.pages, ...def.on })
      if (name.includes('.')) component.getController(name)?.on('changed', this.update, this)
  }

  follows(controller: string): boolean {
    const { pages, on } = this.def
    return !!(pages?.[controller] ?? on?.[controller])
  }

  update(): void {
    const { pages, on } = this.def
    if (pages) this.child.hideFor(HIDDEN.page, !this.isShownOn(pages))
    if (on) this.take(on)
  }

  private isShownOn(pages: Record<string, string[]>): boolean {
    for (const name in pages) {
      const controller = this.component.getController(name)
      if (controller && !pages[name]!.includes(controller.selectedPage)) return false
    }
    return true
  }

  private take(on: Record<string, Record<string, PageValues>>): void {
    // Finishes running animations first. Otherwise a value halfway through an animation could be kept in `own` as the
    // child's own value.
    for (const tween of this.gliding) tween.kill(true)
    this.gliding = []
    const wanted: PageValues = {}
    for (const name in on) Object.assign(wanted, on[name]![this.component.getController(name)?.selectedPage ?? ''])
    for (const key in this.held) if (!(key in wanted)) this.release(key as Key)
    for (const key in wanted) this.hold(key as Key, wanted[key as Key])
  }

  private hold(key: Key, value: Value): void {
    if (key in this.held && this.held[key] === value) return
    if (!(key in this.own)) Object.assign(this.own, { [key]: PROPERTIES[key][0](this.child) })
    Object.assign(this.held, { [key]: value })
    this.set(key, value)
  }

  private release(key: Key): void {
    this.set(key, this.own[key])
    delete this.own[key]
    delete this.held[key]
  }

  private set(key: Key, value: Value): void {
    const [get, set] = PROPERTIES[key]
    const { child } = this
    const { glide } = this.def
    if (!glide || typeof value !== 'number' || !child.onStage) set(child, value as never)
    else this.gliding.push(tweenValue(child, glide, get(child) as number, value, (at) => set(child, at as never)))
  }
}
