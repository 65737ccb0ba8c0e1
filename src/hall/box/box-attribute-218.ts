import { dataStorage } from '../../framework/core/service-center'
import type { UiComponent } from '../../platform/ui/component'
import { type BoxPages, type BoxSelections, selectionsOf } from './box-options'

const LOCALKEY = 'GameBox_local_218'

const CONTROLLERS: Record<keyof BoxPages, string> = {
  selectMode: 'mode',
  selectRound: 'round',
  selectUpLvl: 'upLvl',
  selectTipNum: 'tipNum',
  selectTuoguan: 'tuoguan',
}
const ROWS = Object.keys(CONTROLLERS) as (keyof BoxPages)[]

/** The rows in which the player chooses the rules of a new private room. */
export class BoxAttribute218 {
  constructor(private readonly panel: UiComponent) {}

  readSelections(): BoxSelections {
    return selectionsOf(this.pages())
  }

  /** Stores the chosen rules on the device. The player finds them there when he sets up his next room. */
  setLocalization(): void {
    dataStorage()?.set(LOCALKEY, this.pages())
  }

  getLocalization(): void {
    const saved = dataStorage()?.get<BoxPages>(LOCALKEY)
    if (saved) for (const row of ROWS) this.panel.setPage(CONTROLLERS[row], saved[row])
  }

  private pages(): BoxPages {
    const pages = ROWS.map((row) => [row, this.panel.getController(CONTROLLERS[row])?.selectedIndex ?? 0])
    return Object.fromEntries(pages)
  }
}
