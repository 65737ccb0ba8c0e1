import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { DailySurpriseMainComp } from './daily-surprise-main-comp'
import { DailySurpriseModule } from './daily-surprise-module'

/** The entry has no icon, because a banner in the hall opens this activity. */
export const DailySurpriseEntry = entryOf('DailySurprise', '每日惊喜')

export class DailySurpriseActivity extends WindowActivity {
  protected readonly Window = DailySurpriseMainComp
  protected override readonly Entry = DailySurpriseEntry

  override checkPopUp(): boolean {
    return DailySurpriseModule.checkPopActive()
  }
}
