import { beforeEach, expect, test, vi } from 'vitest'
import { assetRecord, useAssets } from '../../platform/engine/assets'
import { files } from '../../platform/engine/files'
import { installMemoryHost } from '../../platform/host/memory'
import { md5Hex } from '../../platform/io/digest'
import { VQHotUpdateInstanceState as State } from './vq-hot-update-defs'
import { vqHotUpdateManager } from './vq-hot-update-manager'

const { clock, network } = await installMemoryHost()
const ROOT = '/files/vq-hot-update'

/** The contents of the files on the server, by path. */
let web: Record<string, string>
let asked: string[]
network.serve('http://cdn/', ({ url }) => {
  const path = url.slice('http://cdn/'.length)
  asked.push(path)
  return web[path] === undefined ? { status: 404 } : { body: web[path] }
})

const asset = (text: string) => ({ size: text.length, md5: md5Hex(new TextEncoder().encode(text)) })

function publish(name: string, version: string, contents: Record<string, string>): void {
  const assets = Object.fromEntries(Object.entries(contents).map(([path, text]) => [path, asset(text)]))
  web = {
    ...contents,
    [`${name}.version.manifest`]: JSON.stringify({ version }),
    [`${name}.project.manifest`]: JSON.stringify({ version, assets }),
  }
}

/** Checks for an update and downloads it. Gives the last state and the files that were requested. */
async function update(name: string): Promise<[state: string, asked: string[]]> {
  asked = []
  const updater = vqHotUpdateManager.getInstance(name)
  updater.checkUpdate()
  await clock.run(1000)
  if (updater.state === State.CheckUpdateSucNewVersionFound) updater.hotUpdate()
  await clock.run(5000)
  return [updater.state, asked.filter((path) => !path.endsWith('.version.manifest'))]
}

beforeEach(() => {
  vqHotUpdateManager.clear()
  vqHotUpdateManager.init({ packageUrl: 'http://cdn' })
  files.searchPaths = []
  vqHotUpdateManager.applyFinishedUpdate()
})

test('only what has changed is downloaded, and it takes its place when all of it is there', async () => {
  publish('game218', '1', { 'a/b.json': 'one', 'c.json': 'two' })
  expect(await update('game218')).toEqual([State.HotUpdateSuc, ['game218.project.manifest', 'a/b.json', 'c.json']])
  expect([files.readText('a/b.json'), files.list(`${ROOT}-temp`)]).toEqual(['one', []])
  expect(await update('game218')).toEqual([State.CheckUpdateSucAlreadyUpToDate, []])

  publish('game218', '2', { 'a/b.json': 'one', 'c.json': 'new', 'd.json': 'more' })
  delete web['d.json']
  expect(await update('game218')).toEqual([State.HotUpdateFailed, ['game218.project.manifest', 'c.json', 'd.json']])
  expect(files.readText('c.json')).toBe('two')
  web['d.json'] = 'damaged'
  expect(await update('game218')).toEqual([State.HotUpdateFailed, ['d.json']])
  web['d.json'] = 'more'
  expect(await update('game218')).toEqual([State.HotUpdateSuc, ['d.json']])
  expect([files.readText('c.json'), files.readText('d.json')]).toEqual(['new', 'more'])
})

test('a file that the device has not kept is loaded again', async () => {
  publish('g', '1', { 'a.json': 'one', 'b.json': 'two' })
  delete web['b.json']
  await update('g')
  files.remove(`${ROOT}-temp/g/a.json`)
  web['b.json'] = 'two'
  expect(await update('g')).toEqual([State.HotUpdateSuc, ['a.json', 'b.json']])
})

test('a download whose files the server has replaced since begins anew', async () => {
  publish('game218', '1', { 'a.json': 'one' })
  delete web['a.json']
  await update('game218')
  publish('game218', '2', { 'a.json': 'two' })
  expect((await update('game218'))[0]).toBe(State.HotUpdateFailed)
  expect((await update('game218'))[0]).toBe(State.HotUpdateSuc)
  expect(files.readText('a.json')).toBe('two')
})

test("the app's own files take their place at its next start", async () => {
  publish('build-in', '1', { 'main.json': 'new' })
  expect((await update('build-in'))[0]).toBe(State.HotUpdateSuc)
  expect([files.readText('main.json'), files.searchPaths]).toEqual([null, []])

  vqHotUpdateManager.restartGame()
  vqHotUpdateManager.applyFinishedUpdate()
  expect(files.readText('main.json')).toBe('new')
  expect((await update('build-in'))[0]).toBe(State.CheckUpdateSucAlreadyUpToDate)

  vqHotUpdateManager.clear()
  vqHotUpdateManager.applyFinishedUpdate()
  expect(files.readText('main.json')).toBe(null)
})

test('newer data of the app itself go before those of an older update, until the next one', async () => {
  const start = (version: string) => {
    useAssets({ ...assetRecord({}), version })
    vqHotUpdateManager.applyFinishedUpdate()
    return ['a.json', 'b.json'].map((path) => files.readText(path))
  }
  start('1')
  publish('build-in', '1', { 'a.json': 'one', 'b.json': 'two' })
  await update('build-in')
  expect(start('1')).toEqual(['one', 'two'])
  // The device's files can't be read at the first start with the newer data.
  vi.spyOn(files, 'list').mockReturnValueOnce([])
  vi.spyOn(files, 'saved').mockResolvedValueOnce(false)
  start('2')
  await clock.run(0)
  expect(start('2')).toEqual([null, null])
  expect(await update('build-in')).toEqual([State.CheckUpdateSucAlreadyUpToDate, []])

  publish('build-in', '2', { 'a.json': 'one', 'b.json': 'two' })
  await update('build-in')
  expect(start('2')).toEqual(['one', 'two'])
  publish('build-in', '3', { 'a.json': 'three' })
  await update('build-in')
  expect(start('2')).toEqual(['three', null])
})

const outside = (path: string) => JSON.stringify({ version: '1', assets: { [path]: asset('x') } })

test.each<[path: string, content: string | undefined, state: State]>([
  ['g.version.manifest', undefined, State.CheckUpdateFailedParseRemoteVersionManifestError],
  ['g.version.manifest', 'no JSON', State.CheckUpdateFailedParseRemoteVersionManifestError],
  ['g.project.manifest', undefined, State.CheckUpdateFailedDownloadRemoteProjectManifestError],
  ['g.project.manifest', '{"assets":{"a":1}}', State.CheckUpdateFailedParseRemoteProjectManifestError],
  ['g.project.manifest', outside('../save.json'), State.CheckUpdateFailedParseRemoteProjectManifestError],
  ['g.project.manifest', outside('/etc/a'), State.CheckUpdateFailedParseRemoteProjectManifestError],
])('a bad %s (%s) ends the check', async (path, content, state) => {
  publish('g', '1', { 'a.json': 'one' })
  if (content === undefined) delete web[path]
  else web[path] = content
  expect((await update('g'))[0]).toBe(state)
  expect(files.list(ROOT)).toEqual([])
})
