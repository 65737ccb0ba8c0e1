import type { Node } from '../engine/node'
import type { UiController } from './controller'
import { UiObject } from './object'
import type { ComponentDef } from './package'
import type { PageLinks } from './page-links'
import { UiTransition } from './transition'

const NO_SETTINGS = {}

/** An object with children, controllers and transitions; what a package's component is built as. */
export class UiComponent extends UiObject {
  /** What it was built from, null for one made by code alone. */
  def: ComponentDef | null = null
  readonly controllers: UiController[] = []
  private readonly transitions: UiTransition[] = []
  private links: PageLinks[] | null = null

  /** Free settings from the package for the class that is bound to the component. */
  custom: Record<string, unknown> = NO_SETTINGS

  /** For kinds of components: the children exist, at the sizes of the package. */
  built(): void {}

  /** Runs once, when all children exist and have run their own. */
  constructed(): void {}

  /** The child of that name, or of a path such as "frame.btn_close"; null when there is none. */
  override getChild<T extends UiObject = UiObject>(name: string): T | null {
    const child = super.getChild(name)
    if (child || !name.includes('.')) return child as T | null
    let at: Node | null = this
    for (const part of name.split('.')) at = at?.getChild(part) ?? null
    return at as T | null
  }

  override getChildAt<T extends UiObject = UiObject>(index: number): T | null {
    return super.getChildAt(index) as T | null
  }

  /** Its controller of that name, or a child's by a path such as "label_cardtag.cCardTag". */
  getController(name: string): UiController | null {
    const dot = name.lastIndexOf('.')
    if (dot < 0) return this.controllers.find((c) => c.name === name) ?? null
    const child = this.getChild(name.slice(0, dot))
    return child instanceof UiComponent ? child.getController(name.slice(dot + 1)) : null
  }

  get transitionNames(): string[] {
    return Object.keys(this.def?.transitions ?? {})
  }

  getTransition(name: string): UiTransition | null {
    const found = this.transitions.find((t) => t.name === name)
    if (found) return found
    const defs = this.def?.transitions
    if (!defs || !Object.hasOwn(defs, name)) return null
    const made = new UiTransition(this, name, defs[name]!)
    this.transitions.push(made)
    return made
  }

  // Short forms that do nothing when the part is missing.

  setPage(controller: string, page: number | string): void {
    this.getController(controller)?.select(page)
  }

  setText(child: string, text: string | number): void {
    const found = this.getChild(child)
    if (found) found.text = String(text)
  }

  /** A missing transition counts as ended at once. */
  play(transition: string, onEnd?: () => void, times?: number, delay?: number): void {
    const found = this.getTransition(transition)
    if (found) found.play(onEnd, times, delay)
    else onEnd?.()
  }

  // Title and icon are children of these names.

  get title(): string {
    return this.getChild('title')?.text ?? ''
  }
  set title(value: string) {
    this.setText('title', value)
  }
  override get text(): string {
    return this.title
  }
  override set text(value: string) {
    this.title = value
  }
  override get icon(): string {
    return this.getChild('icon')?.icon ?? ''
  }
  override set icon(value: string) {
    const icon = this.getChild('icon')
    if (icon) icon.icon = value
  }
  /** The colour of the title. */
  override get color(): string {
    return this.getChild('title')?.color ?? ''
  }
  override set color(value: string) {
    const title = this.getChild('title')
    if (title) title.color = value
  }

  override entered(): void {
    const defs = this.def?.transitions
    for (const name in defs)
      if (defs[name]!.auto && this.getTransition(name)?.auto) this.getTransition(name)!.playOnStage()
  }

  /** For the factory: a child that follows the pages. */
  follow(link: PageLinks): void {
    this.links ??= []
    this.links.push(link)
    link.update()
  }

  /** For controllers: brings the children in line with that one's page. */
  applyPages(controller: string): void {
    for (const link of this.links ?? []) if (link.follows(controller)) link.update()
  }
}
