import { UiComponent } from './component'
import type { UiController } from './controller'
import type { ButtonDef } from './package'
import { playSound, sounds } from './sounds'
import type { TouchPhase, UiTouch } from './touch'

const ROLES = { plain: 'button', check: 'checkbox', radio: 'radio' }

/** Shows its state as the page "up", "down", "selected" or "disabled" of its controller "button". */
export class UiButton extends UiComponent {
  mode: NonNullable<ButtonDef['mode']> = 'plain'
  /** The address of the sound of a press; the common one by default, "" for none. */
  sound: string | undefined
  label: string | undefined
  /** Off, a press is heard but `selected` stays. */
  changeStateOnClick = true
  /** The back key presses it, although its name doesn't say so. */
  isWayBack = false
  private chosen = false
  private down = false
  private turns: { controller: UiController; page: string } | null = null

  constructor() {
    super()
    this.opaque = true
  }

  /** Set by code it sends no 'changed'; the player's own change does, before the click is heard. */
  get selected(): boolean {
    return this.chosen
  }
  set selected(value: boolean) {
    if (value === this.chosen || this.mode === 'plain') return
    this.chosen = value
    this.describe()
    this.showState()
  }

  override get grayed(): boolean {
    return super.grayed
  }
  override set grayed(value: boolean) {
    super.grayed = value
    this.showState()
  }

  override get faded(): boolean {
    return super.faded && !this.getController('button')?.hasPage('disabled')
  }

  /** Tells assistive tools what it is. Without a label they read the words that it shows. */
  describe(): void {
    const checked = this.mode === 'plain' ? undefined : this.chosen
    this.access = { role: ROLES[this.mode], name: this.label ?? '', checked }
  }

  /** Stands for a page of a controller, as tabs do: a press turns to it, and the page's turning selects the button. */
  standFor(controller: UiController, page: string): void {
    this.turns = { controller, page }
    controller.on('changed', this.followPage, this)
    this.followPage()
  }

  private followPage(): void {
    if (this.turns) this.selected = this.turns.controller.selectedPage === this.turns.page
  }

  override touched(phase: TouchPhase, touch: UiTouch): void {
    if (phase === 'click') this.press()
    else {
      // A finger that scrolls or drags will press nothing.
      const down = touch.clickable && (phase === 'touchBegin' || (phase === 'touchMove' && this.down))
      if (down !== this.down) {
        this.down = down
        this.showState()
      }
    }
    super.touched(phase, touch)
  }

  private press(): void {
    playSound(this.sound ?? sounds.buttonSound, sounds.buttonVolume)
    if (this.changeStateOnClick && this.mode !== 'plain' && !(this.mode === 'radio' && this.chosen)) {
      this.selected = !this.chosen
      this.emit('changed', this)
    }
    if (!this.turns) return
    const { controller, page } = this.turns
    if (this.mode !== 'check' || this.chosen) controller.selectedPage = page
    else controller.selectedPage = controller.pages.find((other) => other !== page) ?? page
  }

  private showState(): void {
    const controller = this.getController('button')
    if (!controller) return
    const wanted = [
      this.grayed && 'disabled',
      this.down && 'down',
      this.chosen && 'selected',
      this.chosen && 'down',
      'up',
    ]
    const page = wanted.find((name) => name && controller.hasPage(name))
    if (page) controller.selectedPage = page
  }
}
