import { FuiComp } from '../../framework/ui/fui-comp'

/** A small spinner for screens that are preparing something. */
export class WaitingSubComp extends FuiComp {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/common' }]
  static readonly MAIN_PACK = 'common'
  static readonly MAIN_NAME = 'WaitingSubComp'
}
