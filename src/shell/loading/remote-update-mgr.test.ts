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

let web: Record<string, unknown>
network.serve('http://cdn/', ({ url }) => (web[url] === undefined ? { status: 404 } : { body: web[url] }))

const text = '[1]'
const asset = { size: text.length, md5: md5Hex(new TextEncoder().encode(text)) }

beforeEach(() => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  vi.spyOn(AppConfigMgr.instance, 'getAppConfig').mockReturnValue({ AppContentUrl: 'http://cdn/version.manifest' })
  network.meddle = null
  files.removeDir('/files')
  web = {
    'http://cdn/version.manifest': { remoteManifestUrl: 'http://cdn/2/project.manifest' },
    'http://cdn/2/project.manifest': { version: '2', packageUrl: 'http://cdn/2', assets: { 'a.json': asset } },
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
  ['a silent server', () => (network.meddle = () => 'drop'), ['finished false timeout']],
])('%s ends the update once', async (_, spoil, log) => {
  spoil()
  expect(await update()).toEqual(log)
})
