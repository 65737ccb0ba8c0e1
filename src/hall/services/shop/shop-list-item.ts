import type { MallPriceType } from '../../../framework/services/mall-prototype'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiButton } from '../../../platform/ui/button'
import { UiLoader } from '../../../platform/ui/loader'
import { UiText } from '../../../platform/ui/text'
import { showPrice } from './price-button'

/** What a card of the shop shows. */
export interface Goods {
  name: string
  image: string
  price: [amount: number, type: MallPriceType]
  /** The text on the card's ribbon. */
  extra?: string
  /** `count` of `limit` purchases are left. A `limit` of 0 means that there is no limit. */
  limit?: [count: number, limit: number]
  /** VIPs get a bonus of `percentage` per cent from VIP level `level` on. */
  aristocrat?: { level: number; percentage: number } | null
  /** The card is ivory instead of green, so that it stands out. */
  isRecommended?: boolean
}

export class ShopListItem extends FuiComp {
  private readonly ui = this.parts({
    btn_buy: UiButton,
    loader_item: UiLoader,
    txt_name: UiText,
    txt_limit: UiText,
    txt_extra: UiText,
    txt_aristocrat_extra: UiText,
  })

  show({ name, image, price, extra = '', limit: [count, limit] = [0, 0], aristocrat, isRecommended }: Goods): void {
    const { btn_buy, loader_item, txt_name, txt_limit, txt_extra, txt_aristocrat_extra } = this.ui
    txt_name.text = name
    loader_item.url = image
    showPrice(btn_buy, ...price)
    txt_extra.text = extra
    txt_extra.visible = extra !== ''
    txt_limit.setVars({ count, limit }).visible = limit > 0
    if (aristocrat) txt_aristocrat_extra.setVars({ level: aristocrat.level, extra: aristocrat.percentage })
    this.setPage('aristocrat_extra', aristocrat ? '0' : '1')
    this.setPage('c_note', aristocrat || limit > 0 ? 'shown' : 'none')
    this.setPage('c_face', isRecommended ? 'ivory' : 'felt')
  }

  onBuyClicked(buy: () => void): void {
    this.ui.btn_buy.setClick(buy)
  }
}
