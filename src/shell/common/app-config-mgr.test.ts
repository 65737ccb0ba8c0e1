/*
 * Checks how `AppConfigMgr` combines packaged settings, the overrides in `appStatic.json` and the
 * operator's remote values. `configured` installs a fresh memory host and loads the packaged files
 * with the given overrides. Remote values come from `remote`, which a test fills after loading,
 * because they are looked up only when a method needs them. The services and condition resolvers
 * are registered once for all tests.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import '../../framework'
import appConfig from '../../../assets/resources/appconfig/appconfig.json'
import appSwitch from '../../../assets/resources/appconfig/appSwitch.json'
import { ServiceCenter } from '../../framework/core/service-center'
import { configMgr } from '../../framework/managers/config-mgr'
import { AppContentService } from '../../framework/services/app-content-service'
import { ConditionUtils } from '../../framework/services/condition-utils'
import { ResService } from '../../framework/services/res-service'
import { files } from '../../platform/engine/files'
import { host } from '../../platform/host/host'
import { installMemoryHost } from '../../platform/host/memory'
import { TOVI } from '../../sdk/core/service'
import { initResolvers } from '../start/condition-resolvers'
import { AppConfigMgr } from './app-config-mgr'

const content = new AppContentService()
ServiceCenter.instance.register(new ResService())
ServiceCenter.instance.register(content)
initResolvers()

let remote: Record<string, unknown>

beforeEach(() => {
  remote = {}
  // Reads the variable at each call, so it sees the new object of each test and keys added later.
  vi.spyOn(content, 'getRemoteConfigValue').mockImplementation((name) => remote[name])
  for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {})
})

/** The packaged configuration, with some of its keys replaced by those of `appStatic.json`. */
async function configured(overrides: object | string): Promise<AppConfigMgr> {
  const assets = { 'resources/appconfig/appconfig.json': appConfig, 'resources/appconfig/appSwitch.json': appSwitch }
  await installMemoryHost({ assets })
  files.searchPaths = ['/files/update/']
  // A decoy in the folder for updates. If the manager read this file instead of the packaged one,
  // the channel would be wrong and the tests below would fail.
  files.writeText('/files/update/config/appStatic.json', '{"channel":"of an update"}')
  // A string is written as it is, so that a test can supply broken JSON.
  files.addPackaged('config/appStatic.json', typeof overrides === 'string' ? overrides : JSON.stringify(overrides))
  // The manager is shared by all tests. Loading sets "appconfig" from the packaged file again
  // before merging, so overrides of an earlier test don't remain.
  await AppConfigMgr.instance.loadAppConfigs()
  return AppConfigMgr.instance
}

test.each([
  ['release', { ad: false, storeExamine: false, customservice: true }],
  ['Vivo', { ad: true, storeExamine: true, customservice: true }],
  ['XiaoMi', { ad: false, storeExamine: true, customservice: false }],
])('on the channel %s the switches are %o', async (channel, switches) => {
  const configs = await configured({ channel })
  expect(configs.getAppConfig()).toEqual({ ...appConfig, channel })
  configs.initSwitch()
  expect(configMgr.appSwitch).toMatchObject({ ...switches, ticket: true })
})

test('the operator changes switches that exist', async () => {
  const configs = await configured({ channel: 'Vivo' })
  configs.initSwitch()
  remote.app_verify = { store_examine: false, unheard_of: true }
  // Has to follow `initSwitch`, which assigns a newly built object and would discard these
  // changes. `store_examine` reaches the switch `storeExamine`, while a name without a switch adds
  // nothing.
  configs.dyncConfig()
  expect(configMgr.appSwitch.storeExamine).toBe(false)
  expect(configMgr.appSwitch).not.toHaveProperty('unheardOf')
})

test('overrides that can not be read are reported, without what they hold, and change nothing', async () => {
  const report = vi.spyOn(TOVI.Service.instance(), 'sendCrashEvent').mockImplementation(() => {})
  const configs = await configured('{ "secret": s3cret }')
  // Parsing fails before anything is merged, so the packaged settings stay whole.
  expect(configs.getAppConfig()).toEqual(appConfig)
  expect(report).toHaveBeenCalledWith(expect.objectContaining({ errorCode: 'C31002001', level: 'error' }))
  expect(JSON.stringify(report.mock.calls)).not.toContain('s3cret')
})

test('the update target is the first that is meant for this app and not older than it', async () => {
  const configs = await configured({ HotUpdateUrlPrefix: 'http://cdn/$platform$/$version$/$version$' })
  // Without a remote list the target is the packaged `resVersion`.
  expect(configs.getHotupdateTarget()).toEqual({ version: '7.1.4', restart: false })
  remote.app_hotupdate = [
    { condition: 'channel==Vivo', version: '9.0.0' },
    { condition: 'channel==(', version: '9.0.0' },
    { condition: 'channel==release', version: '7.1.3', restart: true },
    { condition: 'channel==release', version: '7.1.5', restart: true },
  ]
  // The first entry is for another channel, the second has a malformed condition and counts as not
  // met, and 7.1.3 is older than the app. That leaves 7.1.5.
  expect(configs.getHotupdateTarget()).toEqual({ version: '7.1.5', restart: true })
  host.facts = { ...host.facts, platform: 'openharmony' }
  // Only the first `$version$` is replaced, so the second one stays in the address.
  expect(configs.getHotUpdateUrl()).toBe('http://cdn/harmonyos-next/7.1.5/$version$')
})

test.each([
  // The player has none of these labels: he has just registered and has never paid.
  ['PT_USER_REGISTER_TIME_I > 1', false],
  ['PT_LAST_PAY_DATETIME_HT_1D_D_O > 30', true],
  ['PT_USER_MAXPAY_YT_O <= 12', true],
])('a new player and the condition %s: %s', (condition, holds) => {
  // No single default number for missing labels would pass all three rows: the first needs at most
  // 1, the second more than 30.
  expect(ConditionUtils.checkLabelCondition(condition)).toBe(holds)
})
