import { packsOf } from '../../framework/ui/fui-package-manager'

/** The UI packages that the screens of the table are built from. */
export const TABLE_PACKS = packsOf('game218', 'gCommon', 'gMain', 'gCard')

/** The UI packages of the windows that show the result of a hand. */
export const END_PACKS = packsOf('game218', 'gCommon', 'gEnd')
