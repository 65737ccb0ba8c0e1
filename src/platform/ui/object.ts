import type { Listener } from '../base/emitter'
import type { Point } from '../base/geometry'
import { Node } from '../engine/node'
import { stage } from '../engine/stage'
import type { RelationSide } from './package'
import { Relations } from './relations'
import type { TouchPhase, UiTouch } from './touch'

/** Reasons for which an object is hidden although its own `visible` is on, as flags. */
export const HIDDEN = { page: 1, group: 2, choice: 4 } as const

export class UiObject extends Node {
  /** The parent of all screens; null until `ensureUiRoot` creates it. */
  static root: UiObject | null = null

  /** Whether the object catches touches on its own area, also where it has no children. */
  opaque = false

  private wished = true
  private hidden = 0
  private membership: UiObject | null = null
  /** The objects whose `group` is this object, and this object's position when it last moved them. */
  private crew: { members: UiObject[]; x: number; y: number } | null = null
  private carriedX = 0
  private carriedY = 0
  private ties: Relations | null = null
  private clickHandler: ((touch: UiTouch) => void) | null = null

  /** False while the object's group or the page of a controller hides the object, even if `visible` was set to true. */
  override get visible(): boolean {
    return super.visible
  }
  override set visible(value: boolean) {
    this.wished = value
    super.visible = value && this.hidden === 0
  }

  /** Adds or removes a reason, from `HIDDEN`, for which the object is hidden. */
  hideFor(reason: number, hide: boolean): void {
    this.hidden = hide ? this.hidden | reason : this.hidden & ~reason
    super.visible = this.wished && this.hidden === 0
  }

  /** False if the object is grayed or isn't touchable. Setting this changes both. */
  get enabled(): boolean {
    return this.touchable && !this.grayed
  }
  set enabled(value: boolean) {
    this.grayed = !value
    this.touchable = value
  }

  // Texts, pictures and colours are ignored here. The classes of objects that show a text, picture or colour override
  // these properties.

  get text(): string {
    return ''
  }
  set text(_value: string) {}
  /** The address of the object's picture. */
  get icon(): string {
    return ''
  }
  set icon(_value: string) {}
  get color(): string {
    return ''
  }
  set color(_value: string) {}

  /** Puts the object into the middle of its parent, or of the screen if it has no parent. */
  center(): void {
    const place = this.parent ?? UiObject.root
    if (!place) return
    const share = this.pivotAsAnchor ? { x: this.pivotX, y: this.pivotY } : { x: 0, y: 0 }
    this.setPosition(
      (place.width - this.width) / 2 + share.x * this.width,
      (place.height - this.height) / 2 + share.y * this.height,
    )
  }

  /** The sibling with which the object moves, appears and is hidden: a `UiGroup` or any other object. */
  get group(): UiObject | null {
    return this.membership
  }
  set group(group: UiObject | null) {
    const before = this.membership?.crew
    if (before) before.members = before.members.filter((member) => member !== this)
    this.membership = group
    if (group) {
      group.crew ??= { members: [], x: group.x, y: group.y }
      group.crew.members.push(this)
    }
    this.hideFor(HIDDEN.group, group ? !group.visible : false)
  }

  get members(): readonly UiObject[] {
    return this.crew?.members ?? []
  }

  /** How far the object's relations and its group have moved it since it was built. */
  get shift(): Point {
    return { x: this.carriedX + (this.ties?.dx ?? 0), y: this.carriedY + (this.ties?.dy ?? 0) }
  }

  /** Whether the object is in the running scene. */
  get onStage(): boolean {
    return stage.root.isAncestorOf(this)
  }

  get relations(): Relations | null {
    return this.ties
  }

  /**
   * Ties the object to `target`. When `target` moves or changes its size, the object moves or stretches, so that the
   * given sides keep their distance.
   */
  addRelation(target: Node, ...sides: RelationSide[]): void {
    this.ties ??= new Relations(this)
    this.ties.add(target, sides)
  }

  removeRelation(target: Node): void {
    this.ties?.remove(target)
  }

  onClick(listener: (touch: UiTouch) => void, owner?: unknown): void {
    this.on('click', listener as Listener, owner)
  }

  /**
   * Replaces the click handler. List items use this method instead of `onClick`, which would add one more listener each
   * time the item is filled.
   */
  setClick(handler: ((touch: UiTouch) => void) | null): void {
    this.clickHandler = handler
  }

  /** Handles a touch in the object itself. The object's listeners are called afterwards. */
  touched(phase: TouchPhase, touch: UiTouch): void {
    if (phase === 'click') this.clickHandler?.(touch)
  }

  /** Called when the mouse wheel turns over the object. If it returns false, the parent is asked. */
  wheeled(_dx: number, _dy: number): boolean {
    return false
  }

  /** Whether the object catches touches on its own area, so that they don't reach what lies behind. */
  get catchesTouches(): boolean {
    return this.opaque || this.hearsClicks || this.hasListener('touchBegin')
  }

  get hearsClicks(): boolean {
    return this.clickHandler !== null || this.hasListener('click')
  }

  /** Called when the object comes into the scene, alone or with an ancestor. */
  entered(): void {}

  /** Called when a child has changed its size, has appeared or was hidden. */
  childChanged(_child: UiObject): void {}

  protected override onResized(oldWidth: number, oldHeight: number): void {
    this.ties?.ownerResized(this.width - oldWidth, this.height - oldHeight)
    super.onResized(oldWidth, oldHeight)
    if (this.parent instanceof UiObject) this.parent.childChanged(this)
  }

  protected override onPlaced(): void {
    const { crew, x, y } = this
    if (crew) {
      const [dx, dy] = [x - crew.x, y - crew.y]
      Object.assign(crew, { x, y })
      for (const member of crew.members) {
        if (member.ties?.pins(this)) continue
        member.carriedX += dx
        member.carriedY += dy
        member.setPosition(member.x + dx, member.y + dy)
      }
    }
    super.onPlaced()
  }

  protected override onShown(): void {
    for (const member of this.members) member.hideFor(HIDDEN.group, !this.visible)
    if (this.parent instanceof UiObject) this.parent.childChanged(this)
  }

  protected override onAdded(): void {
    if (this.onStage) enter(this)
  }

  protected override onDisposed(): void {
    this.ties?.clear()
    if (this.membership) this.group = null
    this.clickHandler = null
  }
}

function enter(node: Node): void {
  if (node instanceof UiObject) node.entered()
  for (const child of node.children) enter(child)
}
