import { FuiComp } from '../../framework/ui/fui-comp'

/** The figure that stands in the hall. */
export class RoleComp extends FuiComp {
  static readonly PACKS = [{ bundle: 'hallBase', path: 'fui/hallBase' }]
  static readonly MAIN_PACK = 'hallBase'
  static readonly MAIN_NAME = 'RoleComp'

  show(): void {
    this.visible = true
  }

  hide(): void {
    this.visible = false
  }
}
