import { FuiComp } from '../../../framework/ui/fui-comp'
import type { AristocratInfo } from '../../../net/defs/user-def'
import { AristocratModule } from '../vip/aristocrat-module'
import { POINTS_A_YUAN } from '../vip/vip-rules'

/** The shop's note that tells how much the player must still pay to reach the next VIP level. */
export class ShopAristocratComp extends FuiComp {
  showNextLevel({ level, point }: AristocratInfo): void {
    const missing = Math.max(0, AristocratModule.instance.getLevelNeedPoint(level + 1) - point)
    this.setText('next_money', `再充值${Math.ceil(missing / POINTS_A_YUAN)}元`)
    this.setText('next_level', level + 1)
    this.setText('title', `升级到贵族${level + 1}`)
  }
}
