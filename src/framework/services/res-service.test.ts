/*
 * Loads modules from bundles in memory and checks the events, the UI packages that stay or go, and
 * the paths of bundles. `heard` collects the events of the current test, and `stays` tells whether
 * the `lobby` package is still there. The modules `plaza`, `broken` and `hanging` share the bundle
 * with that package, so a failed load has something to give back.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { mvc } from '../../net/core/mvc'
import { installMemoryHost } from '../../platform/host/memory'
import { findPackage } from '../../platform/ui/packages'
import { ResServiceEvent } from '../core/enums'
import { FuiPackageManager } from '../ui/fui-package-manager'
import { type ModuleEvent, ResService } from './res-service'

/**
 * An asset that never arrives, so that loading `hanging` can end only by the timeout.
 */
const never = new Promise(() => {})
const { clock } = await installMemoryHost({
  assets: {
    'hallBase/fui/lobby.ts': { name: 'lobby', items: {} },
    'hall/fui/common.ts': { name: 'common', items: {} },
    'slow/a.json': never,
  },
})

const heard: string[] = []
for (const name of Object.values(ResServiceEvent))
  mvc.on(name, ({ moduleName, success }: ModuleEvent) => heard.push(`${name} ${moduleName} ${success}`))

let service: ResService

beforeEach(() => {
  heard.length = 0
  for (const method of ['warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  service = new ResService()
  const base = { bundleName: 'hallBase', preload: ['fui/'], fui: ['fui/lobby'] }
  service.addResConfigs([
    { moduleName: 'plaza', bundles: [base, { bundleName: 'hall', preload: ['fui\\', 'fui/common'] }, {}] },
    { moduleName: 'broken', bundles: [base, { bundleName: 'nowhere' }] },
    { moduleName: 'hanging', bundles: [base, { bundleName: 'slow', preload: ['a'] }] },
    { moduleName: 'rules', bundles: [{ bundleName: 'rules', remote: true }] },
  ])
})

/**
 * Flushes the pending unloads before it looks, so that a package that only waits to be unloaded
 * counts as gone.
 */
const stays = () => {
  FuiPackageManager.flushPendingUnloads()
  return findPackage('lobby') !== null
}

test('a module is loaded once and keeps its UI packages until it is cleared', async () => {
  await service.loadRes('plaza')
  expect([heard, stays()]).toEqual([['ResLoadSuccessd plaza true'], true])
  // Not awaited on purpose: for a loaded module the event is sent before the call returns.
  service.loadRes('plaza')
  expect(heard).toHaveLength(2)
  service.clearRes('plaza')
  // The first call removed the module from `loaded`, so this one has no packages left to release.
  service.clearRes('plaza')
  expect(stays()).toBe(false)
  await service.preloadRes('plaza')
  expect([service.isModulePreloaded('plaza'), stays()]).toEqual([true, false])
})

test.each([
  ['nobody', '未找到模块[nobody]'],
  ['broken', 'nowhere'],
  ['hanging', 'res transaction timeout(30000ms): preload:slow/a'],
])('the module "%s" fails, is told once, and gives back what it took', async (module, message) => {
  // The expectation is attached before the clock moves, so that the rejection finds a handler.
  const failed = expect(service.loadRes(module)).rejects.toThrow(message)
  // Lets the waiting promise steps run first, so that the load is under way when the clock jumps
  // by the 30000 ms of the timeout.
  await new Promise((resolve) => setImmediate(resolve))
  clock.advance(30000)
  await failed
  expect([heard, stays()]).toEqual([[`ResLoadFailed ${module} false`], false])
})

test('what is not critical never fails', async () => {
  await service.preloadRes('broken', { critical: false })
  await service.preloadRes('nobody', { critical: false })
  // The bundle that `broken` lacks is only logged, so its preload counts as a success. The unknown
  // module sends no event at all.
  expect(heard).toEqual(['ResPreLoadSuccessd broken true'])
})

test('remote bundles come from the remote address while there is one', () => {
  const paths = () => ['rules', 'hall'].map((name) => service.getBundleLoadPath(name))
  expect(paths()).toEqual(['rules', 'hall'])
  service.setRemoteResUrlPrefix('https://cdn.test/assets')
  // Only `rules` is configured as remote, so `hall` keeps its plain name.
  expect(paths()).toEqual(['https://cdn.test/assets/rules', 'hall'])
  service.setRemoteActive(false)
  expect(paths()).toEqual(['rules', 'hall'])
})
