/*
 * Lists the UI packs that the profile's window and page share.
 */
import { packsOf } from '../../../framework/ui/fui-package-manager'

export const PROFILE_PACKS = packsOf('hall', 'userInfo', 'common', 'aristocrat', 'honorary', 'items')
