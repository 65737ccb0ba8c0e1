import { FuiComp } from '../../../framework/ui/fui-comp'
import { clock } from '../../../platform/base/clock'
import { UiLoader } from '../../../platform/ui/loader'
import { UiProgress } from '../../../platform/ui/progress'
import { UiText } from '../../../platform/ui/text'
import { NetworkType } from '../../../sdk/core/sdk-defs'
import { TOVI } from '../../../sdk/core/service'
import { Utils } from '../../client/utils'
import { TABLE_PACKS } from '../packs'

const NETWORK_ICONS: Partial<Record<string, string>> = {
  [NetworkType.network_none]: 'net_none',
  [NetworkType.network_wifi]: 'net_wifi',
  [NetworkType.network_5g]: 'net_wifi',
  [NetworkType.network_wwan]: 'net_mobile',
  [NetworkType.network_2g]: 'net_mobile',
  [NetworkType.network_3g]: 'net_mobile',
  [NetworkType.network_4g]: 'net_mobile',
}

const MINUTE = 60000

/** Shows network, battery and time, because the table covers the phone's own status bar. */
export class SysInfoComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'SysInfoComp'

  private readonly ui = this.parts({ battery: UiProgress, loader_wifi: UiLoader, text_time: UiText })

  protected override onUiLoad(): void {
    this.refresh()
    this.showNetwork({ networkType: TOVI.Service.instance().getNetworkType() })
    TOVI.Service.instance().onNetworkStatusChange(this.showNetwork)
  }

  protected override unregistEvents(): void {
    TOVI.Service.instance().offNetworkStatusChange(this.showNetwork)
  }

  /** Shows time and battery, now and at the beginning of each minute. */
  private async refresh(): Promise<void> {
    const now = clock.date()
    this.scheduleOnce(MINUTE - (now % MINUTE), this.refresh)
    this.ui.text_time.text = Utils.formatDate(new Date(now), 'hh:ii')
    const { level } = await TOVI.Service.instance()
      .getBatteryInfo()
      .catch(() => ({ level: 0 }))
    if (this.isAlive) this.ui.battery.value = level
  }

  private readonly showNetwork = ({ networkType }: { networkType: string }): void => {
    // A browser that is online again doesn't report the type of its network. In this case the type is read from the
    // service.
    const icon = NETWORK_ICONS[networkType] ?? NETWORK_ICONS[TOVI.Service.instance().getNetworkType()]
    this.ui.loader_wifi.url = `ui://gMain/${icon ?? 'net_none'}`
  }
}
