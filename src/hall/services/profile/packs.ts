import { packsOf } from '../../../framework/ui/fui-package-manager'

/** What the profile's window and its pages are made of. */
export const PROFILE_PACKS = packsOf('hall', 'userInfo', 'common', 'aristocrat', 'honorary', 'items')
