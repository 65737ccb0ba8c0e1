import { formatMoney } from '../../framework/core/texts'
import { priceText } from '../../hall/common/price-text'
import type { UiButton } from '../../platform/ui/button'
import type { UiComponent } from '../../platform/ui/component'
import type { Pack } from './packs'

function fillBuyButton(button: UiButton, title: string, isBought: boolean): void {
  button.title = isBought ? '已购买' : title
  button.enabled = !isBought
}

interface PackCard extends Pick<Pack, 'coins' | 'price' | 'isSoldOut'> {
  /** How many coins the pack gives, in percent of what its price buys in the shop. */
  rate: number
  /** What the pack's coins cost in the shop, as a text such as "3.5元". */
  worth: string
}

/**
 * Fills the card of a pack that an activity sells. The card was built by the function `packCard` of the UI data, and
 * the names of its children end with `suffix`.
 */
export function fillPackCard(card: UiComponent, { coins, price, isSoldOut, rate, worth }: PackCard, suffix = ''): void {
  card.setPage('buyState', Number(isSoldOut))
  card.setText(`txt_rate${suffix}`, `超值${rate}%`)
  card.setText(`txt_count${suffix}`, `${formatMoney(coins)}金币`)
  card.setText(`txt_price${suffix}`, `价值${worth}`)
  fillBuyButton(card.getChild<UiButton>(`btn_buy${suffix}`)!, priceText(price), isSoldOut)
}

/** Fills a window that sells a single pack. The window was built by the function `singlePackOffer` of the UI data. */
export function fillSinglePack(
  window: UiComponent,
  pack: Pack | null | undefined,
  buy: (mallId: number) => void,
): void {
  window.setPage('buyState', pack ? Number(pack.isSoldOut) : 'none')
  if (!pack) return
  const button = window.getChild<UiButton>('btn_buy')!
  window.setText('card.text_getnum', formatMoney(pack.coins))
  fillBuyButton(button, `${priceText(pack.price)}购买`, pack.isSoldOut)
  button.setClick(() => buy(pack.id))
}
