import { HIDDEN, UiObject } from './object'

/** Has no looks: its members, which are its siblings, move and hide with it. */
export class UiGroup extends UiObject {
  private lastX = 0
  private lastY = 0

  get members(): UiObject[] {
    return (this.parent?.children ?? []).filter((c): c is UiObject => c instanceof UiObject && c.group === this)
  }

  protected override onPlaced(): void {
    const dx = this.x - this.lastX
    const dy = this.y - this.lastY
    this.lastX = this.x
    this.lastY = this.y
    for (const member of this.members) member.setPosition(member.x + dx, member.y + dy)
    super.onPlaced()
  }

  protected override onShown(): void {
    for (const member of this.members) member.hideFor(HIDDEN.group, !this.visible)
    super.onShown()
  }
}
