import { roomCtrl } from '../../../framework/session/room-ctrl'
import { FuiComp } from '../../../framework/ui/fui-comp'
import type { CompLinks } from '../../../framework/ui/fui-extension-manager'
import { UiList } from '../../../platform/ui/list'
import { fillRow } from './fill-row'
import { HallLeftEntryComp } from './hall-left-entry-comp'

/**
 * The buttons of activities that a game shows on its table or with its result. The component is as large as its list.
 */
export class HallActivityListComp extends FuiComp {
  static readonly PACKS = [
    { bundle: 'hallApp', path: 'fui/hallApp' },
    { bundle: 'hall', path: 'fui/activities' },
  ]
  static readonly MAIN_PACK: string = 'hallApp'
  static readonly MAIN_NAME = 'HallActivityListComp'
  static get COMP_LINKS(): CompLinks {
    return { 'ui://activities/HallLeftEntryComp': HallLeftEntryComp }
  }

  private readonly ui = this.parts({ listView: UiList })

  /** With the layout 0 the buttons stand in a column, otherwise in a row. */
  showActivities(kind: string, layout: unknown, gameId = 0): void {
    const list = this.ui.listView
    if (layout === 0) list.layout = 'column'
    if (kind === 'inGame' || kind === 'result') fillRow(list, kind, { gameId, roomId: roomCtrl.roomId })
    list.resizeToFit()
    this.setSize(list.width, list.height)
  }
}
