import type { BaseEntry, EntryClickData } from '../../common/base-entry'
import { EntryButton } from './entry-button'

/** An entry of the bottom bar. What waited there may have been seen by opening it. */
export class HallBottomEntryComp extends EntryButton {
  protected override choose(entry: BaseEntry, click: EntryClickData): void {
    super.choose(entry, click)
    this.askForTip()
  }
}
