import { FuiComp } from '../../../framework/ui/fui-comp'
import { MAX_LEVEL } from './aristocrat-module'

/** The badge of any player's VIP level. `AristocratBtn` is the badge of the app's own player. */
export class AristocratLevelComp extends FuiComp {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/aristocrat' }]
  static readonly MAIN_PACK = 'aristocrat'
  static readonly MAIN_NAME = 'AristocratLevelComp'

  showLevel(level: number): void {
    this.setPage('level', Math.min(level, MAX_LEVEL))
  }
}
