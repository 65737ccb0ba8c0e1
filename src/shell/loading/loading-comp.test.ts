/*
 * Drives the loading screen from its opening to the login, on a host in memory whose clock the
 * tests move forward by hand. The app check, the hot update check and `logic.login` are replaced
 * by spies, so a test picks the answers and sees who would be logged in. A test prepares storage
 * and answers first and then calls `open`, which mounts the screen and lets it start. Storage and
 * `ShareDataMgr` outlive a screen, which is why both are reset before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import '../../framework'
import { EVT } from '../../framework/core/evt'
import { ServiceCenter } from '../../framework/core/service-center'
import { contentPath } from '../../framework/services/app-content-loader'
import { DataStorageService, IDataStorageType } from '../../framework/services/data-storage-service'
import { logic } from '../../framework/states/logic'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { mvc } from '../../net/core/mvc'
import { files } from '../../platform/engine/files'
import { storage } from '../../platform/engine/storage'
import { bundledAssets } from '../../platform/host/bundled-assets'
import { installMemoryHost } from '../../platform/host/memory'
import type { UiButton } from '../../platform/ui/button'
import { press } from '../../platform/ui/driver'
import { ensureUiRoot } from '../../platform/ui/root'
import { TOVI } from '../../sdk/core/service'
import { AppConfigMgr } from '../common/app-config-mgr'
import { ShareDataMgr } from '../common/share-data-mgr'
import { AppManager } from '../start/app-manager'
import { HotUpdateMgr } from './hot-update-mgr'
import { LoadingComp } from './loading-comp'
import { ProtocolComp } from './protocol-comp'
import { vqHotUpdateManager } from './vq-hot-update-manager'

const { clock } = await installMemoryHost({ assets: bundledAssets })
files.writeText(contentPath('mall/config/mall_instances.json'), '[]')
const store = new DataStorageService()
ServiceCenter.instance.register(store)
const keep = (key: string, value: unknown) => store.set(key, value, IDataStorageType.APP, 0, true)

let login: ReturnType<typeof vi.spyOn>
let toast: ReturnType<typeof vi.spyOn>

beforeEach(() => {
  for (const method of ['debug', 'info', 'warn', 'error'] as const)
    vi.spyOn(console, method).mockImplementation(() => {})
  for (const key of storage.keys()) storage.remove(key)
  // A screen that finds `loadingLoaded` set goes straight to the login page, so a value left by
  // the previous test would skip the loading.
  Object.assign(ShareDataMgr.instance, { loadingLoaded: false, newerApp: 'none' })
  login = vi.spyOn(logic, 'login').mockImplementation(() => {})
  toast = vi.spyOn(AppEmbedModule.instance, 'showToast')
  answerCheck('CheckUpdateSucAlreadyUpToDate')
})

afterEach(() => {
  vi.restoreAllMocks()
  ensureUiRoot().removeChildren(true)
})

const answerCheck = (state: string) =>
  vi
    .spyOn(HotUpdateMgr.instance, 'checkBundle')
    .mockResolvedValue({ success: true, updated: state === 'HotUpdateSuc', state })

/** `newerApp` says how a newer app is to be installed: 1 means that the player must. */
async function open({ newerApp }: { newerApp?: number | null } = {}) {
  // The answer comes while the screen is still being set up. Without `newerApp` it is undefined,
  // which counts as no newer app, as null does; 0 means an optional one.
  vi.spyOn(TOVI.Service.instance(), 'checkUpdate').mockImplementation((options) =>
    options?.onCheckUpdateSuccess?.(newerApp),
  )
  const screen = await LoadingComp.mountToRoot(true, { app: AppManager.instance })
  return { screen, isLoginPage: () => screen.getController('loading')?.selectedIndex === 0 }
}

test('the login page opens when everything is loaded, the quests too, however the downloads went', async () => {
  answerCheck('Timeout')
  const { isLoginPage } = await open()
  // The bar moves every 200 ms, so 20 seconds give it 100 ticks, enough to fill it. The login page
  // still waits for the quests.
  await clock.run(20000)
  expect([ShareDataMgr.instance.loadingLoaded, isLoginPage()]).toEqual([true, false])
  mvc.send(EVT.QuestTmplLoaded)
  expect(isLoginPage()).toBe(true)
})

test.each([
  { account: true, consent: true, logsIn: true },
  { account: true, consent: false, logsIn: false },
  { account: false, consent: true, logsIn: false },
  { account: true, consent: true, refused: true, logsIn: false },
  { account: true, consent: true, newerApp: null, logsIn: true },
  { account: true, consent: true, newerApp: 0, logsIn: false },
  { account: true, consent: true, newerApp: 1, logsIn: false },
])('by itself it logs in who was here before and has agreed: %j', async (last) => {
  const { account, consent, refused, newerApp, logsIn } = last
  if (account) keep('last_login_account', { uid: 7, name: 'Ada' })
  if (consent) keep('protocol_agree', true)
  const { screen } = await open({ newerApp })
  if (refused) mvc.send(EVT.LoginError, '账号已停用')
  await clock.run(20000)
  mvc.send(EVT.QuestTmplLoaded)
  // The automatic login starts 300 ms after the login page opens.
  await clock.run(400)
  expect(login.mock.calls).toEqual(logsIn ? [[true]] : [])

  if (newerApp !== 1) return
  // This press starts no login but a second app check, after the one made when the screen opened.
  press(screen.getChild('btn_login'))
  expect(login).not.toHaveBeenCalled()
  expect(toast).toHaveBeenCalledWith('应用版本过低，请先更新后再登录')
  expect(TOVI.Service.instance().checkUpdate, 'the update is offered again').toHaveBeenCalledTimes(2)
})

test('nobody logs in who has not agreed', async () => {
  // With `loadingLoaded` set, the screen opens as it does after a logout: no updates and no wait
  // for the quests.
  ShareDataMgr.instance.loadingLoaded = true
  const { screen, isLoginPage } = await open()
  expect(isLoginPage()).toBe(true)
  const ask = async (answer: string) => {
    press(screen.getChild('btn_login'))
    // The dialog is mounted asynchronously, so it isn't among the root's children right after the
    // press.
    await clock.run(1000)
    const dialog = ensureUiRoot().children.find((each) => each instanceof ProtocolComp) as ProtocolComp
    press(dialog.getChild(answer))
    expect(dialog.isAlive).toBe(false)
  }
  await ask('comp_bg.btn_close')
  expect(login).not.toHaveBeenCalled()
  expect(toast).toHaveBeenCalledWith('请同意用户协议和隐私政策以继续使用')
  await ask('btn_agree')
  expect(login).toHaveBeenCalledWith(false)
  expect([store.get('protocol_agree'), screen.getChild<UiButton>('btn_check')?.selected]).toEqual([true, true])

  // The button is selected by now, so this press clears it, and the stored consent is removed
  // instead of being set to false.
  press(screen.getChild('btn_check'))
  expect(store.exists('protocol_agree')).toBe(false)
})

test('an update that asks for it starts the app again once, before anybody logs in', async () => {
  keep('last_login_account', { uid: 7, name: 'Ada' })
  keep('protocol_agree', true)
  answerCheck('HotUpdateSuc')
  vi.spyOn(AppConfigMgr.instance, 'getHotupdateTarget').mockReturnValue({ version: '7.1.5', restart: true })
  const restart = vi.spyOn(vqHotUpdateManager, 'restartGame').mockImplementation(() => {})
  await open()
  // The quests are ready here, so only the coming restart keeps the login page closed: the bar
  // doesn't get past the hot update.
  mvc.send(EVT.QuestTmplLoaded)
  await clock.run(20000)
  expect(restart).toHaveBeenCalledOnce()
  expect(storage.get('HotUpdateVersion')).toBe('7.1.5')
  expect(login).not.toHaveBeenCalled()

  // The update is found once more, because its files were lost with the page.
  ensureUiRoot().removeChildren(true)
  // Storage isn't cleared in between. `mayRestartFor` turns down a second restart for the same
  // version, so the loading goes on to the login.
  await open()
  await clock.run(20000)
  mvc.send(EVT.QuestTmplLoaded)
  await clock.run(400)
  expect(restart).toHaveBeenCalledOnce()
  expect(login).toHaveBeenCalled()
})
