import { EVT } from '../../../framework/core/evt'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { currentClient } from '../../client/current-client'
import { GameRoomEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { ViewId } from '../../client/global-def'
import { TABLE_PACKS } from '../packs'
import { type News, next, type Standing } from './next-hand'
import { isHandEnding, isHandRunning } from './starting'

/**
 * Milliseconds after which an unanswered request for the next hand counts as lost. The panel then offers its buttons
 * again.
 */
const ANSWER_TIME = 10000

/** Base of the panels on which the player asks for his next hand. */
export abstract class StartPanel extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'

  standing: Standing = 'playing'
  private patience = ''

  protected override registEvents(): void {
    this.listen(GameEvents.NextHandAsked, () => this.hear('asks'))
    this.listen(EVT.RoomChanging, () => this.hear('asks'))
    this.listen(GameEvents.RoomGoneStayStart, () => this.hear('losesRoom'))
    // The room is about to take the player's seat away, so it won't answer his request for the next hand.
    this.listen(GameRoomEvent.GameSystemLeft, () => this.hear('getsNoAnswer'))
    this.listen(GameRoomEvent.GameUserLeft, (view) => {
      if (view === ViewId.ME && !isHandEnding()) this.hear('standsUp')
    })
  }

  /**
   * Updates `standing` after something has happened (`News`), such as 'isReady'. Returns whether `standing` has
   * changed.
   */
  hear(news: News): boolean {
    const last = this.standing
    this.standing = next(last, news)
    this.show()
    if (this.standing === last) return false
    this.cancelSchedule(this.patience)
    if (this.standing === 'asked') this.patience = this.scheduleOnce(ANSWER_TIME, () => this.hear('getsNoAnswer'))
    return true
  }

  protected abstract show(): void

  /**
   * The button to offer: 'start' asks for any table, 'ready' reports the player ready where he sits, and 'change' asks
   * for another table.
   */
  protected get choice(): 'start' | 'ready' | 'change' | 'hidden' {
    if (isHandRunning() || isHandEnding()) return 'hidden'
    if (!['playing', 'offered', 'held', 'withdrawn'].includes(this.standing)) return 'hidden'
    const { self } = roomCtrl
    if (!self || self.inFree()) return 'start'
    // The player may have reconnected to a running hand. So no button is shown until the room has sent the table's
    // state.
    if (!currentClient()?.isInitComplete) return 'hidden'
    return self.inReady() ? 'change' : 'ready'
  }
}
