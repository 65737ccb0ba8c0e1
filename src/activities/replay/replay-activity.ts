/*
 * Connects the hall's replay button to the list of recorded hands. The window opens at most once
 * at a time, and a failure to mount it is told to the player instead of being left unhandled.
 */
import { BaseActivity } from '../../hall/common/base-activity'
import { tellFailedToOpen } from '../../shell/common/screens'
import { entryOf } from '../shared/entry'
import { ReplayListWin } from './replay-list-win'

export const ReplayEntry = entryOf('Replay', '回放', 'ui://activities/record_btn')

/** The player's recorded hands. This activity never pops up. */
export class ReplayActivity extends BaseActivity {
  override createEntry() {
    return new ReplayEntry()
  }

  override show(): void {
    ReplayListWin.mountToRoot(true, { onlyOne: true }).catch((error) => tellFailedToOpen('ReplayListWin', error))
  }

  override triggerPopup(): boolean {
    return false
  }
}
