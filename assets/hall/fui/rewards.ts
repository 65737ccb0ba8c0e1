import { currencies, drawing, offers, offerUrl, uiPackage } from '../../kit'
import { itemPictures } from './items'

/**
 * The pictures that the configuration can name for a reward: offers by their names, currencies, and items by their ids.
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
