// biome-ignore-all lint/complexity/noThisInStatic: the static opens the class that it is called on
import { UiComponent } from '../../platform/ui/component'
import type { UiController } from '../../platform/ui/controller'
import type { UiObject } from '../../platform/ui/object'
import { createToviComp } from './screen-mount'
import type { LoadingOptions } from './tovi-loading'
import { Waiting } from './waiting'

const WINDOW = 'window'

/** Base of the SDK's screens. `open` sets a screen up, `dispose` closes it. */
export abstract class ToviScreen<Data = undefined> extends UiComponent {
  static readonly PACK_URL: string = ''

  private readonly waiting = new Waiting()

  /** Fills the screen with `data` and connects its buttons, before it is shown. */
  protected abstract open(data: Data): void

  // Children and controllers are also looked for in the screen's child "window".

  override getChild<T extends UiObject = UiObject>(name: string): T | null {
    return super.getChild<T>(name) ?? (name === WINDOW ? null : super.getChild<T>(`${WINDOW}.${name}`))
  }
  override getController(name: string): UiController | null {
    return super.getController(name) ?? this.getChild<UiComponent>(WINDOW)?.getController(name) ?? null
  }

  static mountToRoot<Data, Screen extends ToviScreen<Data>>(
    this: { new (): Screen; PACK_URL: string },
    _flag: boolean,
    data: Data,
  ): Promise<Screen> {
    return createToviComp(this.PACK_URL, this, (screen) => screen.open(data))
  }

  protected onPress(button: string, run: () => void): void {
    this.getChild(button)?.onClick(run)
  }

  /** Shows a spinner until the next reply comes or the screen closes. */
  protected wait(options: LoadingOptions = {}): void {
    this.waiting.show(options)
  }

  /**
   * Whether a spinner is shown. A spinner blocks touches but not the keyboard, so handlers of the Enter key have to
   * check `isWaiting`.
   */
  protected get isWaiting(): boolean {
    return this.waiting.isShown
  }

  /** Wraps the callback of a request: hides the spinner, and calls `run` only while the screen is open. */
  protected reply<Args extends unknown[]>(run: (...args: Args) => void): (...args: Args) => void {
    return (...args) => {
      this.waiting.hide()
      if (!this.isDisposed) run(...args)
    }
  }

  protected override onDisposed(): void {
    super.onDisposed()
    this.waiting.hide()
  }
}
