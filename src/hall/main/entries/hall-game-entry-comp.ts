/*
 * Ties the big buttons to the app's events: game updates show their progress on the matching
 * button, an activity refresh runs `initEntries` again, and room lists open through
 * `openRoomList`.
 */
import { UIEvents } from '../../../shell/common/ui-events'
import { followUpdates, openRoomList } from './game-button'
import { GameEntryCompBase } from './game-entry-comp-base'
import type { EntryConfig } from './game-entry-config'

/** The big buttons in the middle of the hall. */
export class HallGameEntryComp extends GameEntryCompBase {
  protected override registEvents(): void {
    followUpdates(this, (gameId) => this.findButtonByGameId(gameId))
    this.listen(UIEvents.ACTIVITY_ENTRY_REFRESH, this.initEntries)
  }

  protected enterRoomList(config: EntryConfig): void {
    openRoomList(this, 'HallGameEntryComp', config)
  }
}
