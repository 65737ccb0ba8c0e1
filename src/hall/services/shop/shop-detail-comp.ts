/*
 * Fills a window for one mall item at a time and keeps the chosen number within what may still be
 * bought. `showDetail` has to come first: it stores the item, and until then `showCount` and `buy`
 * have no effect. Taps on the plus and minus buttons, `UpdatePlazaUser` events and the end of a
 * purchase all lead to `showCount`, which reads the item's limits and the player's balance anew
 * and draws number, price and buttons from them.
 */
import { EVT } from '../../../framework/core/evt'
import { mySelf } from '../../../framework/managers/my-self'
import { MallPriceType, type MallPrototype } from '../../../framework/services/mall-prototype'
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import type { ItemPrototype } from '../../../net/lobby/model/prototypes'
import { UiButton } from '../../../platform/ui/button'
import { UiLoader } from '../../../platform/ui/loader'
import { MallUtils } from '../../../shell/common/mall-utils'
import { REWARD_PACKS } from '../../common/reward-packs'
import { CfgDressup } from '../dress-up/cfg-dressup'
import { DressupMgr } from '../dress-up/dressup-mgr'
import { buyGoods, countersOf } from './buy-goods'

const MOST = 99

/**
 * The field of `mySelf` that holds the balance for a price type. A type without an entry counts as
 * a balance of 0 in `showCount`, so only a total of 0 is then within reach.
 */
const BALANCES: { [Type in MallPriceType]?: 'zb' | 'wealth' | 'happybean' | 'ticket' } = {
  [MallPriceType.ZB]: 'zb',
  [MallPriceType.Wealth]: 'wealth',
  [MallPriceType.Hpbean]: 'happybean',
  [MallPriceType.Ticket]: 'ticket',
}

/** The window with the details of one mall item, where the player chooses how many he buys. */
export class ShopDetailComp extends FuiWinComp {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/shop' }, ...REWARD_PACKS]
  static readonly MAIN_PACK = 'shop'
  static readonly MAIN_NAME = 'ShopDetailComp'

  private readonly ui = this.parts({
    btn_close: UiButton,
    btn_buy: UiButton,
    btn_reduce: UiButton,
    btn_add: UiButton,
    loader_price: UiLoader,
    loader_item: UiLoader,
  })
  private item: MallPrototype | null = null
  private count = 1

  protected override bindUi(): void {
    const { btn_close, btn_buy, btn_reduce, btn_add } = this.ui
    btn_close.onClick(() => this.closeWin())
    btn_reduce.onClick(() => this.showCount(this.count - 1))
    btn_add.onClick(() => this.showCount(this.count + 1))
    btn_buy.onClick(() => this.buy())
  }

  protected override registEvents(): void {
    // Called without an argument, `showCount` keeps the chosen number and lowers it only if the
    // limit now demands it.
    this.listen(EVT.UpdatePlazaUser, () => this.showCount())
  }

  showDetail(item: MallPrototype, template: ItemPrototype, key?: string): void {
    const { loader_price, loader_item, btn_buy } = this.ui
    const isForVideo = item.priceType === MallPriceType.Advise
    this.item = item
    this.setText('txt_name', item.displayName || template.name)
    this.setText('txt_desc', template.intro)
    loader_item.url = template.imagePath
    // This isn't awaited. The picture set above stays until the prefab has loaded, and for good if
    // there is no prefab.
    this.showDressUp(item, template.itemId)
    loader_price.url = isForVideo ? 'ui://shop/img_video' : MallUtils.getPriceTypeImg(item.priceType)
    btn_buy.title = isForVideo ? '播放广告' : '购买'
    // One video pays for one item, so the player can't choose a number.
    this.setPage('batch', key === 'zbitem' && !isForVideo ? 0 : 1)
    this.showCount(1)
  }

  /** Shows the prefab of a head frame or a table scene in place of the item's picture. Card frames have no prefab. */
  private async showDressUp(item: MallPrototype, itemId: number): Promise<void> {
    const dressUp = DressupMgr.instance.getDressupItem(itemId)
    if (!dressUp?.url || dressUp.classid === CfgDressup.DressupClassid.CardFrame) return
    // The error isn't logged here, because `loadPrefab` has already logged it.
    const prefab = await DressupMgr.instance.loadPrefab(dressUp).catch(() => null)
    // While the prefab loads, the window may be closed or given another item. Without these
    // checks, a late prefab would replace the picture of the wrong item.
    if (prefab && this.isAlive && this.item === item) this.ui.loader_item.showComponent(prefab)
  }

  private showCount(wanted = this.count): void {
    const { item } = this
    if (!item) return
    const [, left, limit] = item.getPurchasableTimes(countersOf(item))
    // With a limit of 5 and 3 purchases left, `most` is 3, so a wanted 4 becomes 3. With none
    // left, `most` is 0 but the count stays 1, and both the plus and the minus button are off.
    const most = limit > 0 ? Math.min(left, MOST) : MOST
    this.count = Math.max(1, Math.min(wanted, most))
    const total = item.price * this.count
    const balance = BALANCES[item.priceType]
    this.ui.btn_reduce.enabled = this.count > 1
    this.ui.btn_add.enabled = this.count < most
    this.setText('txt_num', this.count)
    this.setText('txt_price', total || '免费')
    this.setPage('cPrice', total <= (balance ? mySelf[balance] : 0) ? 0 : 1)
  }

  private async buy(): Promise<void> {
    if (this.item) await buyGoods(this.item, this.count, '商店物品')
    if (this.isAlive) this.showCount()
  }
}
