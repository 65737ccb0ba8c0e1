import { TOVI } from '../../sdk/core/service'
import { SIG } from '../core/define'
import { late } from '../core/late'
import type { Signals } from './lifetime'
import type { PlazaSession } from './plaza-session'
import { PSessionState } from './plaza-state'
import { reconnectWaiting } from './reconnect-waiting'

/** The lobby has sent the player away. Nothing happens before he has read why, and then he is at the login page. */
class PAwayState extends PSessionState {
  constructor(
    owner: PlazaSession,
    private readonly reason: string,
    private readonly isElsewhere = false,
  ) {
    super(owner)
  }

  override enter(): void {
    const { logic, roomCtrl } = late
    const service = TOVI.Service.instance()
    logic.sentAway = true
    roomCtrl.standDown()
    reconnectWaiting.reclaimAlert()
    // It would hide the alert, and the account is no longer his to change.
    service.closeUserCenterView()
    // A hand that another device has taken over needn't be played to its end here.
    const notWhile = () => !this.isElsewhere && roomCtrl.isInGame
    this.life.ask(this.reason, { notWhile }, () => {
      if (this.isElsewhere) service.clearUserInfo()
      logic.logout()
    })
  }
}

/** The ways in which the lobby sends away who is logged in or about to be. */
export const dismissals = (owner: PlazaSession): Signals => ({
  [SIG.sigLoginOtherWhere]: () => owner.setState(new PAwayState(owner, '您的账号在其他地方登录', true)),
  [SIG.sigKickedOut]: (_reason: number, text: string) =>
    owner.setState(new PAwayState(owner, text || '您已被请离大厅，请重新登录')),
})
