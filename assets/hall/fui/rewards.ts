import { currencies, drawing, offers, offerUrl, uiPackage } from '../../kit'
import { itemPictures } from './items'

/**
 * What rewards look like that have a picture of their own in the configuration: the offers by name, the currencies,
 * and items by their ids.
 */
export default uiPackage('rewards', {
  ...Object.fromEntries(
    offers.map((name) => [
      name,
      drawing(offerUrl(name), name.startsWith('coins') ? 150 : 64, name.startsWith('coins') ? 110 : 64),
    ]),
  ),
  hpbean: drawing(currencies.bean, 64, 64),
  zb: drawing(currencies.z, 64, 64),
  ...Object.fromEntries(Object.entries(itemPictures).map(([id, picture]) => [`item_${Number(id)}`, picture])),
})
