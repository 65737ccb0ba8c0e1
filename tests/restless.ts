import { makeRegular } from '../server/content/players'
import { seeded } from '../src/platform/base/random'
import type { UiComponent } from '../src/platform/ui/component'
import { dayStart } from '../src/sdk/http/calendar'
import { UIEvents } from '../src/shell/common/ui-events'
import { type Census, leaksIn, takeCensus } from './census'
import { Finger, type Target } from './finger'
import { Ledger } from './ledger'
import { Trouble } from './trouble'
import { World } from './world'

/** An evening has so many bouts of so many moves. After each the faults end, and he calms down. */
const BOUTS = 5
const MOVES = 80
/** The share of moves before which he loads the page anew. */
const RELOADS = 0.001

/** Milliseconds in which a calm player gets to the hall, with a hand to finish on the way. */
const WAY_HOME = 400_000
/** For so long nothing may come up before the hall counts as quiet. */
const QUIET = 5000
/** A wait that nothing has ended by then, with all in order again, never ends. */
const PATIENCE = 45_000
const LOCKOUT = 600_000

/** A newcomer and a regular. */
const ROADS = [{ phone: '13800000001' }, { phone: '13800000002' }]
const PURSES = [0, 900, 15_000, 15_000, 60_000, 400_000, 90_000_000]
const WINDOWS = [
  [1364, 768],
  [2048, 768],
  [1024, 768],
  [667, 375],
  [390, 844],
] as const

/** What a calm player presses, the likeliest first. */
const WAYS_OUT = [
  /^(btn_([cC]lose|back|return|Exit)|(close|back)_btn|Close|closeButton|exit)$/,
  /cancel|cancle|btn_ok/i,
]

/** Anything else there is the last player's. */
const AT_LOGIN = /^(Loading|Tovi|Protocol|Compliance|Alert|Waiting|Ui)/
const INTO_A_GAME = /GameEntryComp.btn_game_\d:|GameRoom|fast_start|btn_go\b|开局|前往/

/** One who touches whatever he sees, on a phone and a network that fail. The seed decides everything. */
export class Evening {
  readonly world: World
  readonly finger: Finger
  readonly ledger: Ledger
  readonly faults: string[] = []
  readonly counts = { touches: 0, faults: 0, hands: 0 }
  private readonly chance: () => number
  /** He hasn't come to play. */
  private readonly isBrowsing: boolean
  private readonly touches = new Map<string, number>()
  private hours: Census[] = []
  private hasLostDownloads = false
  private brokenOff: unknown = null

  constructor(seed: number) {
    this.chance = seeded(seed * 104729)
    this.isBrowsing = seed % 3 > 0
    this.world = new World(seed)
    this.finger = new Finger(this.world, this.chance)
    this.ledger = new Ledger(this.world)
  }

  /** Ends with the first bout in which something has gone wrong. */
  async spend(): Promise<void> {
    const { world, ledger, faults, chance } = this
    this.openAccounts()
    world.offerPopups()
    world.network.delay = this.pick([1, 30, 150])
    if (chance() < 0.15) await world.useMiniBuild()
    this.slowDownloads(this.pick([0, 150, 1500]))
    await this.open()
    const trouble = new Trouble(world, chance)
    const troubles = this.pick([0, 0.03, 0.1])

    for (let bout = 0; bout < BOUTS && faults.length === 0; bout++) {
      const before = trouble.count
      for (let move = 0; move < MOVES; move++) {
        await this.move()
        if (chance() < troubles) this.note(trouble.strike())
        ledger.audit()
      }
      trouble.end()
      // A line that has swallowed or changed a message doesn't last in life.
      if (trouble.count > before) world.network.cut()
      this.note('[all is well]')
      if (await this.calmDown()) await this.inspectHall()
      else faults.push(`no way to the hall: ${world.place}, ${world.screen.shown}`)
      ledger.audit()
      faults.push(
        ...ledger.faults,
        ...world.errors.filter((error) => !(this.hasLostDownloads && error.includes('is not loaded'))),
        ...world.slips,
      )
      faults.push(...this.finger.nonsense)
      if (chance() < 0.25) this.goBroke()
      if (trouble.count === 0) faults.push(...world.server.complaints)
    }
    this.counts.faults = trouble.count
    this.counts.hands += world.table.ends.length
  }

  /** Screens come late, and without a network not at all. */
  private slowDownloads(longest: number): void {
    const { world } = this
    world.download = () =>
      new Promise((arrive, fail) => {
        const isLost = world.app?.host.network === 'none' && !this.isLoggingIn
        const { app } = world
        this.hasLostDownloads ||= isLost
        const end = () => world.app === app && (isLost ? fail(new Error('it is not loaded')) : arrive())
        world.clock.setTimeout(end, Math.floor(this.chance() ** 3 * longest))
      })
  }

  private openAccounts(): void {
    const { backend } = this.world.server
    for (const [index, { phone }] of ROADS.entries()) {
      const account = backend.accounts.create({}, phone)
      if (index > 0) makeRegular(account, this.world.clock.now())
      Object.assign(account.user.profile, { beans: this.pick(PURSES), gold: this.pick([0, 6, 5000]) })
      account.user.bank.beans = this.pick([0, 0, 500_000])
      this.ledger.open(account)
    }
    this.world.player.road = this.pick(ROADS)
  }

  /** Gifts make everybody rich within minutes, and some screens are only for the poor. */
  private goBroke(): void {
    const account = this.world.server.backend.accounts.get(this.world.app.late.mySelf.UID)
    account?.user.change({ beans: this.pick([0, 900, 4000]) })
    if (account) this.ledger.open(account)
  }

  private async open(): Promise<void> {
    const { world } = this
    this.counts.hands += world.table?.ends.length ?? 0
    await world.open()
    world.welcomeNewcomers()
    this.hours = []
    world.app.mvc.on(UIEvents.HALL_MAIN_ATTACHED, () => {
      this.brokenOff = this.chain
    })
  }

  // Restless

  private async move(): Promise<void> {
    const { world, chance } = this
    if (world.isClosed || chance() < RELOADS) await this.open()
    const { page, shown } = world.screen
    const windows = shown.filter((name) => !name.startsWith('Prop'))
    if (new Set(windows).size < windows.length) this.faults.push(`open twice: ${shown}`)
    if (world.place === 'login' && shown.some((name) => !AT_LOGIN.test(name))) this.faults.push(`at login: ${shown}`)
    this.ledger.touched(world.app.late.mySelf.UID)
    if (chance() < 0.07) this.fidget()
    else if (page?.url.includes('/till') && chance() < 0.7) this.pay(page)
    else if (this.isLoggingIn && chance() < 0.7) await this.logIn()
    else if (world.place === 'table' && chance() < 0.6) await this.play()
    else await this.touch()
    await world.run(this.pick([0, 50, 300, 300, 600, 600, 1200, 2500]))
  }

  private fidget(): void {
    const { app, clock, player } = this.world
    const back = () => app.stage.emit('key', 'Escape')
    const deeds: Record<string, () => void> = {
      back,
      resize: () => app.stage.setWindow(...this.pick<readonly [number, number]>(WINDOWS)),
      glance: () => {
        app.host.setShown(false)
        clock.setTimeout(() => app.host.setShown(true), this.pick([100, 3000, 20000]))
      },
      midnight: () => clock.skip(Math.max(0, dayStart(clock.now(), 1) - 2000 - clock.now())),
      account: () => {
        player.road = this.pick(ROADS)
        if (this.world.place === 'hall') app.AppManager.instance.logout()
      },
    }
    const deed = this.pick(['back', 'back', 'back', 'resize', 'glance', ...Object.keys(deeds)])
    this.note(`(${deed})`)
    deeds[deed]!()
  }

  private pay(page: NonNullable<World['screen']['page']>): void {
    this.note('(pay)')
    this.ledger.payAtTill(page.url)
    if (this.chance() < 0.8) page.goTo('qzgame://paySuccessed')
  }

  private async play(): Promise<void> {
    for (let turn = 0; turn < 4; turn++) {
      this.world.table.act()
      await this.world.run(400)
    }
  }

  private async touch(): Promise<void> {
    const { world, finger, chance } = this
    const target = this.leastTouched(finger.targets())
    if (!target) return
    const how = target.node.visual?.kind === 'input' ? 'type' : this.pick(['tap', 'tap', 'tap', 'tap', 'twice', 'drag'])
    this.note(`${how} ${target.key}`)
    this.counts.touches++
    if (how === 'type')
      return finger.type(
        target,
        ROADS.flatMap(({ phone }) => [phone, world.server.lastCode(phone)]),
      )
    if (how === 'drag') return finger.drag(target)
    finger.tap(target)
    if (how === 'tap') return
    await world.run(chance() * 200)
    finger.tap(target)
  }

  /** What is new draws him, and he leaves a screen only when little of that is left. */
  private leastTouched(targets: readonly Target[]): Target | undefined {
    const alike = new Map<string, Target[]>()
    for (const target of targets) alike.set(target.key, [...(alike.get(target.key) ?? []), target])
    const lots = [...alike].map(([key, [first]]) => {
      const isDull = WAYS_OUT[0]!.test(first!.node.name) || (this.isBrowsing && INTO_A_GAME.test(key))
      const wish = isDull ? 0.05 : 1 / (1 + (this.touches.get(key) ?? 0)) ** 3
      return { key, lot: -Math.log(1 - this.chance()) / wish }
    })
    const key = lots.sort((a, b) => a.lot - b.lot)[0]?.key
    if (key === undefined) return undefined
    this.touches.set(key, (this.touches.get(key) ?? 0) + 1)
    return this.pick(alike.get(key)!)
  }

  // Calm

  private get isLoggingIn(): boolean {
    return ['loading', 'login'].includes(this.world.place)
  }

  /** False where he knows no answer. */
  private async logIn(): Promise<boolean> {
    const { player } = this.world
    const steps = player.trail.length
    // His usual button may lie under something that the restless finger has opened.
    await player.act().catch((error) => {
      if (!/can't be touched|Nothing to|There is no/.test(String(error))) throw error
    })
    return player.trail.length > steps
  }

  /** Whether he has got to a hall in which nothing lies open, by what he can see and press. */
  private async calmDown(): Promise<boolean> {
    const { world, finger } = this
    // Wrong codes have locked his phone out for a while.
    if (this.isLoggingIn) world.clock.skip(LOCKOUT)
    const end = world.clock.now() + WAY_HOME
    let [busyAt, freeAt] = [world.clock.now(), world.clock.now()]
    while (world.clock.now() < end) {
      if (world.isClosed) await this.open()
      this.ledger.touched(world.app.late.mySelf.UID)
      const targets = finger.targets()
      const way = WAYS_OUT.map((name) => targets.findLast(({ node }) => name.test(node.name))).find(Boolean)
      const isHome = world.place === 'hall' && !way && targets.some(({ screen }) => /^Hall.*(Top|Bottom)/.test(screen))
      const isWaiting =
        !world.screen.page && /^(Waiting|ToviLoading|ResLoading)Comp$/.test(world.screen.shown.at(-1) ?? '')
      if (!isWaiting) freeAt = world.clock.now()
      if (world.clock.now() - freeAt > PATIENCE) return false
      if (isWaiting) busyAt = world.clock.now()
      else if (!isHome) {
        await this.stepHome(targets, way)
        busyAt = world.clock.now()
      } else if (world.clock.now() - busyAt > QUIET) return true
      await world.run(700)
    }
    return false
  }

  private async stepHome(targets: readonly Target[], way: Target | undefined): Promise<void> {
    const { world, chance } = this
    const named = (name: string) => targets.findLast(({ node }) => node.name === name)
    if (this.isLoggingIn && ((await this.logIn()) || chance() < 0.8)) return
    const isPlaying = world.place === 'table' && named('btn_menu') && !way && chance() < 0.8
    if (isPlaying) return this.play()
    const usual = chance() < 0.9 && (named('btn_agree') ?? way ?? named('btn_menu'))
    const target = usual || this.leastTouched(targets)
    if (!target) return
    this.note(`calmly ${target.key}`)
    this.finger.tap(target)
  }

  private async inspectHall(): Promise<void> {
    const { world, faults } = this
    const { formatMoneyShort } = await import('../src/framework/core/texts')
    const { mySelf } = world.app.late
    const { beans, gold, wealth, tickets } = world.user.profile
    const pills = ['happybean', 'zb'].map((name) => (world.screen.find(name) as UiComponent | null)?.title)
    const shown = `${[mySelf.happybean, mySelf.zb, mySelf.wealth, mySelf.ticket, ...pills]}`
    const held = `${[beans, gold, wealth, tickets, ...[beans, gold].map(formatMoneyShort)]}`
    if (shown !== held) faults.push(`money: the hall shows ${shown} for ${held}`)

    const over = world.screen.shown.filter((name) => !/^(Hall|Mini|Trumpet)/.test(name))
    if (over.length > 0) faults.push(`stays over the hall: ${over}`)
    const { chain } = this
    // One that was broken off by a change of scenes gives way to the next.
    if (chain && chain !== this.brokenOff) faults.push(`the popups of ${chain.scene} wait for ${chain.open}`)

    this.hours.push(await takeCensus(world))
    faults.push(...leaksIn(this.hours))
  }

  private get chain(): { scene: string; open: string } | null {
    const popups = this.world.app.ServiceCenter.instance.getService('PopupService')
    return popups ? Reflect.get(popups, 'run') : null
  }

  private note(deed: string): void {
    this.world.player.trail.push(deed)
  }

  private pick = <T>(choices: readonly T[]): T => choices[Math.floor(this.chance() * choices.length)]!
}
