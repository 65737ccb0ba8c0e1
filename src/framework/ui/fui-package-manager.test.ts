/*
 * Runs `FuiPackageManager` against a host in memory, whose files come from the table `assets` and
 * whose reads are counted by the mock `read`. The manager's counts are static, so the tests share
 * them and must release what they have loaded. A package that one test leaves unused goes with the
 * flush in the next.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { installMemoryHost } from '../../platform/host/memory'
import { addPackage, findPackage } from '../../platform/ui/packages'
import { FuiPackageManager, type PackSpec } from './fui-package-manager'

const club: PackSpec = { bundle: 'hall', path: 'fui/club' }
const assets: Record<string, unknown> = {}
const { clock } = await installMemoryHost({
  assets: {
    paths: ['hall/fui/club.ts', 'resources/fui/bar.ts'],
    // Looks up `read` at the time of the call, because the constant is initialised only after this
    // object is built.
    read: (path: string) => read(path),
    url: () => undefined,
  },
})
const read = vi.fn(async (path: string) => assets[path] ?? Promise.reject(new Error('offline')))
const { ensurePackages, releasePackages, flushPendingUnloads } = FuiPackageManager

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  read.mockClear()
  assets['hall/fui/club.ts'] = { name: 'club', items: {} }
  assets['resources/fui/bar.ts'] = { name: 'bar', items: {} }
})

test('one load for everyone who asks, and the package stays while somebody uses it', async () => {
  await Promise.all([ensurePackages([club]), ensurePackages([club])])
  expect(read).toHaveBeenCalledOnce()
  releasePackages([club])
  flushPendingUnloads()
  expect(findPackage('club')).not.toBeNull()

  // The count falls from 1 to 0, but `ensurePackages` finds the package still loaded and takes it
  // off `unused`, so the flush spares it without a second read.
  releasePackages([club])
  await ensurePackages([club])
  flushPendingUnloads()
  expect(read).toHaveBeenCalledOnce()
  releasePackages([club])
  expect(findPackage('club')).not.toBeNull()
  flushPendingUnloads()
  expect(findPackage('club')).toBeNull()
})

test('who failed to load a package holds nothing of it, and the next one loads it anew', async () => {
  delete assets['hall/fui/club.ts']
  const held = await ensurePackages([club, 'fui/bar'])
  expect(held).toEqual(['fui/bar'])
  // The strict call counts 'fui/bar' a second time and gives that use back before it throws. One
  // use from `held` is left, and its release below lets the flush unload the package.
  await expect(ensurePackages([club, 'fui/bar'], { strict: true })).rejects.toThrow('offline')

  assets['hall/fui/club.ts'] = { name: 'club', items: {} }
  const later = await ensurePackages([club])
  releasePackages(held)
  flushPendingUnloads()
  expect([findPackage('club'), findPackage('bar')]).toEqual([expect.anything(), null])
  releasePackages(later)
  flushPendingUnloads()
  expect(findPackage('club')).toBeNull()
})

test('nobody waits longer than 20 seconds, and what arrives later is kept', async () => {
  let arrive = (_: unknown) => {}
  assets['hall/fui/club.ts'] = new Promise((resolve) => {
    arrive = resolve
  })
  const waiting = ensurePackages([club], { strict: true })
  clock.advance(20000)
  await expect(waiting).rejects.toThrow('fui load timeout(20000ms): hall:fui/club')
  // The timeout rejects only the promise of the waiting caller. `load` itself still runs on to
  // `addPackage`, so the next caller needs no new read.
  arrive({ name: 'club', items: {} })
  await clock.run(0)
  expect(await ensurePackages([club])).toEqual([club])
  expect(read).toHaveBeenCalledOnce()
  releasePackages([club])
})

test('what stands on the white list is never unloaded', () => {
  addPackage({ name: 'base', items: {} })
  FuiPackageManager.addRefForPackages(['fui/base'])
  FuiPackageManager.addWhitelist(['base', 'common'])
  // The count falls to 0, but a name on the white list isn't put into `unused`.
  releasePackages(['fui/base'])
  flushPendingUnloads()
  expect(findPackage('base')).not.toBeNull()
})
