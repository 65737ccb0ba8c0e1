/*
 * Checks how bundles find, load and preload assets, against a small record of paths and contents
 * instead of real files. The record is installed once, before the tests run, and all tests share
 * it. Bundles stay loaded from one test to the next, and so does the list of search paths unless a
 * test resets it.
 */
import { expect, test } from 'vitest'
import { useErrorSink } from '../base/errors'
import { assetRecord, getBundle, loadBundle, pictureUrl, registerScript, resources, useAssets } from './assets'
import { files } from './files'

useAssets(
  assetRecord({
    'hall/fui/common.ts': { name: 'common', items: {} },
    'hall/bg2.svg': '/hashed/bg2.svg',
    'config/sound.json': { click: 'fui_click' },
    'config/more/shop.json': [],
    'resources/contents.json': { version: '1' },
    'resources/appconfig/ageWarn.txt': '适龄提示',
  }),
)

test('a bundle gives its assets by path and kind, by name or address', async () => {
  const hall = await loadBundle('https://cdn.test/assets/hall', { priority: -2 })
  expect(getBundle('hall')).toBe(hall)
  expect(await hall.load('fui/common', 'package')).toEqual({ name: 'common', items: {} })
  // `load` drops the ending "/spriteFrame", so this finds "hall/bg2.svg". The asset's `src` is
  // that path, which `pictureUrl` then turns into the address from the record.
  const picture = await hall.load('bg2/spriteFrame', 'picture')
  expect(pictureUrl(picture.src)).toBe('/hashed/bg2.svg')
  expect(await resources.load('appconfig/ageWarn', 'text')).toEqual({ name: 'ageWarn', text: '适龄提示' })
  const config = await loadBundle('config')
  expect(await config.loadDir('', 'json')).toEqual([
    { name: 'sound', json: { click: 'fui_click' } },
    { name: 'shop', json: [] },
  ])
  const raw = await resources.load('contents', 'raw')
  expect(files.readText(raw.path)).toBe('{"version":"1"}')
})

test('data of an update go before the packaged ones, unless they are damaged; code never does', async () => {
  useErrorSink(() => {})
  files.searchPaths = ['/files/update/']
  // "[" is no valid JSON, so shop.json falls back to the packaged `[]`. The text for common.ts
  // would parse, but updates are consulted only for json and txt files.
  const texts = { 'config/sound.json': '{"click":"new"}', 'config/more/shop.json': '[', 'hall/fui/common.ts': '{}' }
  for (const [path, text] of Object.entries(texts)) files.writeText(`/files/update/${path}`, text)
  const [config, hall] = [await loadBundle('config'), await loadBundle('hall')]
  expect(await config.loadDir('', 'json')).toEqual([
    { name: 'sound', json: { click: 'new' } },
    { name: 'shop', json: [] },
  ])
  expect(await hall.load('fui/common', 'package')).toEqual({ name: 'common', items: {} })
  files.searchPaths = []
})

test('what is missing is an error with its name; an empty folder is none', async () => {
  await expect(loadBundle('nowhere')).rejects.toThrow('no bundle "nowhere"')
  const hall = await loadBundle('hall')
  await expect(hall.load('fui/none', 'package')).rejects.toThrow('no package "fui/none" in bundle "hall"')
  // The file exists, but with the ending "ts", which the kind 'json' doesn't accept.
  await expect(hall.load('fui/common', 'json')).rejects.toThrow('fui/common')
  await expect(hall.preload('fui/none')).rejects.toThrow('fui/none')
  await expect(hall.preloadDir('sounds/')).resolves.toBeUndefined()
  expect(pictureUrl('kit/none.svg')).toBe('')
})

test('a script bundle runs its script once, and again after a failure', async () => {
  let runs = 0
  registerScript('script218', async () => {
    if (++runs === 1) throw new Error('offline')
  })
  await expect(loadBundle('script218')).rejects.toThrow('offline')
  // The failed run left no bundle behind, so the script starts again. Both calls share one
  // promise, which makes this run number 2.
  await Promise.all([loadBundle('script218'), loadBundle('script218')])
  await loadBundle('script218')
  expect(runs).toBe(2)
})
