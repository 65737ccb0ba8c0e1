import type { MallPriceType } from '../../../framework/services/mall-prototype'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiButton } from '../../../platform/ui/button'
import { UiLoader } from '../../../platform/ui/loader'
import { UiText } from '../../../platform/ui/text'
import { showPrice } from './price-button'

/** What a card of the shop says. */
export interface Goods {
  name: string
  image: string
  price: [amount: number, type: MallPriceType]
  /** On its ribbon. */
  extra?: string
  /** Purchases left, and of how many; 0 for no limit. */
  limit?: [count: number, limit: number]
  /** What VIPs of a level get on top. */
  aristocrat?: { level: number; percentage: number } | null
  /** It lies face up. */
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
