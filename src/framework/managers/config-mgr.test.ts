/*
 * Runs `ConfigManager` against a memory host that serves two JSON files and a stub content
 * service. The stub looks up `remote` when it is called, so a test assigns `remote` before
 * `loadConfigNative`, which applies the parameters over the loaded files. The later tests begin a
 * second load with `init` and check what it keeps, applies again or reports.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { mvc } from '../../net/core/mvc'
import { installMemoryHost, type MemoryHost } from '../../platform/host/memory'
import { define } from '../core/define'
import { EVT } from '../core/evt'
import { ServiceCenter } from '../core/service-center'
import { ConfigManager } from './config-mgr'

const assets = {
  'config/global.json': { shopInstId: 3, adOnly: 1, deep: { a: 1, b: 2 } },
  'config/pluginName.json': ['a', 'b'],
}
let remote: Record<string, unknown>
let host: MemoryHost

beforeEach(async () => {
  for (const method of ['debug', 'info', 'warn', 'error'] as const)
    vi.spyOn(console, method).mockImplementation(() => {})
  host = await installMemoryHost({ assets })
  // The last test points `ConfigBundle` at a bundle that can't be loaded, so it is set again
  // before each test.
  Object.assign(define, { Config: '', ConfigBundle: 'config' })
  ServiceCenter.instance.register({
    name: 'AppContentService',
    loadAppContent: async () => {},
    getRemoteConfig: () => Object.keys(remote).map((parameter_name) => ({ parameter_name })),
    getRemoteConfigValue: (name: string) => remote[name] ?? null,
  } as never)
})

// In the first row `deep.b` stays 2 because objects merge step by step, and `none` is missing from
// the result because a remote null adds no key.
test.each([
  [
    'an object is laid over',
    { app_global: { shopInstId: 7, none: null, deep: { a: 5 } } },
    'global',
    { shopInstId: 7, adOnly: 1, deep: { a: 5, b: 2 } },
  ],
  ['a list replaces the list', { app_pluginName: ['c'] }, 'pluginName', ['c']],
  ['another type is refused', { app_pluginName: { c: 1 } }, 'pluginName', ['a', 'b']],
  ['without the prefix it is something else', { global: { shopInstId: 7 } }, 'global.shopInstId', 3],
  ['a configuration that the app lacks', { app_verify: 1, app___proto__: { x: 1 } }, 'verify', undefined],
])('remote parameters: %s', async (_, parameters, path, value) => {
  remote = parameters
  const configMgr = new ConfigManager()
  const heard: boolean[] = []
  // The listener reads `configReady` while the event is being sent, so `[true]` shows that the
  // flag is set before the screens hear of it.
  mvc.once(EVT.GameConfigLoaded, () => heard.push(configMgr.configReady))
  // `init` only begins to load the files: `loadConfigNative` must wait for them.
  configMgr.init()
  await configMgr.loadConfigNative()
  expect(configMgr.getConfig(path)).toEqual(value)
  expect(heard).toEqual([true])
  // The merge must work on a copy. If it wrote into the loaded asset, this would be 7 in the first
  // row.
  expect(assets['config/global.json'].shopInstId).toBe(3)
})

test('missing steps and parameters', async () => {
  remote = {}
  const configMgr = new ConfigManager()
  configMgr.init()
  await configMgr.loadConfigNative()
  expect(configMgr.getConfig('global.no.such.thing')).toBeUndefined()
  expect(configMgr.getRemoteConfig('app_verify', null)).toBeNull()
})

test('remote parameters still hold when the files are read anew after a logout', async () => {
  remote = { app_global: { shopInstId: 7 } }
  const configMgr = new ConfigManager()
  configMgr.init()
  await configMgr.loadConfigNative()
  // `init` returns no promise, so the clock has to run for the load to end. `loadConfigNative`
  // isn't called again: `load` itself lays the 7 over the file's 3, because the manager is already
  // ready.
  configMgr.init()
  await host.clock.run(100)
  expect(configMgr.getConfig('global.shopInstId')).toBe(7)
})

test('a failed load is tried once more, each failure is reported, and what there was stays', async () => {
  remote = {}
  const configMgr = new ConfigManager()
  configMgr.init()
  await configMgr.loadConfigNative()
  define.ConfigBundle = 'nowhere'
  const heard: unknown[] = []
  mvc.on(EVT.GameConfigLoadFail, (error) => heard.push(error))
  mvc.on(EVT.GameConfigLoaded, () => heard.push('loaded'))
  configMgr.init()
  await configMgr.loadConfigNative()
  // One failure comes from the load in `init`, the other from the second try in
  // `loadConfigNative`. Both listeners fill the same list, so a `GameConfigLoaded` would show up
  // here as 'loaded'.
  expect(heard).toEqual([expect.any(Error), expect.any(Error)])
  expect(configMgr.getConfig('global.shopInstId')).toBe(3)
})
