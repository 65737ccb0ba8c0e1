import type { UiComponent } from '../../src/platform/ui/component'
import { UIEvents } from '../../src/shell/common/ui-events'
import { type Census, leaksIn, takeCensus } from './census'
import type { World } from './world'

/** The screens that may be open before a login. Any other belongs to the last player. */
const AT_LOGIN = /^(Loading|Tovi|Protocol|Compliance|Alert|Waiting|LocalAd|UpdateInfo|Ui)/

/** Milliseconds after a lost line in which the lobby must be back, with the player's balances. */
const WAY_BACK = 20_000

/** Looks for faults in what the app shows and keeps, at any moment and in a quiet hall. Adds them to `faults`. */
export class Inspector {
  private censuses: Census[] = []
  /** The chain of popups that was under way when the hall was last built. The player has left it behind. */
  private brokenOff: unknown = null

  constructor(
    private readonly world: World,
    private readonly faults: string[],
  ) {}

  /** Begins to watch a new run of the app. Call it each time the app has been opened. */
  follow(): void {
    this.censuses = []
    this.world.app.mvc.on(UIEvents.HALL_MAIN_ATTACHED, () => {
      this.brokenOff = this.chain
    })
  }

  /** Checks that no window is open twice, and that nothing of the last player is left on the login page. */
  glance(): void {
    const { world, faults } = this
    const { shown } = world.screen
    const windows = shown.filter((name) => !name.startsWith('Prop'))
    if (new Set(windows).size < windows.length) faults.push(`open twice: ${shown}`)
    if (world.place === 'login' && shown.some((name) => !AT_LOGIN.test(name))) faults.push(`at login: ${shown}`)
  }

  /** Checks the balances and looks for windows, popups and leaks that were left behind. The hall must be quiet. */
  async inspectHall(): Promise<void> {
    const { world, faults } = this
    const { formatMoneyShort } = await import('../../src/framework/core/texts')
    const { mySelf, plazaCtrl, stage } = world.app
    // After a night without a touch the player counts as away, and the app waits for his touch before it logs in again.
    stage.root.emit('touchEnd')
    if (!(await world.clock.reaches(() => plazaCtrl.working, WAY_BACK))) faults.push('the lobby never comes back')
    await world.run(1000)
    const { beans, gold, wealth, tickets } = world.user.profile
    const pills = ['happybean', 'zb'].map((name) => (world.screen.find(name) as UiComponent | null)?.title)
    const shown = `${[mySelf.happybean, mySelf.zb, mySelf.wealth, mySelf.ticket, ...pills]}`
    const held = `${[beans, gold, wealth, tickets, ...[beans, gold].map(formatMoneyShort)]}`
    if (shown !== held) faults.push(`money: the hall shows ${shown} for ${held}`)

    const over = world.screen.shown.filter((name) => !/^(Hall|Mini|AristocratTrumpet)/.test(name))
    if (over.length > 0) faults.push(`stays over the hall: ${over}`)
    const { chain } = this
    // A chain that was broken off isn't a fault: the next chain takes its place.
    if (chain && chain !== this.brokenOff) faults.push(`the popups of ${chain.scene} wait for ${chain.open}`)

    this.censuses.push(await takeCensus(world))
    faults.push(...leaksIn(this.censuses))
  }

  private get chain(): { scene: string; open: string } | null {
    const popups = this.world.app.ServiceCenter.instance.getService('PopupService')
    return popups ? Reflect.get(popups, 'run') : null
  }
}
