import { clock, type TimerId } from '../../platform/base/clock'
import { guarded } from '../../platform/base/errors'
import { UiComponent } from '../../platform/ui/component'
import { createToviComp } from './screen-mount'

export interface LoadingOptions {
  /** Shows a cancel button after `CANCEL_AFTER` milliseconds. */
  showCancel?: boolean
  onCancel?(): void
}

const CANCEL_AFTER = 3000

/** Pages (states) of the controller "showCancel", which shows or hides the cancel button. */
const SHOWN = 0
const HIDDEN = 1

/** A spinner above everything else. */
export class ToviLoadingComp extends UiComponent {
  static readonly PACK_URL = 'ui://tovi/LoadingComp'

  private timer: TimerId = 0

  static show(options: LoadingOptions = {}): Promise<ToviLoadingComp> {
    return createToviComp(ToviLoadingComp.PACK_URL, ToviLoadingComp, (spinner) => spinner.open(options))
  }

  hide(): void {
    this.dispose()
  }

  private open({ showCancel, onCancel }: LoadingOptions): void {
    this.getChild('btnCancel')?.onClick(() => {
      guarded('cancel of a spinner', () => onCancel?.())
      this.hide()
    })
    this.setPage('showCancel', HIDDEN)
    if (showCancel) this.timer = clock.setTimeout(() => this.setPage('showCancel', SHOWN), CANCEL_AFTER)
  }

  protected override onDisposed(): void {
    super.onDisposed()
    clock.clearTimeout(this.timer)
  }
}
