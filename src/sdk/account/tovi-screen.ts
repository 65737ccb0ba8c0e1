// biome-ignore-all lint/complexity/noThisInStatic: the static opens the class that it is called on
import { UiComponent } from '../../platform/ui/component'
import type { UiController } from '../../platform/ui/controller'
import type { UiObject } from '../../platform/ui/object'
import { createToviComp } from './screen-mount'
import type { LoadingOptions } from './tovi-loading'
import { Waiting } from './waiting'

const WINDOW = 'window'

/** A screen of the SDK's package. It binds its children in `open` and closes itself by `dispose`. */
export abstract class ToviScreen<Data = undefined> extends UiComponent {
  static readonly PACK_URL: string = ''

  private readonly waiting = new Waiting()

  /** Before the screen is seen. */
  protected abstract open(data: Data): void

  // What stands in the screen's window counts as its own.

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

  /** A spinner until the next reply comes or the screen closes. */
  protected wait(options: LoadingOptions = {}): void {
    this.waiting.show(options)
  }

  /** A spinner keeps fingers away, but not the keyboard. */
  protected get isWaiting(): boolean {
    return this.waiting.isShown
  }

  /** For what waits for an answer: ends the spinner, and runs only while the screen is open. */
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
