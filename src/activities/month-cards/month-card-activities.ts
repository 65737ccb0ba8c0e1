/*
 * Binds each kind of month card to its window and its hall button, and keeps the red dot current.
 * Both activities use the one dot in MonthCardModule, so a claim in either window can clear it for
 * both buttons.
 */
import { MONTH_CARDS_CHANGED } from '../../framework/managers/month-card-mgr'
import { mvc } from '../../net/core/mvc'
import { NEW_DAY } from '../shared/days'
import { WindowActivity } from '../shared/window-activity'
import { NewMonthCardEntry, OldMonthCardEntry } from './month-card-entries'
import { MonthCardModule } from './month-card-module'
import { NewMonthCardMainComp } from './new-month-card-main-comp'
import { OldMonthCardMainComp } from './old-month-card-main-comp'

abstract class CardsActivity extends WindowActivity {
  protected override readonly redTip = MonthCardModule.redTip

  override preload(uid: number): void {
    super.preload(uid)
    // A new day counts as well as a changed list, since a reward claimed yesterday can be due
    // again although no card changed.
    for (const news of [MONTH_CARDS_CHANGED, NEW_DAY] as const) mvc.on(news, this.refreshRedTip, this)
  }

  protected override refreshRedTip(): void {
    MonthCardModule.refreshRedTip()
  }
}

export class NewMonthCardActivity extends CardsActivity {
  protected readonly Window = NewMonthCardMainComp
  protected override readonly Entry = NewMonthCardEntry
}

export class OldMonthCardActivity extends CardsActivity {
  protected readonly Window = OldMonthCardMainComp
  protected override readonly Entry = OldMonthCardEntry
}
