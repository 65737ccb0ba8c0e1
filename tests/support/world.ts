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
import { type Credentials, Player } from './player'
import { Screen } from './screen'
import { Table } from './table'

const SETTINGS = 'config/appStatic.json'

/** Milliseconds that the app may take to handle one message from a server. */
const TICK = 32

/** Milliseconds that each step takes at tables and in rooms. The app can handle all earlier messages in that time. */
const TABLE_PACE = { deal: 1000, exchange: 500, think: 300, hesitate: 100 }
const ROOM_PACE = { view: 300, match: 500, robot: 1000, friends: 500 }

export type Place = 'loading' | 'login' | 'hall' | 'entering' | 'table'

/** The clock of one run of the app. Once `isOver` is set, no time-out or frame of that run is called any more. */
class AppTime implements ClockSource {
  isOver = false
  /** Real time, in milliseconds, that the run's time-outs and frames have taken. */
  spent = 0
  /** The length in milliseconds of each time-out that hasn't run yet, by its id. */
  readonly timeOuts = new Map<number, number>()
  /** How far the player has set the device's clock, in milliseconds. `gained` is the sum of all steps forward. */
  private set = 0
  private gained = 0

  constructor(
    private readonly clock: HandClock,
    /** Called when a module is loaded. Returns a promise that delays its arrival, or undefined. */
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

  /**
   * Sets the device's clock. A step forward also moves `now`, because a page can't tell it from a device that has
   * slept.
   */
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

/** The whole app on a device in memory, with its servers and the network between them, on one clock and one seed. */
export class World {
  readonly clock = new HandClock()
  readonly network = new MemoryNetwork()
  readonly device = new MemoryDevice()
  readonly server: MemoryBackend
  /** The last 100 lines that the app wrote to the console. */
  readonly log: string[] = []
  /** Errors in the app that nobody caught. They fail the test. */
  readonly errors: string[] = []
  /** Every `TypeError` that the app has caught and only logged. Each is a mistake in its code all the same. */
  readonly slips: string[] = []
  /** Called with every table that the servers set up. */
  onTable: ((table: CardTable) => void) | null = null
  /** Decides what happens to each passage on the network. With null everything arrives. */
  trouble: ((passage: Passage) => Fate) | null = null
  /**
   * Called when the app loads a module of its code or data, which arrives when the promise resolves. With null it
   * arrives at once.
   */
  download: (() => Promise<void>) | null = null
  app!: App
  screen!: Screen
  table!: Table

  readonly player = new Player(this, { phone: '13800000001' })

  private host: MemoryHost | null = null
  private readonly tables: CardTable[] = []
  private time: AppTime | null = null
  /** The time by which the app will have handled all that was sent to it. */
  private handledAt = 0
  /** The last `GameStateCode` that the app has sent. */
  private scene = 0
  private isMini = false
  /** `trouble` has replaced the bytes of some message. */
  private isTampered = false

  constructor(readonly seed = 1) {
    const { clock, network } = this
    useClock(clock)
    mustStayEmpty(this.errors)
    network.decideFate = (passage) => {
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

  /** Lets the hall open its chain of popups, which worlds leave out by default. Call it before any time has passed. */
  offerPopups(): void {
    this.server.backend.publish({ popups: true })
  }

  /**
   * Lets the hall show a new player the gifts of his first login, which lead him into a game. Worlds leave this out by
   * default. Call it before the first login.
   */
  welcomeNewcomers(): void {
    this.app.ShareDataMgr.instance.bShowFirstLoginRewards = false
  }

  /** Runs the mini-game instead of the app. Call it before any time has passed. */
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

  /**
   * Notes an error when the app reads past the end of a message. The app tolerates short messages, but our back end
   * sends none, so the app must have read a message wrongly.
   */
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

  /** Real time, in milliseconds, that the machine has worked for the app since it was opened. */
  get appTime(): number {
    return this.time?.spent ?? 0
  }

  /** The lengths in milliseconds of all time-outs that the app still waits for. */
  get timeOuts(): number[] {
    return [...(this.time?.timeOuts.values() ?? [])]
  }

  run = (ms = 1000): Promise<void> => this.clock.run(ms)

  /** Sets the device's clock forward by `by` milliseconds, or back when `by` is negative. */
  setDate = (by: number): void => this.time?.setDate(by)

  /** Touches the screen without pressing anything, so that the app knows that the player is there. */
  touch(): void {
    const { input } = this.app
    input.touchBegin(1, 1, 1)
    input.touchCancel(1)
  }

  /** Lets the device sleep until `time`. Then the player wakes it and returns to the hall. */
  async sleepUntil(time: number): Promise<void> {
    this.clock.skip(time - this.clock.now())
    this.touch()
    await this.run(3000)
    await this.login()
  }

  /** Whether the app has closed itself or asked for a restart. */
  get isClosed(): boolean {
    return this.host?.state !== 'running'
  }

  /** Where the player is, whatever windows lie over that place. */
  get place(): Place {
    if (this.screen.find('btn_login')) return 'login'
    const { holdsRoom } = this.app.logic
    // The code is 3 (`Wait`) from the moment when the player enters a room. After a failed entry it stays 3, although
    // the player is in the hall again.
    return (['loading', 'hall', 'table', holdsRoom ? 'entering' : 'hall', 'table'] as const)[this.scene]!
  }

  private hear(words: unknown[]): void {
    for (const word of words) if (word instanceof TypeError) this.slips.push(`${words[0]}: ${word.stack}`)
    this.log.push(words.map(String).join(' '))
    if (this.log.length > 100) this.log.shift()
  }

  /** Describes a run that went wrong: what is shown, errors, the player's last steps and the last lines of the log. */
  describe(): string {
    const { screen, errors, log, player } = this
    return [
      `seed ${this.seed}: ${screen.shown} ${screen.message}`,
      ...errors,
      player.trail.slice(-20).join(' | '),
      ...log.slice(-20),
    ].join('\n')
  }

  /** Waits until the app has handled all messages that are under way, and their answers. */
  async settle(): Promise<void> {
    const { clock } = this
    this.handledAt = Math.max(this.handledAt, clock.now() + TICK)
    await clock.until(() => clock.now() > this.handledAt + TICK, 20000)
  }

  // The player

  get user(): User {
    return this.server.user(this.app.mySelf.UID)
  }

  /** Logs in and answers whatever is asked on the way to the hall. */
  async login(credentials: Credentials = this.player.credentials): Promise<void> {
    this.player.credentials = credentials
    await this.player.reach('hall')
    await this.settle()
  }

  async logout(): Promise<void> {
    this.app.AppManager.instance.logout()
    await this.clock.until(() => this.place === 'login')
  }

  async enterRoom(roomId: number): Promise<void> {
    this.app.plazaCtrl.enterRoom(roomId, 218, '房间列表')
    await this.player.reach('table')
    await this.settle()
  }

  /** The server's table at which the player sits. */
  tableOf(userId: number): CardTable | undefined {
    return this.tables.findLast(({ host }) => [0, 1, 2, 3].some((chair) => host.seat(chair)?.user.id === userId))
  }
}

export async function openWorld(seed?: number): Promise<World> {
  const world = new World(seed)
  await world.open()
  return world
}
