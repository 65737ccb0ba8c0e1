import { mvc } from '../../net/core/mvc'
import { TOVI } from '../../sdk/core/service'
import { SIG } from '../core/define'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { toast } from '../ui/tell'
import type { Lifetime, Signals } from './lifetime'
import type { PlazaSession } from './plaza-session'
import { reconnectWaiting } from './reconnect-waiting'

// A server may send the player away, for example because he has logged in on another device. `logic.sentAway` is true
// from then until the lobby has accepted him again.

const ELSEWHERE = '您的账号在其他地方登录'

let withdrawNotice = () => {}

/**
 * Shows the player the reason in an alert, and calls `leadOn` when he has answered. Until then, the app doesn't
 * reconnect to the lobby or to a room.
 */
function sendAway(reason: string, leadOn: () => void, notWhile?: () => boolean): void {
  const { logic, plazaCtrl, roomCtrl } = laterSingletons
  logic.sentAway = true
  plazaCtrl.standDown()
  roomCtrl.standDown()
  reconnectWaiting.reclaimAlert()
  // Close the user centre, because it would cover the alert, and because the player may not change the account any
  // more.
  TOVI.Service.instance().closeUserCenterView()
  withdrawNotice()
  withdrawNotice = logic.life.ask(reason, { notWhile }, leadOn)
}

/** Called when the lobby has accepted the player again. */
export function cameBack(): void {
  laterSingletons.logic.sentAway = false
  withdrawNotice()
}

/**
 * Listeners for the signals by which the lobby ends the player's login, for example because he has logged in on another
 * device. An alert tells him the reason. When he has answered the alert, the login page opens.
 */
export const lobbyDismissals = (owner: PlazaSession): Signals => ({
  // This alert is shown even while the player is in a hand, because he can finish the hand on the other device.
  [SIG.sigLoginOtherWhere]() {
    owner.setState(null)
    sendAway(ELSEWHERE, () => {
      TOVI.Service.instance().clearUserInfo()
      laterSingletons.logic.logout()
    })
  },
  [SIG.sigKickedOut](_reason: number, text: string) {
    owner.setState(null)
    const toLogin = () => laterSingletons.logic.logout()
    sendAway(text || '您已被请离大厅，请重新登录', toLogin, () => laterSingletons.roomCtrl.isInGame)
  },
})

/**
 * Listeners for the signals by which a room sends the player away. If he has logged in on another device, an alert
 * tells him so, and his answer logs him in to the lobby again on this device. If the room has removed him for another
 * reason, he returns to the hall.
 */
export const roomDismissals = (life: Lifetime): Signals => ({
  [SIG.sigLoginOtherWhere]() {
    // If the lobby has already reported the login on the other device, the alert is already open.
    if (!laterSingletons.logic.sentAway) sendAway(ELSEWHERE, () => laterSingletons.plazaCtrl.reLogin())
  },
  [SIG.sigKickedOutRoom](reason: number, text: string) {
    if (text) toast(text)
    const leave = life.guard(() => laterSingletons.roomCtrl.exit())
    // The game listens to this event, and may keep the player at the table so that he can start another hand. In that
    // case the game closes this session, and `leave` does nothing.
    mvc.send(EVT.BeKickedoutOfRoom, reason)
    leave()
  },
})
