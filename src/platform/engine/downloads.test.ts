/*
 * Runs the Downloader and the AssetsManager against the shared `files`, with the clock and the
 * network replaced by HandClock and MemoryNetwork. Downloads begin on a clock timer, so they move
 * only while a test runs the clock. The first two tests break a download off and check what stays
 * in the ".tmp" file and what the callbacks report. The others publish a manifest through `update`
 * and compare the manager's events with the files left in the folder.
 */
import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import { beforeEach, expect, test } from 'vitest'
import { useClock } from '../base/clock'
import { HandClock } from '../base/hand-clock'
import { MemoryNetwork } from '../host/memory-network'
import { ASSETS_EVENT, AssetsManager } from './assets-manager'
import { Downloader } from './downloader'
import { files } from './files'
import { type Transfer, useTransfer } from './transfer'

let clock: HandClock
let network: MemoryNetwork
/** The files on the server, by their addresses. */
let web: Record<string, string | Uint8Array>

beforeEach(() => {
  clock = new HandClock()
  network = new MemoryNetwork()
  web = {}
  useClock(clock)
  useTransfer(network.transfer)
  // `files` is shared by the tests, and a ".tmp" file left behind would make a later download of
  // the same path resume.
  files.removeDir('/files')
  network.serve('http://cdn/', ({ url }) => (web[url] === undefined ? { status: 404 } : { body: web[url] }))
})

test('a download that broke off goes on where it ended', async () => {
  // The values repeat every 251 bytes, so byte 16384 is 69 and not 0. A rest appended from a wrong
  // offset would therefore spoil the comparison below.
  const content = Uint8Array.from({ length: 40000 }, (_, i) => i % 251)
  web['http://cdn/a'] = content
  let left = 1
  let passed = 0
  network.decideFate = ({ kind, data }) => {
    if (kind !== 'piece') return undefined
    // Cuts only the second piece: `left` is 1 at the first, 0 at the second and negative from then
    // on.
    if (left-- === 0) return 'cut'
    passed += data.length
    return undefined
  }
  const log: string[] = []
  const downloader = new Downloader()
  downloader.onError = (task, message) => log.push(`${task.identifier}: ${message}`)
  downloader.onSuccess = (task) => log.push(`${task.identifier}: there`)

  downloader.download('http://cdn/a', '/files/x/a', 'first')
  await clock.run(1000)
  expect(files.exists('/files/x/a')).toBe(false)
  expect(files.size('/files/x/a.tmp')).toBe(16384)
  downloader.download('http://cdn/a', '/files/x/a', 'second')
  await clock.run(1000)
  expect(files.readBytes('/files/x/a')).toEqual(content)
  // 16384 bytes passed before the cut and 23616 after it. Starting over from 0 would have made it
  // 56384.
  expect(passed).toBe(content.length)

  downloader.download('http://cdn/none', '/files/x/b', 'third')
  // The pieces now vanish without an error, so only the Downloader's limit of 30000 ms without
  // data can end the fourth download.
  network.decideFate = ({ kind }) => (kind === 'piece' ? 'drop' : undefined)
  downloader.download('http://cdn/a', '/files/x/c', 'fourth')
  await clock.run(31000)
  expect(log).toEqual(['first: the line is cut', 'second: there', 'third: status 404', 'fourth: timeout'])
})

test('a download that broke off begins anew where the server refuses to send the rest', async () => {
  web['http://cdn/a'] = 'new file'
  const downloader = new Downloader()
  const ends: string[] = []
  downloader.onSuccess = () => ends.push('there')
  downloader.onError = (_task, message) => ends.push(message)
  const download = async (transfer: Transfer) => {
    useTransfer((url, from, events) => (from > 0 ? refuse : transfer)(url, from, events))
    downloader.download('http://cdn/a', '/files/a')
    await clock.run(1000)
  }
  const refuse: Transfer = (_url, _from, events) => {
    clock.setTimeout(() => events.fail('refused', 0), 0)
    return () => {}
  }
  files.writeText('/files/a.tmp', 'old')
  // The leftover "old" makes the first request start at byte 3. Its refusal leads to a request
  // from 0, and only the refusal of that one reaches `onError`. The server never answered, so the
  // old part is kept.
  await download(refuse)
  expect([ends, files.readText('/files/a.tmp')]).toEqual([['refused'], 'old'])
  await download(network.transfer)
  expect([ends, files.readText('/files/a')]).toEqual([['refused', 'there'], 'new file'])
})

/**
 * `size` counts characters and `md5` is taken over bytes, so the texts must be plain ASCII for the
 * two to agree.
 */
const record = (text: string) => ({ size: text.length, md5: bytesToHex(md5(new TextEncoder().encode(text))) })

/** Publishes files and returns the events of a whole update. */
async function update(version: string, contents: Record<string, string>, extra: object = {}): Promise<string[]> {
  const assets = Object.fromEntries(Object.entries(contents).map(([key, text]) => [key, record(text)]))
  // Keeps what the server already has at this address, so a test can put a wrong file there
  // beforehand. A changed text must be set in `web` by the test itself.
  for (const key in contents) web[`http://cdn/v/${key}`] ??= contents[key]!
  const manifest = { version, packageUrl: 'http://cdn/v/', remoteManifestUrl: 'http://cdn/manifest' }
  web['http://cdn/manifest'] = JSON.stringify({ ...manifest, assets: { ...assets, ...extra } })
  const seed = '/files/content/project.manifest'
  if (!files.exists(seed)) files.writeText(seed, JSON.stringify({ ...manifest, version: '0' }))
  const log: string[] = []
  const manager = new AssetsManager(seed, '/files/content')
  manager.onEvent = ({ code, assetId }) => {
    const name = Object.entries(ASSETS_EVENT).find(([, value]) => value === code)![0]
    if (code !== ASSETS_EVENT.UPDATE_PROGRESSION) log.push(`${name} ${assetId}`.trim())
    if (code === ASSETS_EVENT.NEW_VERSION_FOUND) manager.update()
  }
  manager.checkUpdate()
  await clock.run(2000)
  return log
}

test('a folder follows its manifest, and mends itself', async () => {
  expect(await update('1', { 'a.json': '1', 'b/c.json': '2' })).toEqual([
    'NEW_VERSION_FOUND',
    'ASSET_UPDATED a.json',
    'ASSET_UPDATED b/c.json',
    'UPDATE_FINISHED',
  ])
  expect(await update('1', { 'a.json': '1', 'b/c.json': '2' })).toEqual(['ALREADY_UP_TO_DATE'])
  files.remove('/files/content/a.json')
  expect(await update('1', { 'a.json': '1', 'b/c.json': '2' })).toContain('ASSET_UPDATED a.json')

  // "x" is as long as the expected "3", so only the MD5 can tell them apart. The other file still
  // arrives, and the old a.json stays in place.
  web['http://cdn/v/a.json'] = 'x'
  expect(await update('2', { 'a.json': '3', 'd.json': '4' })).toEqual([
    'NEW_VERSION_FOUND',
    'ERROR_UPDATING a.json',
    'ASSET_UPDATED d.json',
    'UPDATE_FAILED',
  ])
  expect(files.readText('/files/content/a.json')).toBe('1')
  web['http://cdn/v/a.json'] = '3'
  await update('2', { 'a.json': '3', 'd.json': '4' })
  // b/c.json isn't in the manifest of version 2, so it must be gone, and no temporary files may be
  // left.
  expect(files.list('/files')).toEqual(['a.json', 'd.json', 'project.manifest'].map((name) => `/files/content/${name}`))
  expect(files.readText('/files/content/a.json')).toBe('3')
})

test('a manifest that names files outside its folder is refused', async () => {
  expect(await update('1', {}, { '../save.json': record('x') })).toEqual(['ERROR_PARSE_MANIFEST'])
})
