import type { UiComponent } from '../../src/platform/ui/component'
import { UIEvents } from '../../src/shell/common/ui-events'
import { type Census, leaksIn, takeCensus } from './census'
import type { World } from './world'

/** Anything else there is the last player's. */
const AT_LOGIN = /^(Loading|Tovi|Protocol|Compliance|Alert|Waiting|LocalAd|UpdateInfo|Ui)/

/** The lobby is back by then after a lost line, and its money with it. */
const WAY_BACK = 20_000

/** Looks over the player's shoulder, and notes what must never be. */
export class Inspector {
  private hours: Census[] = []
  private brokenOff: unknown = null

  constructor(
    private readonly world: World,
    private readonly faults: string[],
  ) {}

  /** The app has been opened anew. */
  follow(): void {
    this.hours = []
    this.world.app.mvc.on(UIEvents.HALL_MAIN_ATTACHED, () => {
      this.brokenOff = this.chain
    })
  }

  /** What holds at any moment. */
  glance(): void {
    const { world, faults } = this
    const { shown } = world.screen
    const windows = shown.filter((name) => !name.startsWith('Prop'))
    if (new Set(windows).size < windows.length) faults.push(`open twice: ${shown}`)
    if (world.place === 'login' && shown.some((name) => !AT_LOGIN.test(name))) faults.push(`at login: ${shown}`)
  }

  /** What holds in a quiet hall. */
  async inspectHall(): Promise<void> {
    const { world, faults } = this
    const { formatMoneyShort } = await import('../../src/framework/core/texts')
    const { mySelf, plazaCtrl } = world.app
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
    // One that was broken off by a change of scenes gives way to the next.
    if (chain && chain !== this.brokenOff) faults.push(`the popups of ${chain.scene} wait for ${chain.open}`)

    this.hours.push(await takeCensus(world))
    faults.push(...leaksIn(this.hours))
  }

  private get chain(): { scene: string; open: string } | null {
    const popups = this.world.app.ServiceCenter.instance.getService('PopupService')
    return popups ? Reflect.get(popups, 'run') : null
  }
}
