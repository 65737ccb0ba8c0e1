import type { PackSpec } from '../../framework/ui/fui-package-manager'
import { packsOf } from '../../framework/ui/fui-package-manager'

/** The packages with the icons of rewards and items. */
export const REWARD_PACKS: readonly PackSpec[] = packsOf('hall', 'common', 'rewards', 'items')
