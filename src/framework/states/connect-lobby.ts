import { mvc } from '../../net/core/mvc'
import { gDef } from '../../net/defs/g-def'
import { EVT } from '../core/evt'
import type { Lifetime } from '../session/lifetime'
import { plazaCtrl } from '../session/plaza-ctrl'
import { wayWait } from '../ui/waits'

/**
 * Connects to the lobby and logs the player in. If no server is configured, tells the player and goes back to the login
 * page.
 */
export function connectLobby(life: Lifetime, force = false): void {
  try {
    plazaCtrl.init(gDef.LoginType.LOGIN_T_OAUTH_TOKEN, force)
  } catch (error) {
    wayWait.end()
    life.ask((error as Error).message, {}, () => mvc.send(EVT.LoginReset))
  }
}
