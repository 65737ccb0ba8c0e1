import { vi } from 'vitest'
import type { LobbyContent } from '../../../server/lobby/game-tree'
import type { ResServiceEvent } from '../core/enums'
import type { AlertCallback, AlertOptions, EmbedAdapter } from '../ui/app-embed-module'

// Each test loads the whole framework anew.
vi.setConfig({ testTimeout: 60_000 })

interface Waiting {
  title: string
  source: string
  cancelAt: number
  cancel: (() => void) | null | undefined
}

const urgent = ['loading', 'enter-room', 'reconnect', 'pay']

/** The shell's overlays without their looks: one alert, which drops what comes meanwhile, and one waiting overlay. */
export class Screen {
  alert: { message: string; options: AlertOptions; answer?: AlertCallback } | null = null
  /** Who waits, the latest last. */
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

  /** Presses a button of the alert. It closes after its callback. */
  answer(agreed = true): void {
    const { alert } = this
    if (!alert) throw new Error('no alert')
    alert.answer?.(null as never, agreed, false)
    if (this.alert === alert) this.alert = null
  }

  /** Presses the overlay's cancel button, as soon as it is there. */
  cancelWaiting(): void {
    const { waiting } = this
    if (!waiting || waiting.cancelAt > this.now()) throw new Error('nothing to cancel')
    this.waits = this.waits.filter((wait) => wait !== waiting)
    waiting.cancel?.()
  }
}

/** The framework, loaded afresh, with lobby and rooms in memory. Time passes only in `run`. */
export async function startApp(prepare?: (content: LobbyContent) => void) {
  vi.resetModules()
  for (const method of ['debug', 'info', 'warn', 'error'] as const)
    vi.spyOn(console, method).mockImplementation(() => {})
  const { TestServers, content } = await import('../../../server/room/test-servers')
  prepare?.(content)
  const servers = new TestServers()
  const { clock, network } = servers
  await import('../index')
  const { late } = await import('../core/late')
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
  vi.spyOn(late.configMgr, 'init').mockImplementation(() => {})
  vi.spyOn(audio, 'init').mockImplementation(async () => {})

  // The platform's account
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

  /** Modules that can't be loaded, or never end loading. */
  const missing = new Set<string>()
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
  /** How many sessions listen to the game's own events. */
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

  // What the launch entry does for the framework
  const scenes: string[] = []
  mvc.on(EVT.GameStateChange, (change) => {
    const name = ['loading', 'plaza', 'gaming', 'wait', 'replaying'][change.code]!
    scenes.push(name)
    if (name === 'wait') wayWait.begin({ text: change.waitingText, patience: 10000, onGivenUp: change.cancleCall })
    else clock.setTimeout(wayWait.end, 50)
  })

  mvc.on(EVT.LoginError, (message: string) =>
    screen.adapter.showAlert(message, { buttonMod: 2 }, (_alert, agreed) => {
      if (!agreed) late.plazaCtrl.reLogin()
    }),
  )

  const run = (ms = 1000) => clock.run(ms)
  const world = {
    ...{ late, mvc, EVT, bridge, servers, network, clock, screen, scenes, events, missing, stuck, open, renew, run },
    /** The place that the app is at, and what lies over it. */
    get view() {
      // After a failed entry the hall stands as it stood.
      const place = scenes.at(-1) === 'wait' && !late.logic.holdsRoom ? 'plaza' : scenes.at(-1)
      return [place, screen.alert?.message ?? screen.waiting?.source ?? '']
    },
    setUser(next: Record<string, unknown> | null) {
      user = next
    },
    tokenFor,
    /** The platform has verified a player. */
    verify(id: number, token?: string, expiry?: string) {
      user = tokenFor(id, token, expiry)
      mvc.send(bridge.BRIDGE_EVENT_VERIFY_LOGIN_SUCCESS, user)
    },
    /** From the login page to the hall. */
    async toHall(id = 1) {
      if (!servers.accounts.find(id)) servers.user(id)
      world.verify(id)
      await run(2000)
    },
    async enter(roomId: number) {
      late.plazaCtrl.enterRoom(roomId, 218, '房间列表')
      await run(3000)
    },
  }
  app.init()
  late.logic.init()
  app.start()
  late.logic.start()
  await run(500)
  return world
}

export type AppWorld = Awaited<ReturnType<typeof startApp>>
