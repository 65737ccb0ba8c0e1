import { MemoryBackend } from '../../server/memory'
import type { CardTable } from '../../server/table/card-table'
import type { User } from '../../server/users'
import { type ClockSource, useClock } from '../../src/platform/base/clock'
import { HandClock } from '../../src/platform/base/hand-clock'
import { seeded } from '../../src/platform/base/random'
import { MemoryDevice, type MemoryHost } from '../../src/platform/host/memory'
import { type Fate, MemoryNetwork, type Passage } from '../../src/platform/host/memory-network'
import { type App, loadApp } from './app'
import { mustStayEmpty } from './fresh-start'
import { Player, type Road } from './player'
import { Screen } from './screen'
import { Table } from './table'

const SETTINGS = 'config/appStatic.json'

/** The app handles one message of a line in so many milliseconds. */
const TICK = 32

/** Robots take longer than the app needs for all that was said before. */
const TABLE_PACE = { deal: 1000, exchange: 500, think: 300, hesitate: 100 }
const ROOM_PACE = { view: 300, match: 500, robot: 1000, friends: 500 }

export type Place = 'loading' | 'login' | 'hall' | 'entering' | 'table'

/** The time of one run of the app, which ends with it. */
class AppTime implements ClockSource {
  isOver = false
  /** How long the machine was at work for it, in milliseconds. */
  spent = 0
  /** How long each was set for, by its id. */
  readonly timeOuts = new Map<number, number>()
  private set = 0
  private gained = 0

  constructor(
    private readonly clock: HandClock,
    private readonly arrival: () => Promise<void> | undefined,
  ) {}

  now = () => this.clock.now() + this.gained
  date = () => this.clock.now() + this.set
  setTimeout = (run: () => void, ms: number) => {
    const id = this.clock.setTimeout(() => this.timeOuts.delete(id) && this.measured(run), ms)
    this.timeOuts.set(id, ms)
    return id
  }
  clearTimeout = (id: number) => {
    this.timeOuts.delete(id)
    this.clock.clearTimeout(id)
  }
  requestFrame = (run: () => void) => this.clock.requestFrame(() => this.measured(run))
  hold = <T>(work: Promise<T>) => {
    this.clock.hold(work)
    return this.arrival()?.then(() => work) ?? work
  }

  /** A page can't tell a clock that was set forward from a device that has slept. */
  setDate(by: number): void {
    this.set += by
    this.gained += Math.max(0, by)
  }

  private measured(run: () => void): void {
    if (this.isOver) return
    const start = performance.now()
    run()
    this.spent += performance.now() - start
  }
}

/** The whole app on a device in memory, its servers and the network between, on one clock and one seed. */
export class World {
  readonly clock = new HandClock()
  readonly network = new MemoryNetwork()
  readonly device = new MemoryDevice()
  readonly server: MemoryBackend
  /** What the app has said last to its developers. */
  readonly log: string[] = []
  /** Errors in the app that nobody caught. They fail the test. */
  readonly errors: string[] = []
  /** Slips of the code that the app has caught and only logged. */
  readonly slips: string[] = []
  /** Is shown every table that the servers set up. */
  onTable: ((table: CardTable) => void) | null = null
  /** What the network does to something on its way. */
  trouble: ((passage: Passage) => Fate) | null = null
  /** How a piece of the app's own code or data comes; at once, unless told. */
  download: (() => Promise<void>) | null = null
  app!: App
  screen!: Screen
  table!: Table

  readonly player = new Player(this, { phone: '13800000001' })

  private host: MemoryHost | null = null
  private readonly tables: CardTable[] = []
  private time: AppTime | null = null
  /** When the app has handled all that was sent to it. */
  private handledAt = 0
  private scene = 0
  private isMini = false
  /** Other bytes than the servers' have come. */
  private isTampered = false

  constructor(readonly seed = 1) {
    const { clock, network } = this
    useClock(clock)
    mustStayEmpty(this.errors)
    network.meddle = (passage) => {
      if (!passage.toServer) this.handledAt = Math.max(this.handledAt, clock.now()) + TICK
      const fate = this.trouble?.(passage)
      this.isTampered ||= fate instanceof Uint8Array
      return fate
    }
    const onTable = (table: CardTable) => {
      this.tables.push(table)
      this.onTable?.(table)
    }
    this.server = new MemoryBackend({ clock, network, seed, onTable, pace: ROOM_PACE, tablePace: TABLE_PACE })
    this.server.backend.publish({ popups: false })
  }

  /** A world has no chains of popups unless it asks for them before any time has passed. */
  offerPopups(): void {
    this.server.backend.publish({ popups: true })
  }

  /** Nor is a new player shown his gifts, which send him into a game, unless it asks before his first login. */
  welcomeNewcomers(): void {
    this.app.ShareDataMgr.instance.bShowFirstLoginRewards = false
  }

  /** It runs the mini-game's build, if it asks before any time has passed. */
  async useMiniBuild(): Promise<void> {
    this.isMini = true
    await import('../../src/mini-build')
  }

  /** Opens the app, or ends it and opens it again on the same device. */
  async open(): Promise<void> {
    const { clock, network, device, seed } = this
    if (this.time) this.time.isOver = true
    network.cut()
    for (const method of ['debug', 'info', 'warn', 'error'] as const) console[method] = (...words) => this.hear(words)
    this.scene = 0
    this.time = new AppTime(clock, () => this.download?.())
    const app = await loadApp(this.time)
    this.host = await app.installMemoryHost({ clock, network, device, seed, assets: app.bundledAssets })
    app.useClock(this.time)
    if (this.isMini) await this.useMiniBuild()
    app.useErrorSink((error, where) =>
      this.errors.push(`${where}: ${error instanceof Error ? error.stack : String(error)}`),
    )
    const { body } = await this.server.backend.request({ method: 'GET', url: `http://127.0.0.1:8080/${SETTINGS}` })
    app.files.addPackaged(SETTINGS, String(body))
    app.mvc.on(app.EVT.GameStateChange, ({ code }: { code: number }) => {
      this.scene = code
    })
    this.app = app
    this.watchReaders(app)
    app.ShareDataMgr.instance.bShowFirstLoginRewards = true
    this.screen = new Screen(app, () => clock.run(100))
    this.table = new Table(
      app,
      () => this.tableOf(app.mySelf.UID),
      seeded(seed),
      () => clock.now(),
    )
    app.openLaunchScene()
    app.stage.start()
  }

  /** The app takes a short message as it is. The back end sends none, so whoever reads past an end reads it wrongly. */
  private watchReaders({ ByteArchive }: App): void {
    const { take } = ByteArchive.prototype
    const { errors } = this
    const isTampered = () => this.isTampered
    ByteArchive.prototype.take = function (width) {
      const at = take.call(this, width)
      if (at < 0 && !isTampered()) errors.push(`read past the end of a message: ${new Error().stack}`)
      return at
    }
  }

  /** How long the machine was at work for the app since it was opened, in milliseconds. */
  get appTime(): number {
    return this.time?.spent ?? 0
  }

  /** The lengths of those that the app still waits for. */
  get timeOuts(): number[] {
    return [...(this.time?.timeOuts.values() ?? [])]
  }

  run = (ms = 1000): Promise<void> => this.clock.run(ms)

  /** Somebody sets the device's clock, by so many milliseconds. */
  setDate = (by: number): void => this.time?.setDate(by)

  /** A finger that presses nothing: the player is here. */
  touch(): void {
    const { input } = this.app
    input.touchBegin(1, 1, 1)
    input.touchCancel(1)
  }

  /** The device sleeps until then, and the player wakes it and is back in the hall. */
  async sleepUntil(time: number): Promise<void> {
    this.clock.skip(time - this.clock.now())
    this.touch()
    await this.run(3000)
    await this.login()
  }

  /** The app has closed itself, or wants to begin anew. */
  get isClosed(): boolean {
    return this.host?.state !== 'running'
  }

  /** Where the player is, whatever lies over it. */
  get place(): Place {
    if (this.screen.find('btn_login')) return 'login'
    const { holdsRoom } = this.app.logic
    // After a failed entry the hall stands as it stood.
    return (['loading', 'hall', 'table', holdsRoom ? 'entering' : 'hall', 'table'] as const)[this.scene]!
  }

  private hear(words: unknown[]): void {
    for (const word of words) if (word instanceof TypeError) this.slips.push(`${words[0]}: ${word.stack}`)
    this.log.push(words.map(String).join(' '))
    if (this.log.length > 100) this.log.shift()
  }

  /** For who looks into a run that went wrong. */
  describe(): string {
    const { screen, errors, log, player } = this
    return [
      `seed ${this.seed}: ${screen.shown} ${screen.message}`,
      ...errors,
      player.trail.slice(-20).join(' | '),
      ...log.slice(-20),
    ].join('\n')
  }

  /** Waits until the app has answered and handled all that was under way. */
  async settle(): Promise<void> {
    const { clock } = this
    this.handledAt = Math.max(this.handledAt, clock.now() + TICK)
    await clock.until(() => clock.now() > this.handledAt + TICK, 20000)
  }

  // The player

  get user(): User {
    return this.server.user(this.app.mySelf.UID)
  }

  /** Logs in, whatever is asked on the way to the hall. */
  async login(road: Road = this.player.road): Promise<void> {
    this.player.road = road
    await this.player.reach('hall')
    await this.settle()
  }

  /** Back to the login page. */
  async logout(): Promise<void> {
    this.app.AppManager.instance.logout()
    await this.clock.until(() => this.place === 'login')
  }

  async enterRoom(roomId: number): Promise<void> {
    this.app.plazaCtrl.enterRoom(roomId, 218, '房间列表')
    await this.player.reach('table')
    await this.settle()
  }

  /** The table at which a player sits, as the server has it. */
  tableOf(userId: number): CardTable | undefined {
    return this.tables.findLast(({ host }) => [0, 1, 2, 3].some((chair) => host.seat(chair)?.user.id === userId))
  }
}

export async function openWorld(seed?: number): Promise<World> {
  const world = new World(seed)
  await world.open()
  return world
}
