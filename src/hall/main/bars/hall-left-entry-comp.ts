import { logger } from '../../../framework/core/logger'
import type { ActivityPositionType } from '../../../framework/services/activity-service'
import { clock } from '../../../platform/base/clock'
import { UiSkeleton } from '../../../platform/ui/skeleton'
import type { BaseEntry, EntryClickData } from '../../common/base-entry'
import { roomMgr } from '../../rooms/room-mgr'
import { EntryButton } from './entry-button'
import type { SlotRecord } from './slots'

/** The entry of an offer: in the left column, at the top and in a game's rows. */
export class HallLeftEntryComp extends EntryButton {
  private readonly own = this.parts({ 'btn.loader_spine': UiSkeleton })
  private roomId = 0

  override registEntry(
    entry: BaseEntry,
    name: string,
    fromScene: string,
    position: ActivityPositionType,
    roomId = 0,
    record?: SlotRecord,
  ): this {
    this.roomId = roomId
    super.registEntry(entry, name, fromScene, position)
    if (!record?.spineRes) return this
    const animation = this.own['btn.loader_spine']
    animation.url = `ui://activities/${record.spineRes}`
    animation.play(record.spineAniName ?? '', true)
    // The operator may name an animation that this version lacks.
    if (animation.ready) this.ui['btn.icon'].url = ''
    return this
  }

  protected override choose(entry: BaseEntry, click: EntryClickData): void {
    logger.info('HallLeftEntryComp onClick', clock.now())
    super.choose(entry, { ...click, roomId: this.roomId, roomName: roomMgr.getRoomNameById(this.roomId) })
  }
}
