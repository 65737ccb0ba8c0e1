import { FuiComp } from '../../../framework/ui/fui-comp'

export enum GongPaiTipState {
  jingong = 0,
  huangong = 1,
  wait_jingong = 2,
  wait_huangong = 3,
}

/** Says during the tribute whether the player must give a card or wait. */
export class GongPaiTipComp extends FuiComp {
  set state(state: GongPaiTipState | null) {
    this.visible = state !== null
    if (state !== null) this.setPage('cState', state)
  }
}
