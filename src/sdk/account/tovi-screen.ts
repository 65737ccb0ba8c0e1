// biome-ignore-all lint/complexity/noThisInStatic: the static opens the class that it is called on
import { UiComponent } from '../../platform/ui/component'
import { sdk } from '../core/ports'
import { createToviComp } from './screen-mount'
import type { LoadingOptions } from './tovi-loading'
import { Waiting } from './waiting'

/** A screen of the SDK's package. It binds its children in `open` and closes itself by `dispose`. */
export abstract class ToviScreen<Data = undefined> extends UiComponent {
  static readonly PACK_URL: string = ''

  private readonly waiting = new Waiting()

  /** Before the screen is seen. */
  protected abstract open(data: Data): void

  static mountToRoot<Data, Screen extends ToviScreen<Data>>(
    this: { new (): Screen; PACK_URL: string },
    _flag: boolean,
    data: Data,
  ): Promise<Screen> {
    return createToviComp(this.PACK_URL, this, (screen) => screen.open(data))
  }

  /** A spinner until the next reply comes or the screen closes. */
  protected wait(options: LoadingOptions = {}): void {
    this.waiting.show(options)
  }

  /**
   * For what waits for an answer: ends the spinner, and runs only while the screen is open and belongs to
   * the login that is going on.
   */
  protected reply<Args extends unknown[]>(run: (...args: Args) => void): (...args: Args) => void {
    const answer = sdk.api.forThisLogin(run)
    return (...args) => {
      this.waiting.hide()
      if (!this.isDisposed) answer(...args)
    }
  }

  protected override onDisposed(): void {
    super.onDisposed()
    this.waiting.hide()
  }
}
