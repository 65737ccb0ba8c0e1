/*
 * Looks up a vendor by its plug-in name and pairs the adapter classes with a bridge for that
 * vendor.
 */
import type { PluginModule } from '../core/plugins'
import { AdsAdapter, PayAdapter, UserAdapter } from './channel-adapters'
import { NativeBridge } from './native-bridge'
import { AnalyticsAdapter, CrashAdapter } from './report-adapters'
import { BareSystemAdapter, SystemAdapter } from './system-adapter'
import { VENDORS } from './vendors'

/** The plug-in classes of a vendor, which share one `NativeBridge`. Null when `plugin` isn't the name of a vendor. */
export function vendorModule(plugin: string): PluginModule | null {
  const vendor = VENDORS.get(plugin)
  if (!vendor) return null
  const bridge = new NativeBridge(plugin, vendor)
  // `bind` fixes the bridge as the first argument of the constructor, so the classes can be
  // created without knowing about it.
  const all: Required<PluginModule> = {
    user: UserAdapter.bind(null, bridge),
    pay: PayAdapter.bind(null, bridge),
    ads: AdsAdapter.bind(null, bridge),
    system: (vendor.lacksSystem ? BareSystemAdapter : SystemAdapter).bind(null, bridge),
    crash: CrashAdapter.bind(null, bridge),
    analytics: AnalyticsAdapter.bind(null, bridge),
  }
  // Keeps just the capabilities in `offers`: for alipay the result has the single key `pay`.
  return Object.fromEntries(vendor.offers.map((capability) => [capability, all[capability]]))
}
