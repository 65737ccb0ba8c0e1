/*
 * Runs `RemoteUpdateMgr` through whole updates on an in-memory host and checks which callbacks
 * fire and what ends up on disk. A test edits `web`, the table that the simulated server answers
 * from, or the configured `AppContentUrl`, and then calls `update`, which advances the test clock
 * and returns the callbacks as short strings. Within a test the files stay between updates, so
 * later steps build on earlier ones.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import '../../framework'
import { files } from '../../platform/engine/files'
import { installMemoryHost } from '../../platform/host/memory'
import { md5Hex } from '../../platform/io/digest'
import { AppConfigMgr } from '../common/app-config-mgr'
import { RemoteUpdateMgr } from './remote-update-mgr'

const assets = { 'resources/contents.json': { version: '0', remoteVersionUrl: 'http://old/', assets: {} } }
const { clock, network } = await installMemoryHost({ assets })
const MANIFEST = '/files/content/project.manifest'

const configure = (AppContentUrl: string) =>
  vi.spyOn(AppConfigMgr.instance, 'getAppConfig').mockReturnValue({ AppContentUrl })

let web: Record<string, unknown>
// Looks up `web` at request time, so a test can change the server between two updates. An address
// without an entry gets 404.
network.serve('http://cdn/', ({ url }) => (web[url] === undefined ? { status: 404 } : { body: web[url] }))

const text = '[1]'
const asset = { size: text.length, md5: md5Hex(new TextEncoder().encode(text)) }

beforeEach(() => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  configure('http://cdn/version.manifest')
  network.decideFate = null
  // Also removes the remembered address, so each test starts like a first installation.
  files.removeDir('/files')
  web = {
    'http://cdn/version.manifest': { remoteManifestUrl: 'http://cdn/2/project.manifest' },
    'http://cdn/2/project.manifest': {
      version: '2',
      packageUrl: 'http://cdn/2',
      assets: { 'a.json': asset },
      remoteManifestUrl: 'http://cdn/2/project.manifest',
    },
    'http://cdn/2/a.json': text,
  }
})

async function update(): Promise<string[]> {
  const log: string[] = []
  const updater = new RemoteUpdateMgr('contents', '/files/content')
  updater.setCallbacks({
    onStart: ({ totalBytes }) => log.push(`start ${totalBytes}`),
    onError: ({ assetId }) => log.push(`error ${assetId}`),
    onFinished: ({ updated, message }) => log.push(`finished ${updated} ${message}`.trim()),
  })
  updater.checkUpdate()
  // The check isn't awaited but driven by this clock. A minute outlasts the 6000 ms request
  // timeout plus the 6000 ms watch that follows it.
  await clock.run(60000)
  return log
}

test('the content comes from where the app is configured for, and moves where the server says', async () => {
  expect(await update()).toEqual(['start 3', 'finished true'])
  expect([files.readText('/files/content/a.json'), JSON.parse(files.readText(MANIFEST)!).version]).toEqual([text, '2'])
})

test.each([
  [
    'a lost file',
    () => delete web['http://cdn/2/a.json'],
    ['start 3', 'error a.json', 'finished false Hot update failed.'],
  ],
  ['a silent server', () => (network.decideFate = () => 'drop'), ['finished false timeout']],
])('%s ends the update once', async (_, spoil, log) => {
  spoil()
  expect(await update()).toEqual(log)
})

const OTHER = 'http://cdn/other/version.manifest'
const version = () => JSON.parse(files.readText(MANIFEST)!).version

test('the content follows the settings when they change, also to a lower version, and otherwise the server', async () => {
  await update()
  configure(OTHER)
  const hasOld = () => files.exists('/files/content/a.json')
  // `OTHER` gets 404 here, so the manager falls back to the address in the local manifest, where
  // version 2 is still current.
  expect([await update(), version(), hasOld()]).toEqual([['finished false'], '2', true])

  // The empty document names no manifest, so the address derived from `OTHER` is used. The
  // manifest there has no `assets`, yet the old file stays.
  Object.assign(web, { [OTHER]: {}, 'http://cdn/other/project.manifest': { version: '3' } })
  expect([await update(), hasOld()]).toEqual([['finished false the manifest is damaged'], true])

  const moved = { version: '1.1', packageUrl: '', remoteVersionUrl: 'http://cdn/third', assets: {} }
  web['http://cdn/other/project.manifest'] = { ...moved, version: '1' }
  // Version 1 replaces 2 because the move to `OTHER` has set the local version to 0.
  expect([await update(), version(), hasOld()]).toEqual([['start 0', 'finished true'], '1', false])

  web['http://cdn/third'] = { remoteManifestUrl: 'http://cdn/third.manifest' }
  web['http://cdn/third.manifest'] = moved
  // The settings still name `OTHER`, but that was already applied, so the address in the manifest
  // counts.
  expect([await update(), version()]).toEqual([['start 0', 'finished true'], '1.1'])

  // The player does this when he repairs the game.
  new RemoteUpdateMgr('contents', '/files/content').forgetPlace()
  expect([await update(), version()]).toEqual([['start 0', 'finished true'], '1'])
})

test('a device from before the settings were remembered finds where the content has moved to', async () => {
  const old = { version: '7', remoteVersionUrl: 'http://gone/', remoteManifestUrl: 'http://gone/', assets: {} }
  files.writeText(MANIFEST, JSON.stringify(old))
  // With no remembered address, the configured one is applied and the local version becomes 0, so
  // 2 counts as newer than 7.
  expect([await update(), version()]).toEqual([['start 3', 'finished true'], '2'])
})
