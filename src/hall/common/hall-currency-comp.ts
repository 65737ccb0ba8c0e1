import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import { formatMoneyShort } from '../../framework/core/texts'
import { mySelf } from '../../framework/managers/my-self'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { FuiComp } from '../../framework/ui/fui-comp'
import { UpdateDefine } from '../../net/defs/update-define'
import type { Point, Size } from '../../platform/base/geometry'
import type { UiComponent } from '../../platform/ui/component'
import { UiList } from '../../platform/ui/list'
import { GoldBrickMigration } from '../../shell/common/gold-brick-migration'
import { UIEvents } from '../../shell/common/ui-events'

export enum HallCurrencyType {
  happybean = 1,
  zb = 2,
  wealth = 3,
  ticket = 4,
}

/**
 * The balances in the bar. Each is shown by a "pill", a child of the bar's list that is called `name`. `key` is the
 * shop's page for the currency, and `option` the flag of `CurrencyOption` that shows the pill.
 */
const CURRENCIES = [
  { name: 'happybean', key: 'hpbean', option: 'showHappyBean', field: UpdateDefine.USER_FIELD_HAPPYBEAN },
  { name: 'zb', key: 'zb', option: 'showZb', field: UpdateDefine.USER_FIELD_GOLD },
  { name: 'wealth', key: 'wealth', option: 'showWealth', field: UpdateDefine.USER_FIELD_WEALTH },
  { name: 'ticket', key: 'ticket', option: 'showTicket', field: UpdateDefine.USER_FIELD_AWARD_TICKET },
] as const

type Currency = (typeof CURRENCIES)[number]
export type CurrencyKey = Currency['key']
/** For example, `showZb: true` shows the balance of premium coin, and `showZbAdd: false` hides the plus beside it. */
export type CurrencyOption = { [Flag in Currency['option'] | `${Currency['option']}Add`]?: boolean }

/** Milliseconds from the opening of the bar until it updates the balances, because some balances arrive late. */
const SECOND_REFRESH = 3000

/** The bar with the player's balances. A tap on a balance opens its page of the shop. */
export class HallCurrencyComp extends FuiComp {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/common' }]
  static readonly MAIN_PACK = 'common'
  static readonly MAIN_NAME = 'HallCurrencyComp'

  private readonly ui = this.parts({ resources_list: UiList })
  private report: ((key: CurrencyKey) => void) | null = null

  protected override bindUi(): void {
    for (const { name, key } of CURRENCIES) this.pill(name).setClick(() => this.choose(key))
  }

  protected override registEvents(): void {
    this.listen(EVT.UpdatePlazaUser, this.onUpdatePlazaUser)
    for (const event of [UIEvents.HALL_CURRENCY_REFRESH_ALL, 'GameUserUpdate', EVT.RoomInited] as const)
      this.listen(event, this.refreshAll)
  }

  protected override onUiLoad(): void {
    this.refreshAll()
    this.pill('wealth').visible = this.pill('ticket').visible = false
    this.scheduleOnce(SECOND_REFRESH, this.refreshAll)
  }

  refreshAll(): void {
    for (const { name } of CURRENCIES) this.show(name, mySelf[name])
  }

  showOption(options: CurrencyOption): void {
    for (const { name, option } of CURRENCIES) {
      const pill = this.pill(name)
      pill.visible = options[option] === true
      pill.getChild('add_btn')!.visible = options[`${option}Add`] !== false
    }
    if (options.showHappyBean) this.pill('happybean').touchable = options.showHappyBeanAdd === true
  }

  happybean(amount: number): void {
    this.show('happybean', amount)
  }

  logClick(report: (key: CurrencyKey) => void): void {
    this.report = report
  }

  getHappyBeanGlobalPosition(): Point {
    return this.pill('happybean').localToGlobal()
  }
  getHappyBeanBound(): Size {
    return sizeOf(this.pill('happybean'))
  }
  getTicketGlobalPosition(): Point {
    return this.pill('ticket').localToGlobal()
  }
  getTicketBound(): Size {
    return sizeOf(this.pill('ticket'))
  }

  pill(name: Currency['name']): UiComponent {
    return this.ui.resources_list.getChild<UiComponent>(name)!
  }

  private show(name: Currency['name'], amount: number): void {
    this.pill(name).title = formatMoneyShort(amount)
  }

  private choose(key: CurrencyKey): void {
    if (key !== 'ticket') AppEmbedModule.instance.openShop(key)
    this.report?.(key)
  }

  /**
   * Shows changed balances. This must also happen during a game, because premium coin and tickets are reported by the
   * lobby only, and not by the room.
   */
  private onUpdatePlazaUser(fields: number[]): void {
    logger.debug('更新用户数据: ', fields, ...CURRENCIES.map(({ name }) => mySelf[name]))
    for (const { name, field } of CURRENCIES) {
      const isMigrating = name === 'happybean' && GoldBrickMigration.running
      if (fields.includes(field) && !isMigrating) this.show(name, mySelf[name])
    }
  }
}

const sizeOf = ({ width, height }: Size): Size => ({ width, height })
