import { loadModule } from '../../platform/engine/modules'
import { ToviPluginCapability } from './sdk-defs'
import type { Capability, Plugin, PluginEntry, PluginOf } from './sdk-types'

type Instances = Partial<Record<string, Plugin>>

/** The classes of a plug-in by capability. */
export type PluginModule = { [C in Capability]?: new () => PluginOf[C] }

/** The classes of all plug-ins by plug-in name. `sdk/index.ts` and `loadPluginModules` add them. */
export const pluginModules = new Map<string, PluginModule>()

/**
 * Loads the vendors' adapters if the configuration needs them. The adapters are a separate script, so that an app
 * without these vendors doesn't load them.
 */
export async function loadPluginModules(entries: PluginEntry[]): Promise<void> {
  const missing = entries.filter(({ name }) => !pluginModules.has(name))
  if (missing.length === 0) return
  const { vendorModule } = await loadModule(() => import('../channels/vendor-module'))
  for (const { name } of missing) {
    const module = vendorModule(name)
    if (module) pluginModules.set(name, module)
  }
}

const registered = new Map<string, Instances>()
const running = new Map<string, Plugin[]>(Object.values(ToviPluginCapability).map((capability) => [capability, []]))

/** Adds instances to a plug-in, by capability. The plug-in keeps its instances for other capabilities. */
export function registerPlugins(name: string, instances: Instances): void {
  registered.set(name, { ...registered.get(name), ...instances })
}

export const registeredPlugins = (name: string): Instances | undefined => registered.get(name)

/**
 * The instance of a plug-in, whether or not it has started. A channel's plug-in has the channel's name in lower case.
 */
export const getPlugin = <C extends Capability>(name: string, capability: C): PluginOf[C] | undefined =>
  registered.get(name)?.[capability] as PluginOf[C] | undefined

/** All started plug-ins with this capability, in the order in which they started. */
export const getPluginByCapability = <C extends Capability>(capability: C): readonly PluginOf[C][] =>
  (running.get(capability) ?? []) as unknown as PluginOf[C][]

export function pluginStarted(capability: string, plugin: Plugin): void {
  running.get(capability)?.push(plugin)
}
