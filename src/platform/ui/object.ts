import type { Listener } from '../base/emitter'
import type { Point } from '../base/geometry'
import { Node } from '../engine/node'
import { stage } from '../engine/stage'
import type { RelationSide } from './package'
import { Relations } from './relations'
import type { TouchPhase, UiTouch } from './touch'

/** Why an object is hidden although its own `visible` is on. */
export const HIDDEN = { page: 1, group: 2, choice: 4 } as const

/** What every object of the UI shares. */
export class UiObject extends Node {
  /** The UI root, once there is one. */
  static root: UiObject | null = null

  /** Catches touches on its own area, beside those that its children catch. */
  opaque = false

  private wished = true
  private hidden = 0
  private membership: UiObject | null = null
  /** Its members, and where it stood when they last moved with it. */
  private crew: { members: UiObject[]; x: number; y: number } | null = null
  private carriedX = 0
  private carriedY = 0
  private ties: Relations | null = null
  private clickHandler: ((touch: UiTouch) => void) | null = null

  /** Whether it is shown: by its own wish, its group and its controllers' pages. */
  override get visible(): boolean {
    return super.visible
  }
  override set visible(value: boolean) {
    this.wished = value
    super.visible = value && this.hidden === 0
  }

  /** Hides it for one more reason, or takes that reason back. */
  hideFor(reason: number, hide: boolean): void {
    this.hidden = hide ? this.hidden | reason : this.hidden & ~reason
    super.visible = this.wished && this.hidden === 0
  }

  /** Off is grayed and not touchable. */
  get enabled(): boolean {
    return this.touchable && !this.grayed
  }
  set enabled(value: boolean) {
    this.grayed = !value
    this.touchable = value
  }

  // Texts, pictures and colours can be set on every object; those that show none ignore them.

  get text(): string {
    return ''
  }
  set text(_value: string) {}
  /** The address of its picture. */
  get icon(): string {
    return ''
  }
  set icon(_value: string) {}
  get color(): string {
    return ''
  }
  set color(_value: string) {}

  /** Puts it into the middle of its parent, or of the screen while it has none. */
  center(): void {
    const place = this.parent ?? UiObject.root
    if (!place) return
    const share = this.pivotAsAnchor ? { x: this.pivotX, y: this.pivotY } : { x: 0, y: 0 }
    this.setPosition(
      (place.width - this.width) / 2 + share.x * this.width,
      (place.height - this.height) / 2 + share.y * this.height,
    )
  }

  /** The sibling that it moves and hides with: a group, or the heart of a piece, as the picture is for its frame. */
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

  /** How far its relations and its group have moved it since it was built. */
  get shift(): Point {
    return { x: this.carriedX + (this.ties?.dx ?? 0), y: this.carriedY + (this.ties?.dy ?? 0) }
  }

  /** Whether it stands in the running scene. */
  get onStage(): boolean {
    return stage.root.isAncestorOf(this)
  }

  get relations(): Relations | null {
    return this.ties
  }

  /** Follows the changes of another object from now on; it does not become equal to it. */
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

  /** The one click handler that the next one replaces, for rows that are filled again and again. */
  setClick(handler: ((touch: UiTouch) => void) | null): void {
    this.clickHandler = handler
  }

  /** What the kind itself does about a touch, before its listeners hear of it. */
  touched(phase: TouchPhase, touch: UiTouch): void {
    if (phase === 'click') this.clickHandler?.(touch)
  }

  /** Takes the turn of a wheel; false leaves it to the parent. */
  wheeled(_dx: number, _dy: number): boolean {
    return false
  }

  /** Whether a touch on its own area is meant for it. */
  get catchesTouches(): boolean {
    return this.opaque || this.hearsClicks || this.hasListener('touchBegin')
  }

  get hearsClicks(): boolean {
    return this.clickHandler !== null || this.hasListener('click')
  }

  /** It came on stage, alone or with an ancestor. */
  entered(): void {}

  /** A child that changed its size or was shown or hidden. */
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
