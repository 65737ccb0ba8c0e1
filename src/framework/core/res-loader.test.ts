/*
 * Checks where `ResLoader` finds an asset and what it logs on failure, against a small in-memory
 * record of assets that is set anew before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { assetRecord, useAssets } from '../../platform/engine/assets'
import { ResLoader } from './res-loader'

beforeEach(() => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  useAssets(assetRecord({ 'resources/a.json': 1, 'hall/a.json': 2 }))
})

test('loads from the built-in resources unless a bundle is named', async () => {
  expect(await ResLoader.instance.load('a', 'json')).toMatchObject({ json: 1 })
  expect(await ResLoader.instance.loadDir('', 'json', 'hall')).toMatchObject([{ json: 2 }])
})

test.each([
  ['a', 'nowhere', '加载资源包[nowhere]失败: '],
  ['b', 'hall', '加载资源[b]失败: '],
])('a failed load of %s from %s is logged once and rejects', async (path, bundle, line) => {
  // The spy may survive from the previous row of the table, so its recorded calls are cleared
  // first.
  const error = vi
    .spyOn(console, 'error')
    .mockReset()
    .mockImplementation(() => {})
  await expect(ResLoader.instance.load(path, 'json', bundle)).rejects.toThrow()
  // With the bundle 'nowhere', loading stops at the bundle, so no second line about the asset
  // follows.
  expect(error.mock.calls).toEqual([['[ResLoader]', line, expect.any(Error)]])
})
