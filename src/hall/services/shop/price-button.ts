import { formatMoney } from '../../../framework/core/texts'
import { MallPriceType } from '../../../framework/services/mall-prototype'
import type { UiButton } from '../../../platform/ui/button'
import { MallUtils } from '../../../shell/common/mall-utils'

const TITLES: { [Type in MallPriceType]?: (price: number) => string } = {
  [MallPriceType.Free]: () => '免费',
  [MallPriceType.ZB]: String,
  [MallPriceType.Advise]: () => '播放广告',
  [MallPriceType.Cash]: (price) => `${price}元`,
}

/** Shows a price on a buy button of the package "shop", with the icon of its currency. */
export function showPrice(button: UiButton, price: number, type: MallPriceType): void {
  const icon = type === MallPriceType.Advise ? 'ui://shop/img_video' : MallUtils.getPriceTypeImg(type)
  button.title = (TITLES[type] ?? formatMoney)(price)
  button.icon = icon
  button.setPage('c_icon', icon ? 'shown' : 'none')
}
