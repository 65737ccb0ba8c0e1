import type { Finger, Target } from './finger'
import type { World } from './world'

/** Milliseconds in which the player must reach the hall, even if he has to finish a hand on the way. */
const WAY_HOME = 400_000
/** Milliseconds without a new window after which the hall counts as quiet. */
const QUIET = 5000
/**
 * Milliseconds after which a wait counts as endless. All faults are over then, so the app must end its waits without
 * the player's help.
 */
const PATIENCE = 45_000
/** Milliseconds for which the server takes no code after too many wrong ones. */
const LOCKOUT = 600_000

/** Names of the buttons that lead out of a window, the surest first. */
const WAYS_OUT = [
  /^(btn_([cC]lose|back|return|Exit)|(close|back)_btn|Close|closeButton|exit)$/,
  /cancel|cancle|btn_ok/i,
] as const

export const isWayOut = ({ node }: Target): boolean => WAYS_OUT[0].test(node.name)

/** The restless player when he is calm. He then does what the screen asks of him. */
export class Calm {
  constructor(
    private readonly world: World,
    private readonly finger: Finger,
    private readonly chance: () => number,
    /** Called before each step of the player. */
    private readonly look: () => Promise<void>,
  ) {}

  get isLoggingIn(): boolean {
    return ['loading', 'login'].includes(this.world.place)
  }

  /** Does the next step of a login. False when the player doesn't know what to do. */
  async logIn(): Promise<boolean> {
    const { player } = this.world
    const steps = player.trail.length
    // Ignore a button that can't be pressed: it may lie under a window that the restless player has opened.
    await player.act().catch((error) => {
      if (!/can't be touched|Nothing to|There is no/.test(String(error))) throw error
    })
    return player.trail.length > steps
  }

  async play(): Promise<void> {
    for (let turn = 0; turn < 4; turn++) {
      this.world.table.act()
      await this.world.run(400)
    }
  }

  /**
   * Leads the player to the hall and closes all that lies open there, only by buttons that he can see. False if that
   * fails.
   */
  async goHome(): Promise<boolean> {
    const { world, finger } = this
    if (this.isLoggingIn) {
      world.clock.skip(LOCKOUT)
      world.touch()
    }
    const end = world.clock.now() + WAY_HOME
    let [busyAt, freeAt] = [world.clock.now(), world.clock.now()]
    while (world.clock.now() < end) {
      await this.look()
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
    const target = usual || this.finger.choose(targets, isWayOut)
    if (!target) return
    world.player.trail.push(`calmly ${target.key}`)
    this.finger.tap(target)
  }
}
