import { UiComponent } from './component'
import type { UiController } from './controller'
import type { ButtonDef } from './package'
import { playSound, sounds } from './sounds'
import type { TouchPhase, UiTouch } from './touch'

const ROLES = { plain: 'button', check: 'checkbox', radio: 'radio' }

/**
 * A button. It looks different in each state: its controller "button" has the pages "up", "down", "selected" and
 * "disabled".
 */
export class UiButton extends UiComponent {
  mode: NonNullable<ButtonDef['mode']> = 'plain'
  /** The address of the sound for a press. Undefined stands for the common sound, "" for no sound. */
  sound: string | undefined
  label: string | undefined
  /** Whether a press changes `selected`. 'click' is sent in any case. */
  changeStateOnClick = true
  /** Whether the back key presses this button. Buttons with a name such as "btn_close" don't need this. */
  isWayBack = false
  private chosen = false
  private down = false
  private turns: { controller: UiController; page: string } | null = null

  constructor() {
    super()
    this.opaque = true
  }

  /**
   * Whether a check or radio button is switched on. A change by the player sends 'changed', and then 'click'. A change
   * by code sends nothing.
   */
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

  /** Describes the button to assistive tools. If `label` is undefined, the button's text is its name. */
  describe(): void {
    const checked = this.mode === 'plain' ? undefined : this.chosen
    this.access = { role: ROLES[this.mode], name: this.label ?? '', checked }
  }

  /**
   * Makes the button a tab. A press selects `page` in the controller, and the button looks selected as long as this
   * page is selected. A press that switches a check button off selects another page.
   */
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
      // A finger that scrolls or drags won't press the button, so the button doesn't look pressed.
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
