/*
 * Connects the window for exchanging tickets with its button in the hall, and exchanges tickets
 * silently a few seconds after preloading. The activity exists only while the app's ticket switch
 * is on. The state of the red dot lives in `ExchangeModule`, which the window shares.
 */
import { configMgr } from '../../framework/managers/config-mgr'
import type { ActivityShowData } from '../../framework/services/activity-service'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { ExchangeMainComp } from './exchange-main-comp'
import { ExchangeModule } from './exchange-module'

/** Milliseconds after the login until the player's red-packet tickets (红包券) are exchanged. */
const CONVERT_DELAY = 3000

export const ExchangeEntry = entryOf('Exchange', '兑豪礼', 'ui://activities/exchange_btn')

export class ExchangeActivity extends WindowActivity {
  protected readonly Window = ExchangeMainComp
  protected override readonly Entry = ExchangeEntry
  protected override readonly redTip = ExchangeModule.redTip

  override preload(): void {
    this.later(CONVERT_DELAY, () => ExchangeModule.silentConvert())
  }

  override isActive(): boolean {
    return !!configMgr.appSwitch.ticket
  }

  override show(data: ActivityShowData = {}): void {
    // Stored before the window opens, because the window names this scene with each exchange.
    ExchangeModule.fromScene = data.fromScene ?? ''
    super.show(data)
  }

  protected override refreshRedTip(): void {
    ExchangeModule.refreshRedTip()
  }
}
