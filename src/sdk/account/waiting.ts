/*
 * Keeps the promise of the spinner, so `isShown` is true from the call of `show` on, and a second
 * `show` is ignored until `hide`, a cancel or a failure.
 */
import { reportError } from '../../platform/base/errors'
import { sdk } from '../core/ports'
import type { LoadingOptions } from './tovi-loading'

/** Shows one spinner at a time. `hide` also works before the spinner has appeared. */
export class Waiting {
  private spinner: Promise<{ hide(): void }> | null = null

  get isShown(): boolean {
    return this.spinner !== null
  }

  show(options: LoadingOptions): void {
    if (this.spinner) return
    const forget = () => {
      // After `hide` and a new `show`, a late cancel or failure of the old spinner must not clear
      // the new one.
      if (this.spinner === spinner) this.spinner = null
    }
    const onCancel = () => {
      forget()
      options.onCancel?.()
    }
    const spinner: Promise<{ hide(): void }> = sdk.ui.showLoading({ ...options, onCancel })
    this.spinner = spinner
    spinner.catch((error) => {
      reportError(error, 'spinner')
      forget()
    })
  }

  hide(): void {
    this.spinner?.then(
      (shown) => shown.hide(),
      () => {},
    )
    this.spinner = null
  }
}
