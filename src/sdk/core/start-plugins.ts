/*
 * Starts each registered plug-in module that the configuration lists and collects one result row
 * per attempt, which goes out as a single analytics event at the end. After each successful start,
 * the distinct id and the shared properties are passed on again, so they reach analytics whether
 * it starts early or late. The instances must be registered before `initPlugins` runs.
 */
import { guarded, reportError } from '../../platform/base/errors'
import { ToviUser } from '../account/tovi-user'
import { ToviBridge } from '../bridge/tovi-bridge'
import { flushPendingAnalyticsEvents, sendEvent } from './fan-out'
import { getPluginByCapability, pluginStarted, registeredPlugins } from './plugins'
import { sdk } from './ports'
import type { Fields, Plugin, PluginEntry } from './sdk-types'

export const NO_CHANNEL = '未配置渠道信息，无法登录'

/** Starts the registered plug-ins in the order of the configuration, and reports the results to the analytics. */
export function initPlugins(): void {
  const { channel, tovi } = sdk.core.config
  if (!channel) {
    sdk.ui.showToast(NO_CHANNEL)
    return
  }
  if (!tovi?.plugins) return
  // Entries without registered instances give no row, and a missing module gives only a warning.
  // If wechat lists user, ads and crash but has no ads, two rows result.
  const rows = tovi.plugins.flatMap((entry) => {
    const instances = registeredPlugins(entry.name)
    if (!instances) return []
    return (entry.modules ?? []).flatMap((module) => {
      const plugin = instances[module]
      if (plugin) return startPlugin(entry, module, plugin)
      console.warn(`plug-in ${entry.name} has no module ${module}`)
      return []
    })
  })
  sendEvent('ozna_initialize_end', { ozna_detail: rows })
}

function startPlugin(entry: PluginEntry, module: string, plugin: Plugin): Fields {
  const row = (result: Fields) => ({
    ozna_name: plugin.pluginName?.() ?? `${entry.name}.${module}`,
    ozna_version: plugin.pluginVersion?.() ?? '',
    ...result,
  })
  // A plug-in that throws while starting becomes a failed row, so the ones after it still start.
  try {
    plugin.init(module === 'crash' ? crashParams(entry) : (entry.params ?? {}))
    pluginStarted(module, plugin)
    if (module === 'analytics') flushPendingAnalyticsEvents()
    shareDistinctId()
    // Not awaited, because it waits for the bridge. A failure there is reported but doesn't turn
    // this row into a failed one.
    shareProperties().catch((error) => reportError(error, 'shared analytics properties'))
    return row({ ozna_is_success: true })
  } catch (error) {
    return row({ ozna_is_success: false, ozna_error_reason: error instanceof Error ? error.message : String(error) })
  }
}

const crashParams = (entry: PluginEntry): Fields => {
  const { channel = '', spm = '' } = sdk.core.config
  // The spread comes first, so the configuration's channel and spm win over params of the same
  // name.
  return { ...entry.params, channel, spm }
}

/**
 * The first analytics plug-in with a non-empty id wins; the rest aren't asked.
 */
function shareDistinctId(): void {
  for (const analytics of getPluginByCapability('analytics')) {
    const id = analytics.getDistinctId()
    if (!id) continue
    sdk.api.setDistinctId(id)
    return
  }
}

/** Gives the analytics the properties that they send with every event. */
async function shareProperties(): Promise<void> {
  const plugins = [...getPluginByCapability('analytics')]
  if (plugins.length === 0) return
  const { appId, channel = '', spm = '', mshost = '', stage = '' } = sdk.core.config
  const system_digits = await ToviBridge.get32or64Bit()
  const abi = await ToviBridge.getAbi()
  const properties = {
    tovi_device_id: ToviUser.instance.deviceId ?? '',
    channel_name: channel,
    spm,
    app_id: String(appId ?? ''),
    app_host: mshost,
    app_environment: stage,
    app_language: 'zh-cn',
    system_digits,
    abi,
  }
  // Guarded one by one, so that a plug-in that throws doesn't keep the properties from the others.
  for (const plugin of plugins) guarded('shared analytics properties', () => plugin.setShareProperties(properties))
}
