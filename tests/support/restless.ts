import type { Account } from '../../server/accounts'
import { makeRegular } from '../../server/content/players'
import { seeded } from '../../src/platform/base/random'
import { dayStart } from '../../src/sdk/http/calendar'
import { Calm, isWayOut } from './calm'
import { circumstances } from './circumstances'
import { Finger } from './finger'
import { Inspector } from './inspector'
import { Ledger } from './ledger'
import { Operator } from './operator'
import { Trouble } from './trouble'
import { World } from './world'

/**
 * An evening has `BOUTS` bouts, each of `MOVES` moves. After each bout the faults end, and the player must get back to
 * the hall.
 */
const BOUTS = 5
const MOVES = 80
/** The share of moves before which the player opens the app anew. */
const RELOADS = 0.001
/** How likely each of the `circumstances` is in an evening. */
const UNUSUAL = 0.25

/** The logins of a newcomer and of a regular player. */
const LOGINS = [{ phone: '13800000001' }, { phone: '13800000002' }]
const PURSES = [0, 900, 15_000, 15_000, 60_000, 400_000, 90_000_000]
const WINDOWS = [
  [1364, 768],
  [2048, 768],
  [1024, 768],
  [667, 375],
  [390, 844],
] as const

/** The errors of a screen whose download was lost. They are expected, but the player must get on all the same. */
const MISSING = /is not loaded|No UI component/
const INTO_A_GAME = /GameEntryComp.btn_game_\d:|GameRoom|fast_start|btn_go\b|开局|前往/

/**
 * An evening of a restless player, who touches whatever he sees while his phone and the network fail. The seed decides
 * everything.
 */
export class Evening {
  readonly world: World
  readonly finger: Finger
  readonly ledger: Ledger
  readonly faults: string[] = []
  readonly circumstances: string[] = []
  readonly counts = { touches: 0, faults: 0, hands: 0 }
  private readonly chance: () => number
  /** The player mostly avoids the buttons that lead into a game, to see more of the hall. */
  private readonly isBrowsing: boolean
  private readonly operator: Operator
  private readonly inspector: Inspector
  private readonly calm: Calm
  private readonly beforeMoves: (() => void)[] = []
  private hasLostDownloads = false

  constructor(seed: number) {
    this.chance = seeded(seed * 104729)
    this.isBrowsing = seed % 3 > 0
    this.world = new World(seed)
    this.finger = new Finger(this.world, this.chance)
    this.ledger = new Ledger(this.world)
    this.operator = new Operator(this.world)
    this.inspector = new Inspector(this.world, this.faults)
    this.calm = new Calm(this.world, this.finger, this.chance, () => this.look())
  }

  /** Plays the evening. It ends early after a bout in which something has gone wrong. */
  async spend(): Promise<void> {
    const { world, ledger, faults, chance } = this
    world.offerPopups()
    await this.arrange(this.openAccounts())
    world.network.delay = this.pick([1, 30, 150])
    this.slowDownloads(this.pick([0, 150, 1500]))
    await this.open()
    const trouble = new Trouble(world, chance)
    this.breakAnswersOff()
    const troubles = this.pick([0, 0.03, 0.1])

    for (let bout = 0; bout < BOUTS && faults.length === 0; bout++) {
      const before = trouble.count
      for (let move = 0; move < MOVES; move++) {
        await this.move()
        if (chance() < troubles) this.note(trouble.strike())
        ledger.audit()
      }
      trouble.end()
      // Cut the lines, because a real line that has lost or changed a message doesn't go on.
      if (trouble.count > before) world.network.cut()
      this.note('[all is well]')
      if (await this.calm.goHome()) await this.inspector.inspectHall()
      else faults.push(`no way to the hall: ${world.place}, ${world.screen.shown}`)
      ledger.audit()
      const errors = world.errors.splice(0).filter((error) => !(this.hasLostDownloads && MISSING.test(error)))
      faults.push(...errors, ...world.slips, ...ledger.faults, ...this.finger.nonsense)
      if (chance() < 0.25) this.goBroke()
      if (trouble.count === 0) faults.push(...world.server.complaints)
    }
    this.counts.faults = trouble.count
    this.counts.hands += world.table.ends.length
  }

  /**
   * Cuts each damaged answer to a web call in half, so that the app can't read it. With only one changed letter it
   * could still be valid JSON with other keys, which no real line causes.
   */
  private breakAnswersOff(): void {
    const { world } = this
    const { trouble } = world
    world.trouble = (passage) => {
      const fate = trouble?.(passage)
      return passage.kind === 'reply' && fate instanceof Uint8Array ? passage.data.slice(0, fate.length >> 1) : fate
    }
  }

  /** Makes all code and data of the app arrive late, and fail without a network. */
  private slowDownloads(longest: number): void {
    const { world } = this
    world.download = () =>
      new Promise((arrive, fail) => {
        const isLost = world.app?.host.network === 'none' && !this.calm.isLoggingIn
        const { app } = world
        this.hasLostDownloads ||= isLost
        const end = () => world.app === app && (isLost ? fail(new Error('it is not loaded')) : arrive())
        world.clock.setTimeout(end, Math.floor(this.chance() ** 3 * longest))
      })
  }

  private async arrange(accounts: Account[]): Promise<void> {
    const { world, ledger, operator, chance, beforeMoves } = this
    for (const [name, arrange] of Object.entries(circumstances)) {
      if (chance() >= UNUSUAL) continue
      this.circumstances.push(name)
      await arrange({ world, ledger, operator, accounts, chance, beforeMoves })
    }
  }

  private openAccounts(): Account[] {
    const { backend } = this.world.server
    this.world.player.credentials = this.pick(LOGINS)
    return LOGINS.map(({ phone }, index) => {
      const account = backend.accounts.create({}, phone)
      if (index > 0) makeRegular(account, this.world.clock.now())
      Object.assign(account.user.profile, { beans: this.pick(PURSES), gold: this.pick([0, 6, 5000]) })
      account.user.bank.beans = this.pick([0, 0, 500_000])
      this.ledger.open(account)
      return account
    })
  }

  /**
   * Takes away the player's coins. Gifts make everybody rich within minutes, and some screens are only for the poor.
   */
  private goBroke(): void {
    const account = this.world.server.backend.accounts.get(this.world.app.mySelf.UID)
    account?.user.change({ beans: this.pick([0, 900, 4000]) })
    if (account) this.ledger.open(account)
  }

  private async open(): Promise<void> {
    const { world } = this
    this.counts.hands += world.table?.ends.length ?? 0
    await world.open()
    world.welcomeNewcomers()
    this.inspector.follow()
    this.operator.followLinks()
  }

  /** Called before each move. Opens the app again if it has closed itself. */
  private async look(): Promise<void> {
    if (this.world.isClosed) await this.open()
    this.ledger.touched(this.world.app.mySelf.UID)
  }

  private async move(): Promise<void> {
    const { world, chance } = this
    if (chance() < RELOADS) await this.open()
    await this.look()
    for (const happen of this.beforeMoves) happen()
    const { page } = world.screen
    this.inspector.glance()
    if (chance() < 0.07) await this.fidget()
    else if (page?.url.includes('/till') && chance() < 0.7) this.pay(page)
    else if (this.calm.isLoggingIn && chance() < 0.7) await this.calm.logIn()
    else if (world.place === 'table' && chance() < 0.6) await this.calm.play()
    else await this.touch()
    await world.run(this.pick([0, 50, 300, 300, 600, 600, 1200, 2500]))
  }

  private async fidget(): Promise<void> {
    const { app, clock, player } = this.world
    const back = () => app.stage.emit('key', 'Escape')
    const deeds: Record<string, () => unknown> = {
      back,
      doze: () => this.world.run(20_000),
      resize: () => app.stage.setWindow(...this.pick<readonly [number, number]>(WINDOWS)),
      glance: () => {
        app.host.setShown(false)
        clock.setTimeout(() => app.host.setShown(true), this.pick([100, 3000, 20000]))
      },
      midnight: () => clock.skip(Math.max(0, dayStart(clock.now(), 1) + this.pick([-2000, 60_000]) - clock.now())),
      account: () => {
        player.credentials = this.pick(LOGINS)
        if (this.world.place === 'hall') app.AppManager.instance.logout()
      },
    }
    const deed = this.pick(['back', 'back', 'back', 'resize', 'glance', ...Object.keys(deeds)])
    this.note(`(${deed})`)
    await deeds[deed]!()
  }

  private pay(page: NonNullable<World['screen']['page']>): void {
    this.note('(pay)')
    this.ledger.payAtTill(page.url)
    if (this.operator.reports && this.chance() < 0.8) page.goTo('qzgame://paySuccessed')
    else if (this.chance() < 0.5) page.close()
  }

  private async touch(): Promise<void> {
    const { world, finger, chance } = this
    const target = finger.choose(
      finger.targets(),
      (each) => isWayOut(each) || (this.isBrowsing && INTO_A_GAME.test(each.key)),
    )
    if (!target) return
    const how = target.node.visual?.kind === 'input' ? 'type' : this.pick(['tap', 'tap', 'tap', 'tap', 'twice', 'drag'])
    this.note(`${how} ${target.key}`)
    this.counts.touches++
    const known = LOGINS.flatMap(({ phone }) => [phone, world.server.lastCode(phone)])
    if (how === 'type') return finger.type(target, known)
    if (how === 'drag') return finger.drag(target)
    finger.tap(target)
    if (how === 'tap') return
    await world.run(chance() * 400)
    finger.tap(target)
  }

  private note(deed: string): void {
    this.world.player.trail.push(deed)
  }

  private pick = <T>(choices: readonly T[]): T => choices[Math.floor(this.chance() * choices.length)]!
}
