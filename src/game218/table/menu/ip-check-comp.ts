/*
 * Receives an address report when the window is opened and writes each address at the seats of the
 * chairs listed with it; a click closes the window.
 */
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import type { IpReportEntry } from '../../../net/room/info-handlers'
import type { UiComponent } from '../../../platform/ui/component'
import type { GameClient } from '../../client/game-client'
import { TABLE_PACKS } from '../packs'

interface Addresses {
  report: readonly IpReportEntry[]
  client: GameClient
}

/** Shows the IP addresses of the players in a private room, and marks players who share one. */
export class IPCheckComp extends FuiWinComp<Addresses> {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'IPCheckComp'

  protected override onUiLoad({ report, client }: Addresses): void {
    this.onClick(this.closeWin, this)
    for (const { IP, userCount, chairIds } of report)
      for (const chair of chairIds) {
        // The report names chairs but the layout names views, so each chair is translated first. A
        // view without a seat component is skipped.
        const seat = this.getChild<UiComponent>(`seat${client.getViewFromChair(chair)}`)
        seat?.setText('txt_IP', `IP:${IP}`)
        seat?.setPage('same', userCount > 1 ? 1 : 0)
      }
  }
}
