import { mvc } from '../../net/core/mvc'
import { gDef } from '../../net/defs/g-def'
import { EVT } from '../core/evt'
import type { Lifetime } from '../session/lifetime'
import { plazaCtrl } from '../session/plaza-ctrl'
import { wayWait } from '../ui/waits'

/** Logs in to the lobby. Without a server the player is told so and stays at the login. */
export function connectLobby(life: Lifetime, force = false): void {
  try {
    plazaCtrl.init(gDef.LoginType.LOGIN_T_OAUTH_TOKEN, force)
  } catch (error) {
    wayWait.end()
    life.ask((error as Error).message, {}, () => mvc.send(EVT.LoginReset))
  }
}
