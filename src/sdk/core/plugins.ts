import { loadModule } from '../../platform/engine/modules'
import { ToviPluginCapability } from './sdk-defs'
import type { Capability, Plugin, PluginEntry, PluginOf } from './sdk-types'

type Instances = Partial<Record<string, Plugin>>

/** The classes that a channel's module offers. */
export type PluginModule = { [C in Capability]?: new () => PluginOf[C] }

/** The channels' modules by plug-in name; they are entered where the SDK is put together. */
export const pluginModules = new Map<string, PluginModule>()

/** The vendors' adapters are a script of their own, which a page without them never loads. */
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

/** Adds a plug-in's instances, by capability, to those that it has already. */
export function registerPlugins(name: string, instances: Instances): void {
  registered.set(name, { ...registered.get(name), ...instances })
}

export const registeredPlugins = (name: string): Instances | undefined => registered.get(name)

/** The instance of a plug-in, whether or not it has started. Channels are looked up in lower case. */
export const getPlugin = <C extends Capability>(name: string, capability: C): PluginOf[C] | undefined =>
  registered.get(name)?.[capability] as PluginOf[C] | undefined

/** Everything that has started and can do this, in the order of starting. */
export const getPluginByCapability = <C extends Capability>(capability: C): readonly PluginOf[C][] =>
  (running.get(capability) ?? []) as unknown as PluginOf[C][]

export function pluginStarted(capability: string, plugin: Plugin): void {
  running.get(capability)?.push(plugin)
}
