import type { BaseEntry, EntryClickData } from '../../common/base-entry'
import { EntryButton } from './entry-button'

/**
 * The button of an activity in the hall's bottom bar. After a click it updates its badge, because opening the activity
 * may have cleared the badge.
 */
export class HallBottomEntryComp extends EntryButton {
  protected override choose(entry: BaseEntry, click: EntryClickData): void {
    super.choose(entry, click)
    this.askForTip()
  }
}
