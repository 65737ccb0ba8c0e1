/*
 * Fills one tab with the prizes from `ExchangeModule` and another with the player's exchange
 * records. A tap on a prize leads from `askFor` through a confirmation to `exchange`, which buys
 * it in the mall. Records are requested only when their tab is opened and `areRecordsStale` is
 * set. A change in the player's balances updates both the purse and the prize cards.
 */
import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import { formatMoney } from '../../framework/core/texts'
import { mySelf } from '../../framework/managers/my-self'
import { MallPriceType, type MallPrototype } from '../../framework/services/mall-prototype'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { askThen, toast, withWaiting } from '../../framework/ui/tell'
import { buyMallItem, mallItem } from '../../hall/common/purchase'
import { packPicture } from '../../hall/services/shop/coin-packs'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { UiList } from '../../platform/ui/list'
import { escapeMarkup } from '../../platform/ui/markup'
import { UiText } from '../../platform/ui/text'
import { MallUtils } from '../../shell/common/mall-utils'
import { UrlJumper } from '../../shell/start/url-jumper'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { ExchangeModule, type SaleRecord } from './exchange-module'

const RECORDS_TAB = 1
/**
 * The index is the record's `exchange_status`, so the order of these texts must not change.
 */
const DELIVERY = ['未发货', '发货中', '发货成功', '发货失败', '审核不通过']

/** Sells prizes for tickets, and lists what the player has chosen and whether it has been sent. */
export class ExchangeMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actExchange')
  static readonly MAIN_PACK = 'actExchange'

  private readonly ui = this.parts({
    list_switch: UiList,
    award_list: UiList,
    wealth_list: UiList,
    btn_ticket: UiButton,
    record_comp: UiComponent,
    'record_comp.record_list': UiList,
    'record_comp.btn_record_help': UiButton,
    'record_comp.empty': UiText,
  })
  /**
   * True at first, after each exchange and after a failed request. `turnTo` loads the records only
   * while this is set, so switching tabs doesn't repeat a request that has succeeded.
   */
  private areRecordsStale = true

  protected override bindUi(): void {
    const { list_switch, wealth_list, btn_ticket, record_comp } = this.ui
    list_switch.selectedIndex = 0
    list_switch.on('itemClick', () => this.turnTo(list_switch.selectedIndex))
    wealth_list.on('itemClick', () => AppEmbedModule.instance.openShop('hpbean'))
    btn_ticket.onClick(() => UrlJumper.jump('qzgame://goto_freewelfare?welfareType=prize'))
    const help = this.ui['record_comp.btn_record_help']
    help.onClick(() => record_comp.setPage('tip', help.selected ? 1 : 0))
  }

  protected override registEvents(): void {
    this.listen(EVT.UpdatePlazaUser, this.showPurse)
  }

  protected override onUiLoad(): void {
    const prizes = ExchangeModule.getShopData()
    this.ui.award_list.fill(prizes, (card, each) => this.fillPrize(card, each))
    this.setPage('prizes', prizes.length > 0 ? 'some' : 'none')
    this.showPurse()
  }

  protected override onDispose(): void {
    // Exchanges in this window spend tickets, so the red dot is worked out again when it closes.
    ExchangeModule.refreshRedTip()
  }

  private showPurse(): void {
    // The order must match the cells of `wealth_list`: coins first, then tickets. A cell beyond
    // these two would show 0.
    const balances = [mySelf.happybean, mySelf.ticket]
    for (const [index, cell] of this.ui.wealth_list.items.entries()) cell.title = formatMoney(balances[index] ?? 0)
    // The red dots on the cards depend on the ticket balance, so the cards are drawn again with
    // the purse.
    this.ui.award_list.refresh()
  }

  private fillPrize(card: UiComponent, prize: MallPrototype): void {
    const [price, priceType] = prize.getPrice()
    const button = card.getChild<UiButton>('btn')!
    card.title = prize.displayName
    card.getChild('loader_icon')!.icon = packPicture(prize.imagePath)
    // The dot marks prizes that cost tickets and that the player can afford now. At a price of 50
    // it shows with 50 tickets, but not with 49.
    card.getChild('redtip')!.visible = priceType === MallPriceType.Ticket && mySelf.ticket >= price
    button.title = String(price)
    button.getChild('loader_price')!.icon = MallUtils.getPriceTypeImg(prize.priceType)
    button.setClick(() => this.askFor(prize))
  }

  private askFor(prize: MallPrototype): void {
    const [price] = prize.getPrice()
    // The name is escaped so that special characters in it aren't read as markup in the question.
    const question = `是否消耗${price}奖券兑换${escapeMarkup(prize.displayName)}?`
    if (mySelf.ticket < price) toast('奖券不足')
    else askThen(question, () => this.exchange(prize), 1)
  }

  private async exchange({ itemId, priceType }: MallPrototype): Promise<void> {
    // The player has been asked whether he wants this prize. If he agrees only after the window has closed, for example
    // after a logout, nothing is bought.
    if (!this.isAlive) return
    const bought = await buyMallItem({
      mallId: itemId,
      priceType,
      syncPkgFlag: true,
      texts: { refused: '兑换失败' },
      scenes: { openScenes: ExchangeModule.fromScene, buyScenes: '兑豪礼' },
      showRewards: { fromScene: '奖券兑换奖励' },
    })
    if (!bought) return
    // This only marks the records. They are requested again the next time the player turns to
    // their tab.
    this.areRecordsStale = true
    // The game can't show every prize as a reward, for example a thing that is sent by post.
    if (bought.rewards.length === 0) toast('兑换成功')
  }

  private turnTo(tab: number): void {
    this.setPage('ctrl_type', tab)
    if (tab === RECORDS_TAB && this.areRecordsStale) this.loadRecords()
  }

  private async loadRecords(): Promise<void> {
    const { 'record_comp.record_list': list, 'record_comp.empty': empty } = this.ui
    // Cleared before the request, so that turning to the tab again while it runs doesn't start
    // another. An exchange that succeeds meanwhile sets the flag again, and the next visit loads
    // the new record.
    this.areRecordsStale = false
    const records = await withWaiting(ExchangeModule.requestRecords()).catch((reason) =>
      logger.warn('[Exchange] 获取兑换记录失败', reason),
    )
    if (!this.isAlive) return
    // After a failed request `records` is undefined. An empty array is truthy, so a player without
    // records isn't taken for a failure.
    if (records) list.fill(records, fillRecord)
    else {
      // Lets the next visit to the tab try again.
      this.areRecordsStale = true
      toast('记录加载失败，请稍后重试')
    }
    empty.text = records ? '暂无兑换记录' : '记录加载失败'
    // A failed request leaves earlier rows in the list, so the text appears only if there are no
    // rows to show.
    empty.visible = list.numItems === 0
  }
}

/**
 * A record without a status gets -1, which has no entry in `DELIVERY` and so shows the error text,
 * as would 5. Status 2 shows "发货成功". The name stays empty if the mall no longer has the item.
 */
function fillRecord(row: UiComponent, { mall_item_id, sale_time = '', exchange_status = -1 }: SaleRecord): void {
  row.setText('txt_name', mallItem(mall_item_id)?.displayName ?? '')
  row.setText('txt_time', sale_time)
  row.setText('txt_examine', DELIVERY[exchange_status] ?? '发生错误')
}
