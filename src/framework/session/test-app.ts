import { vi } from 'vitest'
import type { LobbyContent } from '../../../server/lobby/game-tree'
import type { ResServiceEvent } from '../core/enums'
import type { AlertCallback, AlertOptions, EmbedAdapter } from '../ui/app-embed-module'

// Each test loads the whole framework anew, which takes long on a busy machine.
vi.setConfig({ testTimeout: 60_000 })

interface Waiting {
  title: string
  source: string
  cancelAt: number
  cancel: (() => void) | null | undefined
}

const urgent = ['loading', 'enter-room', 'reconnect', 'pay']

/**
 * Stands in for the shell's overlays: one alert, which ignores further alerts while it is open, and one waiting
 * overlay.
 */
export class Screen {
  alert: { message: string; options: AlertOptions; answer?: AlertCallback } | null = null
  /** The waits that haven't ended. The latest comes last. */
  private waits: Waiting[] = []
  readonly toasts: string[] = []

  constructor(private readonly now: () => number) {}

  readonly adapter = {
    showToast: (text: string) => this.toasts.push(text),
    showAlert: (message: string, options: AlertOptions = {}, answer?: AlertCallback) => {
      this.alert ??= { message, options, answer }
    },
    hideAlert: (message?: string) => {
      if (!this.alert || (message && message !== this.alert.message)) return false
      this.alert = null
      return true
    },
    getAlertMsg: () => this.alert?.message ?? null,
    showWaiting: (_delay = 0, title = '', timeout = 0, cancel?: Waiting['cancel'], ...more: unknown[]) => {
      const source = (more[2] as string) ?? ''
      this.adapter.hideWaiting(source || 'nobody')
      this.waits.push({ title, source, cancel, cancelAt: timeout ? this.now() + timeout : Number.POSITIVE_INFINITY })
    },
    hideWaiting: (source?: string) => {
      this.waits = source ? this.waits.filter((wait) => wait.source !== source) : []
    },
  } as unknown as EmbedAdapter

  get waiting(): Waiting | null {
    return this.waits.findLast(({ source }) => urgent.includes(source)) ?? this.waits.at(-1) ?? null
  }

  /** Presses a button of the alert. The alert closes only after its callback has run. */
  answer(agreed = true): void {
    const { alert } = this
    if (!alert) throw new Error('no alert')
    alert.answer?.(null as never, agreed, false)
    if (this.alert === alert) this.alert = null
  }

  /** Presses the overlay's cancel button. Throws if the button isn't there yet. */
  cancelWaiting(): void {
    const { waiting } = this
    if (!waiting || waiting.cancelAt > this.now()) throw new Error('nothing to cancel')
    this.waits = this.waits.filter((wait) => wait !== waiting)
    waiting.cancel?.()
  }
}

/** Loads the framework afresh and starts it, with a lobby and rooms in memory. Time passes only in `run`. */
export async function startApp(prepare?: (content: LobbyContent) => void) {
  vi.resetModules()
  for (const method of ['debug', 'info', 'warn', 'error'] as const)
    vi.spyOn(console, method).mockImplementation(() => {})
  const { TestServers, content } = await import('../../../server/room/test-servers')
  prepare?.(content)
  const servers = new TestServers()
  const { clock, network } = servers
  await import('../index')
  const { laterSingletons } = await import('../core/later-singletons')
  const { app } = await import('../states/app')
  const { audio } = await import('../managers/audio')
  const { mvc } = await import('../../net/core/mvc')
  const { EVT } = await import('../core/evt')
  const { define, server } = await import('../core/define')
  const { TOVI } = await import('../../sdk/core/service')
  const bridge = await import('../../sdk/core/bridge-events')
  const { ServiceCenter } = await import('../core/service-center')
  const { AppEmbedModule } = await import('../ui/app-embed-module')
  const { wayWait } = await import('../ui/waits')
  const { AGameClient } = await import('../core/game-client')
  const { gameMgr } = await import('../core/game-mgr')
  const { RoomSession } = await import('./room-session')

  const screen = new Screen(() => clock.now())
  AppEmbedModule.instance.registAdapter(screen.adapter)
  Object.assign(define, { GameId: 218, GameIds: ['218'], AppId: 1 })
  Object.assign(server, {
    connect: [{ host: 'ws://lobby', port: 6004 }],
    gaming: [{ host: 'ws://room' }],
    secret: { test: 's', prod: 's' },
  })
  vi.spyOn(laterSingletons.configMgr, 'init').mockImplementation(() => {})
  vi.spyOn(audio, 'init').mockImplementation(async () => {})

  // The player's account, as the SDK would give it.
  const service = TOVI.Service.instance()
  let user: Record<string, unknown> | null = null
  const tokenFor = (id: number, token = `token${id}`, expiry = '2030-01-01 00:00:00') => ({
    user_id: id,
    oauth_token: token,
    oauth_token_expire: expiry,
  })
  vi.spyOn(service, 'getUserInfo').mockImplementation(() => user as never)
  vi.spyOn(service, 'clearUserInfo').mockImplementation(() => {
    user = null
  })
  vi.spyOn(service, 'closeUserCenterView').mockImplementation(() => {})
  vi.spyOn(service, 'logout').mockImplementation(() => {})
  const renew = vi.spyOn(service, 'renewToken').mockImplementation(({ fail }) => fail(0, 'offline'))
  const events: [string, Record<string, unknown>][] = []
  vi.spyOn(service, 'dataEvent').mockImplementation((name, fields = {}) => void events.push([name, fields]))

  /** The names of modules that fail to load. */
  const missing = new Set<string>()
  /** The names of modules that never finish loading. */
  const stuck = new Set<string>()
  const load = (events: [`${ResServiceEvent}`, `${ResServiceEvent}`]) => async (moduleName: string) => {
    await (stuck.has(moduleName) ? new Promise(() => {}) : Promise.resolve())
    const success = !missing.has(moduleName)
    mvc.send(events[success ? 0 : 1] as ResServiceEvent, { moduleName, success })
  }
  ServiceCenter.instance.register({
    name: 'ResService',
    loadRes: load(['ResLoadSuccessd', 'ResLoadFailed']),
    preloadRes: load(['ResPreLoadSuccessd', 'ResPreLoadFailed']),
  } as never)

  class Client extends AGameClient {
    override handleGameOpcode(): void {}
    override handleFrameGameSceneOpcode(): void {}
  }
  /** `sessions` counts the room sessions that have called `bindEvent` but not `onDestroy`. */
  const open = { sessions: 0 }
  class Session extends RoomSession {
    protected override bindEvent(): void {
      open.sessions++
    }
    protected override onDestroy(): void {
      open.sessions--
    }
  }
  gameMgr.register(218, { getSession: () => new Session(), getClient: (holder) => new Client(holder) })

  // Stands in for the launch scene: shows the wait on the way to another screen, and tells of a failed login.
  const scenes: string[] = []
  mvc.on(EVT.GameStateChange, (change) => {
    const name = ['loading', 'plaza', 'gaming', 'wait', 'replaying'][change.code]!
    scenes.push(name)
    if (name === 'wait') wayWait.begin({ text: change.waitingText, patience: 10000, onGivenUp: change.cancleCall })
    else clock.setTimeout(wayWait.end, 50)
  })

  mvc.on(EVT.LoginError, (message: string) =>
    screen.adapter.showAlert(message, { buttonMod: 2 }, (_alert, agreed) => {
      if (!agreed) laterSingletons.plazaCtrl.reLogin()
    }),
  )

  const run = (ms = 1000) => clock.run(ms)
  const world = {
    laterSingletons,
    mvc,
    EVT,
    bridge,
    servers,
    network,
    clock,
    screen,
    scenes,
    events,
    missing,
    stuck,
    open,
    renew,
    run,
    /**
     * The scene that is shown, and what covers it: the text of the alert, the source of the wait, or "" for nothing.
     */
    get view() {
      // When entering a room has failed, the hall is still on the screen, although the last scene is "wait".
      const place = scenes.at(-1) === 'wait' && !laterSingletons.logic.holdsRoom ? 'plaza' : scenes.at(-1)
      return [place, screen.alert?.message ?? screen.waiting?.source ?? '']
    },
    setUser(next: Record<string, unknown> | null) {
      user = next
    },
    tokenFor,
    /** Tells the framework that the SDK has logged a player in. */
    verify(id: number, token?: string, expiry?: string) {
      user = tokenFor(id, token, expiry)
      mvc.send(bridge.BRIDGE_EVENT_VERIFY_LOGIN_SUCCESS, user)
    },
    /** Logs in the player `id` on the login page, and waits until he is in the hall. */
    async toHall(id = 1) {
      if (!servers.accounts.find(id)) servers.user(id)
      world.verify(id)
      await run(2000)
    },
    async enter(roomId: number) {
      laterSingletons.plazaCtrl.enterRoom(roomId, 218, '房间列表')
      await run(3000)
    },
  }
  app.init()
  laterSingletons.logic.init()
  app.start()
  laterSingletons.logic.start()
  await run(500)
  return world
}

export type AppWorld = Awaited<ReturnType<typeof startApp>>
