import { stage } from '../../platform/engine/stage'
import { host } from '../../platform/host/host'
import { EVT } from '../core/evt'
import { late } from '../core/late'
import { Lifetime } from './lifetime'
import { reconnectWaiting } from './reconnect-waiting'

/** From the first doubt until a line is back. */
let search: Lifetime | null = null

/** For who can't get a line: perhaps the operator has moved his servers, which only a new start finds. */
export async function lookForServers(): Promise<void> {
  if (search) return
  const own = new Lifetime()
  search = own
  own.add(() => {
    search = null
  })
  own.on(EVT.PlazaInited, () => own.end())
  own.on(EVT.RoomInited, (isInited) => isInited && own.end())
  const offer = own.guard(() => {
    reconnectWaiting.reclaimAlert()
    // It covers no hand, unless that has lost its line.
    const notWhile = () => late.roomCtrl.isInGame && late.roomCtrl.connect
    own.ask('服务器已更换，请重新进入游戏', { confirmButtonText: '重新进入', notWhile }, () => stage.restart())
  })
  if (await host.actions.haveServersMoved()) offer()
  else own.end()
}
