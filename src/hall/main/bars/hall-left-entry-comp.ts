import { logger } from '../../../framework/core/logger'
import type { ActivityPositionType } from '../../../framework/services/activity-service'
import { clock } from '../../../platform/base/clock'
import { UiSkeleton } from '../../../platform/ui/skeleton'
import type { BaseEntry, EntryClickData } from '../../common/base-entry'
import { roomMgr } from '../../rooms/room-mgr'
import { EntryButton } from './entry-button'
import type { SlotRecord } from './slots'

/**
 * A button that opens an activity, in any place but the bottom bar of the hall. The button can show an animation
 * instead of an icon.
 */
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
    // The icon stays if this version doesn't have the animation that the operator has named.
    if (animation.ready) this.ui['btn.icon'].url = ''
    return this
  }

  protected override choose(entry: BaseEntry, click: EntryClickData): void {
    logger.info('HallLeftEntryComp onClick', clock.now())
    super.choose(entry, { ...click, roomId: this.roomId, roomName: roomMgr.getRoomNameById(this.roomId) })
  }
}
