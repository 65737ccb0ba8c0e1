/*
 * Builds the window for a single discounted pack by giving the shared offer its texts, pictures
 * and the name of its discount element.
 */
import { uiPackage } from '../../kit'
import { singlePackOffer } from '../packs'

export default uiPackage('actSuperSaverHpBean', {
  Main: singlePackOffer({ title: '特价金币', hero: 'super-saver', heap: 'coins-2', rate: 'txt_discount' }),
})
