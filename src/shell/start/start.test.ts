/*
 * Runs the whole app in memory and checks it by its screens, game states, alerts and stored texts.
 * Each test calls `launch`, which loads the modules afresh, opens the launch scene and hands back
 * what the test needs to watch and steer the app. Time is that of the in-memory host, so tests
 * move on through `clock.until` and `clock.run`. Most tests wait for the login page first; those
 * that need the hall then call `login` and wait for the state `PLAZA`. A test imports the app's
 * modules only after `launch`, so that it shares their instances with the app.
 */
import { expect, test, vi } from 'vitest'
import { MemoryDevice } from '../../platform/host/memory'

interface Options {
  device?: MemoryDevice
  /** The app's version as the host reports it, which only a phone does. */
  appVersion?: string
}

/** The whole app, loaded afresh with its own assets, on a host in memory and with a back end behind it. */
async function launch({ device, appVersion = '' }: Options = {}) {
  // Forgets the modules of earlier tests, so that singletons start anew. The imports below must
  // therefore be dynamic and come after this line: a static import would give an instance that the
  // launched app doesn't use.
  vi.resetModules()
  for (const method of ['debug', 'info', 'warn', 'error'] as const)
    vi.spyOn(console, method).mockImplementation(() => {})
  const { installMemoryHost } = await import('../../platform/host/memory')
  const { bundledAssets } = await import('../../platform/host/bundled-assets')
  const { files } = await import('../../platform/engine/files')
  const { stage } = await import('../../platform/engine/stage')
  const { registerScript } = await import('../../platform/engine/assets')
  const { uiRoot } = await import('../../platform/ui/root')
  const { MemoryBackend } = await import('../../../server/memory')
  await import('../../framework')
  await import('../../sdk')
  await import('../../scripts')
  const { AlertComp } = await import('../overlays/alert-comp')
  const { press } = await import('../../platform/ui/driver')
  const { LoadingComp } = await import('../loading/loading-comp')
  const { openLaunchScene } = await import('./launch-scene')
  const { mvc } = await import('../../net/core/mvc')
  const { EVT } = await import('../../framework/core/evt')
  const { TOVI } = await import('../../sdk/core/service')
  const { BRIDGE_EVENT_VERIFY_LOGIN_SUCCESS } = await import('../../sdk/core/bridge-events')
  const { AppEmbedModule } = await import('../../framework/ui/app-embed-module')

  const memory = await installMemoryHost({ assets: bundledAssets, device, facts: { appVersion } })
  const { clock, network } = memory
  // Stored before the launch scene opens, so that the app finds the agreement already given.
  memory.device.texts.set('tovi_compliance_agreed', 'true')
  // Gets the host's own clock and network, so that app and server share one time and one network.
  const server = new MemoryBackend({ clock, network })
  // Asks the back end directly and adds its answer as a packaged file, before the launch scene
  // opens.
  const { body } = await server.backend.request({ method: 'GET', url: 'http://127.0.0.1:8080/config/appStatic.json' })
  files.addPackaged('config/appStatic.json', String(body))
  // Loading one of these scripts runs an empty function, which succeeds without bringing any code.
  for (const script of ['activitiesScript', 'activities', 'hallApp']) registerScript(script, async () => {})

  // Collects the states from before the scene opens, so that the first one isn't missed.
  const states: number[] = []
  mvc.on(EVT.GameStateChange, ({ code }: { code: number }) => states.push(code))
  openLaunchScene()
  stage.start()

  // A function, because the children change during a test. Without a UI root the list is empty.
  const screens = () => uiRoot()?.children ?? []
  return {
    AlertComp,
    press,
    memory,
    clock,
    server,
    stage,
    states,
    screens,
    embed: AppEmbedModule.instance,
    // The loading screen alone isn't enough: its `loading` controller must also stand at index 0.
    hasLoginPage: () =>
      screens().some((each) => each instanceof LoadingComp && each.getController('loading')?.selectedIndex === 0),
    /** Logs in a new player, as after the SDK has verified him. Gives his id. */
    login(): number {
      const account = server.backend.accounts.create()
      const user = { user_id: account.user.id, ...server.backend.accounts.login(account) }
      // Must be in place before the message is sent, so that code which asks the SDK for the user
      // while it handles the message gets the same user as the message carries.
      vi.spyOn(TOVI.Service.instance(), 'getUserInfo').mockReturnValue(user)
      mvc.send(BRIDGE_EVENT_VERIFY_LOGIN_SUCCESS, user)
      return account.user.id
    },
  }
}

/**
 * The codes in `GameStateChange`: 0 while loading, 1 in the hall, 2 at a table.
 */
const [LOADING, PLAZA, GAMING] = [0, 1, 2]

test('the app comes from its launch scene to the login page, after the login to the hall, and ends on demand', async () => {
  const app = await launch()
  await app.clock.until(() => app.hasLoginPage(), 30000)
  expect(app.states).toEqual([LOADING])
  expect(app.server.complaints).toEqual([])

  app.login()
  await app.clock.until(() => app.states.includes(PLAZA), 20000)
  // The state alone doesn't show that the screens have settled. After one more second the hall
  // must be the only screen left, without the loading screen.
  await app.clock.run(1000)
  expect(app.screens().map((each) => each.constructor.name)).toEqual(['HallMainComp'])
  expect(app.stage.root.getChild('bg')).toMatchObject({ visible: true, visual: { src: expect.stringMatching('hall') } })

  // The back key brings up a question, and the alert's agree button then ends the app.
  app.stage.emit('key', 'GoBack')
  await app.clock.run(500)
  expect(app.embed.getAlertMsg()).toBe('确定要退出游戏吗?')
  app.press(app.screens().find((each) => each instanceof app.AlertComp)?.btnAgree ?? null)
  expect(app.memory.state).toBe('ended')
}, 60000)

test('the hall stands and hears its messages after a room that was asked for at once and did not open', async () => {
  const app = await launch()
  const { laterSingletons } = await import('../../framework/core/later-singletons')
  const { mvc } = await import('../../net/core/mvc')
  const { EVT } = await import('../../framework/core/evt')
  const { UIEvents } = await import('../common/ui-events')
  await app.clock.until(() => app.hasLoginPage(), 30000)
  app.login()
  await app.clock.until(() => app.states.includes(PLAZA), 20000)
  // The clock doesn't run on between the change to the hall and this request, so the request meets
  // a hall that has only just begun.
  laterSingletons.plazaCtrl.enterRoom(999)
  expect(laterSingletons.logic.holdsRoom).toBe(true)
  await app.clock.until(() => !laterSingletons.logic.holdsRoom, 20000)
  await app.clock.run(500)

  const heard = vi.fn()
  // Added only now, so that it hears just the message below. `GetFloatMsg` has to come out as
  // `EVENT_PLAZA_MESSAGE`, which happens only if a listener that passes it on has survived the
  // failed entry.
  mvc.on(UIEvents.EVENT_PLAZA_MESSAGE, heard)
  const message = { msgType: 0, flag: 4, strMsg: '维护公告' }
  mvc.send(EVT.GetFloatMsg, message)
  expect(heard).toHaveBeenCalledWith(message)
}, 60000)

test('from a table whose game can not be loaded the player comes back to the hall', async () => {
  const app = await launch()
  const { laterSingletons } = await import('../../framework/core/later-singletons')
  await app.clock.until(() => app.hasLoginPage(), 30000)
  app.login()
  await app.clock.until(() => app.states.includes(PLAZA), 20000)
  laterSingletons.roomCtrl.gameId = 999
  laterSingletons.logic.go('room')
  await app.clock.run(1000)
  // The states begin with 0 and 1 from loading and login, so only the last two count: 2 for the
  // table, then 1 for the return to the hall.
  expect([app.states.slice(-2), laterSingletons.logic.gameRunning]).toEqual([[GAMING, PLAZA], false])
}, 60000)

test('an activity finds its own player’s values when it prepares itself', async () => {
  const app = await launch()
  const { ActivityService } = await import('../../framework/services/activity-service')
  const { ServiceCenter } = await import('../../framework/core/service-center')
  const { BaseActivity } = await import('../../hall/common/base-activity')
  class Task extends BaseActivity {
    override preload = () => ServiceCenter.instance.getService('DataStorageService')?.set('seen', true)
  }
  // Must come before the login: `PlayerSetup` then creates those configured activities whose
  // classes are registered, and calls their `preload`.
  ActivityService.register('Task', Task)
  await app.clock.until(() => app.hasLoginPage(), 30000)
  const uid = app.login()
  await app.clock.run(5000)
  // Exactly one key may end in `_seen`, and it must contain the id of the player who has just
  // logged in. A value stored under another id would fail here.
  expect([...app.memory.device.texts.keys()].filter((key) => key.endsWith('_seen'))).toEqual([
    `lumbra_user_${uid}_seen`,
  ])
}, 60000)

test('an app that is newer than its last update starts again without it', async () => {
  // Prepared before the launch with the stored version 7.1.4, which is lower than the app's 7.1.5.
  // The entry must disappear and the host restart before any game state is reported, hence the
  // empty list.
  const device = new MemoryDevice()
  device.texts.set('HotUpdateVersion', '7.1.4')
  const app = await launch({ device, appVersion: '7.1.5' })
  await app.clock.run(3000)
  expect([app.memory.state, device.texts.has('HotUpdateVersion'), app.states]).toEqual(['restart', false, []])
}, 60000)

test('a page that needs a tap waits for one, unless the player declines it, wants another page, or logs out', async () => {
  const app = await launch()
  const { HOST_EVENT, host } = await import('../../platform/host/host')
  const { logic } = await import('../../framework/states/logic')
  await app.clock.until(() => app.hasLoginPage(), 30000)
  const opened: string[] = []
  // Sends the pages one right after the other, so that of two the later has to replace the
  // earlier. Each callback notes its page in `opened` when the page is let through.
  const hold = async (...pages: string[]) => {
    for (const page of pages) host.emit(HOST_EVENT.pageHeld, () => opened.push(page))
    await app.clock.run(1000)
    expect(app.embed.getAlertMsg()).toMatch('打开')
  }
  await hold('declined')
  // The back key declines the question, so `declined` must not appear in `opened`.
  app.stage.emit('key', 'GoBack')
  await hold('older', 'newer')
  app.press(app.screens().find((each) => each instanceof app.AlertComp)?.btnAgree ?? null)
  await hold('of the last player')
  logic.logout()
  await app.clock.run(1000)
  // The logout has to close the alert as well. Of the four pages only `newer` was agreed to.
  expect([app.embed.getAlertMsg(), opened]).toEqual([null, ['newer']])
}, 60000)
