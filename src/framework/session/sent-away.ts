import { mvc } from '../../net/core/mvc'
import { TOVI } from '../../sdk/core/service'
import { SIG } from '../core/define'
import { EVT } from '../core/evt'
import { late } from '../core/late'
import { toast } from '../ui/tell'
import type { Lifetime, Signals } from './lifetime'
import type { PlazaSession } from './plaza-session'
import { reconnectWaiting } from './reconnect-waiting'

// Whom the servers send away, why, and how he comes back. `logic.sentAway` holds it for all who ask.

const ELSEWHERE = '您的账号在其他地方登录'

let withdrawNotice = () => {}

/** He reads why. Nothing connects anew before that: only his answer leads him on. */
function sendAway(reason: string, leadOn: () => void, notWhile?: () => boolean): void {
  const { logic, plazaCtrl, roomCtrl } = late
  logic.sentAway = true
  plazaCtrl.standDown()
  roomCtrl.standDown()
  reconnectWaiting.reclaimAlert()
  // It would hide the alert, and the account is no longer his to change.
  TOVI.Service.instance().closeUserCenterView()
  withdrawNotice()
  withdrawNotice = logic.life.ask(reason, { notWhile }, leadOn)
}

/** The lobby has taken him again. */
export function cameBack(): void {
  late.logic.sentAway = false
  withdrawNotice()
}

/** What the lobby says to who is logged in or about to be. From there he comes to the login page. */
export const lobbyDismissals = (owner: PlazaSession): Signals => ({
  // A hand that another device has taken over needn't be played to its end here.
  [SIG.sigLoginOtherWhere]() {
    owner.setState(null)
    sendAway(ELSEWHERE, () => {
      TOVI.Service.instance().clearUserInfo()
      late.logic.logout()
    })
  },
  [SIG.sigKickedOut](_reason: number, text: string) {
    owner.setState(null)
    const toLogin = () => late.logic.logout()
    sendAway(text || '您已被请离大厅，请重新登录', toLogin, () => late.roomCtrl.isInGame)
  },
})

/** What a room says. The account elsewhere concerns the lobby too, which logs him in anew; otherwise he is in the hall. */
export const roomDismissals = (life: Lifetime): Signals => ({
  [SIG.sigLoginOtherWhere]() {
    // Unless the lobby has told him.
    if (!late.logic.sentAway) sendAway(ELSEWHERE, () => late.plazaCtrl.reLogin())
  },
  [SIG.sigKickedOutRoom](reason: number, text: string) {
    if (text) toast(text)
    const leave = life.guard(() => late.roomCtrl.exit())
    // A game that keeps him at its table closes this session.
    mvc.send(EVT.BeKickedoutOfRoom, reason)
    leave()
  },
})
