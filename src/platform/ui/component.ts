import type { Node } from '../engine/node'
import type { UiController } from './controller'
import { UiObject } from './object'
import type { ComponentDef } from './package'
import type { PageLinks } from './page-links'
import { UiTransition } from './transition'

const NO_SETTINGS = {}

/** The class for components of packages. A component is an object with children, controllers and transitions. */
export class UiComponent extends UiObject {
  /** The definition from which the component was built; null if only code has made it. */
  def: ComponentDef | null = null
  readonly controllers: UiController[] = []
  private readonly transitions: UiTransition[] = []
  private links: PageLinks[] | null = null

  /** Settings from the package that only the component's own class reads. */
  custom: Record<string, unknown> = NO_SETTINGS

  /**
   * Called as soon as the children exist and have the sizes from the package. Derived classes such as `UiProgress`
   * override this method.
   */
  built(): void {}

  /** Called once, when the component and all its children are complete. Screens override it. */
  constructed(): void {}

  /** The child with this name, or with a path such as "frame.btn_close"; null if there is none. */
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

  /** The controller with this name. A path such as "label_cardtag.cCardTag" names the controller of a child. */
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

  // The methods below do nothing if the controller, child or transition is missing.

  setPage(controller: string, page: number | string): void {
    this.getController(controller)?.select(page)
  }

  setText(child: string, text: string | number): void {
    const found = this.getChild(child)
    if (found) found.text = String(text)
  }

  /** Plays a transition. If the component has no transition with this name, `onEnd` is called at once. */
  play(transition: string, onEnd?: () => void, times?: number, delay?: number): void {
    const found = this.getTransition(transition)
    if (found) found.play(onEnd, times, delay)
    else onEnd?.()
  }

  // The component shows its title and icon by its children named "title" and "icon".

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

  /** Called by the factory for each child that looks different on different pages of a controller. */
  follow(link: PageLinks): void {
    this.links ??= []
    this.links.push(link)
    link.update()
  }

  /** Updates the children that depend on the controller's page. The controller calls this when its page has changed. */
  applyPages(controller: string): void {
    for (const link of this.links ?? []) if (link.follows(controller)) link.update()
  }
}
