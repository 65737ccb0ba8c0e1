import type { PackSpec } from '../../framework/ui/fui-package-manager'
import { packsOf } from '../../framework/ui/fui-package-manager'

/** The packages that the icons of rewards and items lie in. */
export const REWARD_PACKS: readonly PackSpec[] = packsOf('hall', 'common', 'rewards', 'items')
