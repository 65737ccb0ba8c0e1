import { configMgr } from '../../framework/managers/config-mgr'
import type { ActivityShowData } from '../../framework/services/activity-service'
import { clock, type TimerId } from '../../platform/base/clock'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { ExchangeMainComp } from './exchange-main-comp'
import { ExchangeModule } from './exchange-module'

/** Milliseconds after the login. */
const CONVERT_DELAY = 3000

export const ExchangeEntry = entryOf('Exchange', '兑豪礼', 'ui://activities/exchange_btn')

export class ExchangeActivity extends WindowActivity {
  protected readonly Window = ExchangeMainComp
  protected override readonly Entry = ExchangeEntry
  protected override readonly redTip = ExchangeModule.redTip
  private conversion: TimerId = 0

  override preload(): void {
    this.conversion = clock.setTimeout(() => ExchangeModule.silentConvert(), CONVERT_DELAY)
  }

  override isActive(): boolean {
    return !!configMgr.appSwitch.ticket
  }

  override show(data: ActivityShowData = {}): void {
    ExchangeModule.fromScene = data.fromScene ?? ''
    super.show(data)
  }

  protected override refreshRedTip(): void {
    ExchangeModule.refreshRedTip()
  }

  override dispose(): void {
    clock.clearTimeout(this.conversion)
    super.dispose()
  }
}
