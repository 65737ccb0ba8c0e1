/*
 * Checks the events that `Trace` and `TraceLaunch` hand to the service. A spy on `dataEvent`
 * collects them in `sent` as pairs of name and fields, and the warnings about events held back
 * land in `warnings`. The last test loads the launch module twice to play two runs of the app on
 * one device.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { installMemoryHost, type MemoryHost } from '../../platform/host/memory'
import { TOVI } from '../../sdk/core/service'
import { EnterAction, EnterScene, makeEnterType, Trace } from './trace'

let host: MemoryHost
let sent: [name: string, fields?: object][]
let warnings: string[]

beforeEach(async () => {
  host = await installMemoryHost()
  sent = []
  warnings = []
  vi.spyOn(console, 'warn').mockImplementation((text) => void warnings.push(text))
  vi.spyOn(TOVI.Service.instance(), 'dataEvent').mockImplementation((...event) => void sent.push(event))
})

const quickStart = makeEnterType(EnterScene.Hall, EnterAction.QuickStart)

test('an operation names its values by their places', () => {
  Trace.logEnterGame(quickStart, 218)
  // The room id 0 and the empty name are sent, because this operation needs no field and only
  // undefined values are left out.
  Trace.logPopupReliefFundDialog('礼包', '大厅', 0, '')
  Trace.logReferralPopupClick('去看看')
  Trace.logAgreePrivacyAgreement()
  Trace.logPopupNewSupplyBenefitsDialog('大厅')
  expect(sent).toEqual([
    ['c_enter_game', { enter_type: '大厅-快速开始', game_id: 218, game_name: '' }],
    ['c_jump_relief_fund_panel', { mall_item_name: '礼包', open_scenes: '大厅', room_id: 0, room_name: '' }],
    ['c_click_referral_dialog', { button_scenes: '拍脸图', button_name: '去看看' }],
    ['c_agree_privacy_agreement', {}],
    ['c_popup_new_supply_benefits_dialog', { open_scenes: '大厅' }],
  ])
})

test('what would say nothing is not sent', () => {
  Trace.logEnterGame(quickStart, 0)
  // The room id 0 counts as missing here, since `logClickGameButton` needs it.
  Trace.logClickGameButton(0, '', '房间', '准备')
  Trace.logClickReplayButton('a_1_218', 7, '')
  expect(sent).toEqual([])
  expect(warnings).toEqual([
    '[Trace] logEnterGame gameId 无效(0)，跳过发送: enterType=大厅-快速开始',
    '[Trace] logClickGameButton roomId 无效(0)，跳过发送: scene=房间, name=准备',
    '[Trace] logClickReplayButton buttonName 为空，跳过发送',
  ])
})

test('the downloads at the start are reported, and whether it is the first one ever', async () => {
  const firstRun = (await import('./trace-launch')).TraceLaunch
  // An end without a start is reported with a time of 0. It also blocks further ends until the
  // next start.
  firstRun.logDownloadEnd(true)
  firstRun.logDownloadStart()
  host.clock.advance(1500)
  firstRun.logCheckRemoteAssets()
  // 45.5 percent is rounded to 46.
  firstRun.logDownloadError('hotupdate', { errorMessage: 'timeout', percentByBit: 45.5 })
  firstRun.logDownloadEnd(false)
  // Sends nothing, because the end after this start is already reported.
  firstRun.logDownloadEnd(true)

  // Forgets the loaded modules and with them their variables, as a restart of the app would. The
  // next import has to look up the first run in the storage again.
  vi.resetModules()
  const { TOVI: next } = await import('../../sdk/core/service')
  const { useStorage, memoryStore } = await import('../../platform/engine/storage')
  // The new storage module gets the texts of the same device, where the first run has left its
  // flag. The service is new as well and needs its own spy.
  useStorage(memoryStore(host.device.texts))
  vi.spyOn(next.Service.instance(), 'dataEvent').mockImplementation((...event) => void sent.push(event))
  ;(await import('./trace-launch')).TraceLaunch.logCheckRemoteAssets()

  const failure = { assert_id: '', enter_name: 'hotupdate', error_message: 'timeout' }
  expect(sent).toEqual([
    ['c_remote_download_end', { is_first_install: true, loading_is_success: true, loading_time_ms: 0 }],
    ['c_remote_download_start', {}],
    ['c_check_remote_assets', { is_first_install: true }],
    ['c_remote_download_erro', { ...failure, percent_by_bit: 46, percent_by_file: 0 }],
    ['c_remote_download_end', { is_first_install: true, loading_is_success: false, loading_time_ms: 1500 }],
    ['c_check_remote_assets', { is_first_install: false }],
  ])
})
