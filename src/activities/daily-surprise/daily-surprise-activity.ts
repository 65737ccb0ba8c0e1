import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { DailySurpriseMainComp } from './daily-surprise-main-comp'
import { DailySurpriseModule } from './daily-surprise-module'

/** The activity's button in the hall has no icon, because a banner opens the activity instead. */
export const DailySurpriseEntry = entryOf('DailySurprise', '每日惊喜')

export class DailySurpriseActivity extends WindowActivity {
  protected readonly Window = DailySurpriseMainComp
  protected override readonly Entry = DailySurpriseEntry

  override checkPopUp(): boolean {
    return DailySurpriseModule.checkPopActive()
  }
}
