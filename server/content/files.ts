import { newVersionPerksContent } from '../../assets/config/newVersionPerks.json'
import { bottom } from '../../assets/config/pluginlistEx.json'
import { md5Hex } from '../../src/platform/io/digest'
import { DAY, dateText, monthStart } from '../../src/sdk/http/calendar'
import { itemFile, PERKS_DAYS } from './items'
import { mallFiles, mallInstances } from './mall'
import { popupFile } from './popups'
import { questFiles } from './quests'
import { rechargeFile } from './recharges'
import { signinFile } from './signins'

/**
 * The version of the content: the files about items, prices, quests and daily check-ins that apps load. An app with
 * newer content than this loads nothing from here. Any other app loads the files that differ from its own.
 */
const VERSION = '1.0.1'
const ROOT = '/app-content-v2/21801'

const banner = `<svg xmlns="http://www.w3.org/2000/svg" width="320" height="96"><rect width="320" height="96" rx="16" fill="#185350"/><text x="160" y="60" font-size="34" fill="#f8eed6" text-anchor="middle">更多好玩</text></svg>`

const referrals = (banner_url: string) => [
  {
    id: 1,
    status: 1,
    banner_url,
    os: 'all',
    app_channel: 'all',
    sort: 1,
    target_id: 'more-games',
    target_name: '更多好玩',
    launch_path: '',
    reward_cond: '{"delay":60}',
  },
]

/** Settings that the operator can change without publishing a new build of the app. */
const remoteConfig = [
  { parameter_name: 'app_verify', default_value: { ad: true }, condition_values: [] },
  // Adds the button for replays to the hall. The app's own configuration lacks this button.
  {
    parameter_name: 'app_pluginlistEx',
    default_value: { bottom: bottom.toSpliced(-1, 0, { pluginName: 'Replay', pluginId: 10048, groupId: 7 }) },
    condition_values: [],
  },
]

const parameter = ([parameter_name, default_value]: [string, unknown]) => ({
  parameter_name,
  default_value,
  condition_values: [],
})

/**
 * Gifts for players who have updated the app ("newVersionPerks"). Replaces the fixed end in the app's own file by a day
 * that is always months away, so that the gifts never run out.
 */
function lastingPerks(now: number) {
  const [endTime] = dateText(monthStart(monthStart(now) + PERKS_DAYS * DAY)).split(' ')
  const welfare = newVersionPerksContent.welfare.map((entry) => ({ ...entry, endTime }))
  return parameter(['app_newVersionPerks', { newVersionPerksContent: { welfare } }])
}

/** What the operator can change in the content files. */
export interface Offering {
  popups: boolean
  /** Further parameters of the remote configuration, by name. */
  settings?: Record<string, unknown>
}

const contentFiles = (
  now: number,
  bannerUrl: string,
  { popups, settings = {} }: Offering,
): (readonly [string, unknown])[] => [
  ['activity/challenges.json', []],
  ['activity/signins.json', signinFile(now)],
  ['items/items.json', itemFile()],
  ['mall/config/mall_instances.json', mallInstances()],
  ...mallFiles(),
  ['popup_tree.json', popups ? popupFile() : []],
  ...questFiles(),
  ['recharge/recharges.json', rechargeFile()],
  ['referral/referral.json', referrals(bannerUrl)],
  ['remote_config.json', [...remoteConfig, lastingPerks(now), ...Object.entries(settings).map(parameter)]],
]

/** The content files and their manifests, by path. `host`: the host and port from which the app loads these files. */
export function downloads(host: string, now: number, offering: Offering = { popups: true }): Map<string, string> {
  const root = `http://${host}${ROOT}`
  const addresses = { remoteManifestUrl: `${root}/project.manifest`, remoteVersionUrl: `${root}/version.manifest` }
  const assets: Record<string, { size: number; md5: string }> = {}
  const files = new Map([[`${ROOT}/banner.svg`, banner]])
  for (const [path, records] of contentFiles(now, `${root}/banner.svg`, offering)) {
    const text = JSON.stringify(records)
    files.set(`${ROOT}/files/${path}`, text)
    assets[path] = { size: new TextEncoder().encode(text).length, md5: md5Hex(text) }
  }
  const manifest = { version: VERSION, packageUrl: `${root}/files`, ...addresses }
  files.set(`${ROOT}/version.manifest`, JSON.stringify(manifest))
  files.set(`${ROOT}/project.manifest`, JSON.stringify({ ...manifest, assets }))
  return files
}

/**
 * Whether the app asks at this path for newer files of a bundle. The back end has no newer files, so its answer is
 * empty.
 */
export const asksForUpdate = (path: string): boolean =>
  /^\/app-res\/21801\/[^/]+\/[^/]+\/[\w-]+\.version\.manifest$/.test(path)
