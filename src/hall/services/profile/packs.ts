import { packsOf } from '../../../framework/ui/fui-package-manager'

/** The packages of the profile window and its pages. */
export const PROFILE_PACKS = packsOf('hall', 'userInfo', 'common', 'aristocrat', 'honorary', 'items')
