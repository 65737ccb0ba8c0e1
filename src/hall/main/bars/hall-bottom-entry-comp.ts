import type { BaseEntry, EntryClickData } from '../../common/base-entry'
import { EntryButton } from './entry-button'

/**
 * The button of an entry in the bottom bar. After a click it updates its badge, which opening the activity may have
 * cleared.
 */
export class HallBottomEntryComp extends EntryButton {
  protected override choose(entry: BaseEntry, click: EntryClickData): void {
    super.choose(entry, click)
    this.askForTip()
  }
}
