/*
 * Plays whole chains of popups through `PopupService`, with trees given as JSON and a clock that
 * is moved by hand. `publish` supplies a tree and a popup for each code in it, and `run` plays the
 * chain by closing whatever was opened last. The popups and the listener for `PopupFlowFinished`
 * both write to `seen`, so its order is the order of events. The host, the service and `seen` are
 * made anew before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BaseActivity } from '../../hall/common/base-activity'
import { mvc } from '../../net/core/mvc'
import { installMemoryHost, type MemoryHost } from '../../platform/host/memory'
import { timeOf } from '../../sdk/http/calendar'
import { EVT } from '../core/evt'
import { ServiceCenter } from '../core/service-center'
import { clearUiRoot } from '../ui/screen-change'
import { ActivityService } from './activity-service'
import { DataStorageService } from './data-storage-service'
import { weekKey } from './popup-records'
import { type IActivityPopup, type PopupParams, PopupService } from './popup-service'

let host: MemoryHost
let service: PopupService
/** The popups that were shown, and "end of …" for each chain that has ended. */
let seen: string[]
const owner = {}

beforeEach(async () => {
  for (const method of ['info', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  host = await installMemoryHost()
  // Noon on a Wednesday leaves room to cross a midnight before the new week begins on Saturday,
  // which the test of the limits needs.
  await host.clock.run(timeOf('2026-01-07 12:00') - host.clock.now())
  seen = []
  ServiceCenter.instance.register(new DataStorageService())
  ServiceCenter.instance.register(new ActivityService())
  service = new PopupService()
  // The listener looks up `seen` when the event comes, so it still works after `run` has put a new
  // array there.
  mvc.on(EVT.PopupFlowFinished, ({ scene }: { scene: string }) => seen.push(`end of ${scene}`), owner)
})

afterEach(() => mvc.offAll(owner))

const popupOf = (name: string, more: Partial<IActivityPopup> = {}): IActivityPopup => ({
  popUpName: () => name,
  checkPopUp: () => true,
  triggerPopup: () => {
    seen.push(name)
    return true
  },
  ...more,
})

interface Node {
  /** The id of the popup's group. */
  group?: string
  rules?: object
  matcher?: object
}

/** Publishes one flow of popups for the scene "playWin". All of them are ready to be shown. */
function publish(popups: Record<string, Node>, settings = {}) {
  const nodes = Object.entries(popups).map(([popup_code, { group, rules, matcher }]) => {
    // A popup already known by this name is kept. A custom one registered here would hide the
    // popup of an activity.
    if (!service.getActivityPopupByName(popup_code)) service.registerPopupCustom(popup_code, popupOf(popup_code))
    const popup = { type: 'popup', popup_code, popup_params: rules, matcher }
    return group ? { type: 'group', group_id: group, children: [popup] } : popup
  })
  const flow = { type: 'condition', matcher: { type: 'always_true' }, settings, children: nodes }
  const tree = { id: 1, scene_code: 'playWin', scheme: JSON.stringify({ type: 'root', children: [flow] }) }
  ServiceCenter.instance.register({ name: 'AppContentService', getPopupTrees: () => [tree] } as never)
  // This also drops the entities kept for each scene. Without it, a second `publish` in a test
  // would still play the first tree.
  service.loadFromAppContent()
}

/** Runs the whole chain and closes each popup as soon as it is shown. Gives the names of the shown popups. */
function run(params?: PopupParams): string {
  seen = []
  service.startPopup('playWin', params)
  // Closing a popup opens the next one within the same call, so each pass finds a new last entry.
  // The upper case checks that names match regardless of case. A popup whose name starts with
  // "end" would stop the loop too early.
  for (let last = seen.at(-1)!; !last.startsWith('end'); last = seen.at(-1)!) service.onPopupClose(last.toUpperCase())
  return seen.slice(0, -1).join(' ')
}

test('one popup at a time, until the chain is through', () => {
  publish({ A: {}, b: { matcher: { type: 'or', conditions: [] } }, c: {}, d: {}, e: {} })
  service.registerPopupCustom('c', popupOf('c', { triggerPopup: () => false }))
  service.registerPopupCustom('D', popupOf('d', { checkPopUp: () => JSON.parse('') }))
  service.startPopup('playWin')
  // Ignored, because A is the popup that is open.
  service.onPopupClose('e')
  expect(seen).toEqual(['A'])
  // The reward changes nothing, as this flow doesn't set `interrupt_on_reward`. Then b has a
  // matcher that never matches, c fails to open and d throws an error, so e comes next.
  service.onPopupClose('a', true)
  service.onPopupClose('E')
  // The chain has already ended, so this close must not send a second end.
  service.onPopupClose('E')
  service.startPopup('backPlaza')
  expect(seen).toEqual(['A', 'e', 'end of playWin', 'end of backPlaza'])
})

test('one of a group, and no more of a flow than it allows', () => {
  // Showing a uses up both group x and the single popup that the flow allows. So b fails on its
  // group and c on the count, while d is exempt from the count.
  publish({ a: { group: 'x' }, b: { group: 'x' }, c: {}, d: { rules: { unlimited: true } } }, { max_popup_count: 1 })
  expect(run()).toBe('a d')
  publish({ a: { group: 'x' }, b: { group: 'x' }, c: {} })
  expect(run()).toBe('a c')
})

test('a reward ends the chain where the flow says so', () => {
  publish({ a: {}, b: {} }, { interrupt_on_reward: true })
  service.startPopup('playWin')
  service.onPopupClose('a', true)
  expect(seen).toEqual(['a', 'end of playWin'])
})

test('a chain ends with its screen: the same window, opened and closed by hand elsewhere, brings no more', () => {
  publish({ a: {}, b: {} })
  service.startPopup('playWin')
  // The screen number changes here, so closing a drops the chain: b doesn't open and no end is
  // sent.
  clearUiRoot()
  service.onPopupClose('a')
  expect(seen).toEqual(['a'])
  expect(run()).toBe('a b')
})

test('limits by day, week, time and room', async () => {
  publish({
    day: { rules: { daily_limit: 2 } },
    week: { rules: { weekly_limit: 3 } },
    hour: { rules: { interval_seconds: 3600 } },
    room: { rules: { roomMode: [11] } },
  })
  const after = async (minutes: number, params?: PopupParams) => {
    await host.clock.run(minutes * 60000)
    return run(params)
  }
  // Wednesday noon.
  expect(await after(0, { roomMode: 11 })).toBe('day week hour room')
  // At 12:59 only 3540 of the 3600 seconds have passed, and room 12 isn't in the list.
  expect(await after(59, { roomMode: 12 })).toBe('day week')
  // At 13:00 the popup "day" has had its two showings, and exactly 3600 seconds are enough for
  // "hour".
  expect(await after(1)).toBe('week hour')
  // On Thursday the daily count starts again, but "week" has used its three showings until
  // Saturday.
  expect(await after(24 * 60)).toBe('day hour')
  // Saturday.
  expect(await after(2 * 24 * 60)).toBe('day week hour')
})

test('weeks begin on Saturday and with the year', () => {
  const times = ['2026-01-01', '2026-01-02 23:59', '2026-01-03 00:01', '2026-01-09 23:59', '2025-12-31']
  // 2026 begins on a Thursday, so its first week has only two days. For the last day of 2025, a
  // year that began on a Wednesday, the sum is (364 + 3 + 1) / 7 = 52.57, rounded up to 53.
  const keys = times.map((time) => weekKey(timeOf(time)))
  expect(keys).toEqual(['2026-W01', '2026-W01', '2026-W02', '2026-W02', '2025-W53'])
})

test('an activity answers under its popup name, and is made when it is not there', () => {
  class Relief extends BaseActivity {
    override popUpName = () => 'Help'
    override checkPopUp = () => true
    override triggerPopup = () => {
      seen.push(this.name)
      return true
    }
  }
  ActivityService.register('Relief', Relief)
  // This instance only supplies the name "Help". The activity that is shown comes from
  // `ActivityService`, which is first asked for it when `publish` looks up "help".
  service.registerPopup('Relief', new Relief('Relief'))
  publish({ help: {} })
  service.startPopup('playWin')
  const own = popupOf('help')
  service.registerPopupCustom('HELP', own)
  expect([seen, service.getActivityPopupByName('help')]).toEqual([['Relief'], own])
})
