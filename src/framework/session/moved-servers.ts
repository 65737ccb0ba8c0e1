import { clock } from '../../platform/base/clock'
import { stage } from '../../platform/engine/stage'
import { host } from '../../platform/host/host'
import { EVT } from '../core/evt'
import { late } from '../core/late'
import { Lifetime } from './lifetime'
import { reconnectWaiting } from './reconnect-waiting'

/** Milliseconds between two searches for the web side: on a bad line requests fail all evening. */
const SEARCH_EVERY = 60000

/** From the first doubt until the servers prove to be where they were. */
let search: Lifetime | null = null
let nextForWebSide = 0

/** For who can't get a line or an answer: perhaps the operator has moved his servers, which only a new start finds. */
export async function lookForServers(lost: 'line' | 'web side' = 'line'): Promise<void> {
  if (search || (lost === 'web side' && clock.now() < nextForWebSide)) return
  const own = new Lifetime()
  search = own
  own.add(() => {
    search = null
  })
  if (lost === 'web side') nextForWebSide = clock.now() + SEARCH_EVERY
  else {
    own.on(EVT.PlazaInited, () => own.end())
    own.on(EVT.RoomInited, (isInited) => isInited && own.end())
  }
  const offer = own.guard(() => {
    reconnectWaiting.reclaimAlert()
    // It covers no hand, unless that has lost its line.
    const notWhile = () => late.roomCtrl.isInGame && late.roomCtrl.connect
    own.ask('服务器已更换，请重新进入游戏', { confirmButtonText: '重新进入', notWhile }, () => stage.restart())
  })
  if (await host.actions.haveServersMoved()) offer()
  else own.end()
}
