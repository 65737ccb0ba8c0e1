import { getActivity } from '../../../framework/services/activity-service'
import { guarded } from '../../../platform/base/errors'
import type { UiList } from '../../../platform/ui/list'
import { EntryButton } from './entry-button'
import { ROWS, type SlotKind, slotsOf } from './slots'

/** Fills the list with new buttons for all activities of a row. If one button fails, the others are still shown. */
export function fillRow(list: UiList, kind: SlotKind, { gameId = 0, roomId = 0 } = {}): void {
  const { scene, position } = ROWS[kind]
  list.removeChildren(true)
  for (const record of slotsOf(kind, gameId)) {
    const button = list.addItem()
    guarded(`entry ${record.pluginName}`, () => {
      const entry = getActivity(record.pluginName)?.createEntry()
      if (entry && button instanceof EntryButton)
        button.registEntry(entry, record.pluginName, scene, position, roomId, record)
    })
  }
}
