import { clock } from '../../platform/base/clock'
import { stage } from '../../platform/engine/stage'
import { host, type LostServer } from '../../platform/host/host'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { Lifetime } from './lifetime'
import { reconnectWaiting } from './reconnect-waiting'

/**
 * When requests to the HTTP API fail, the app looks for moved servers at most once in this many milliseconds, because
 * on a bad network requests fail all the time.
 */
const SEARCH_EVERY = 60000

/**
 * The searches for moved servers that are going on. A search ends when no server has moved, or when the player has
 * answered the alert about the move. A search for `line` also ends when a connection is restored.
 */
const searches = new Set<LostServer>()
/** When a failed request to the HTTP API last started a search. */
let searchedAt = Number.NEGATIVE_INFINITY

/**
 * Finds out whether the operator has moved his servers. If so, offers the player a restart, because the app reads the
 * servers' addresses only when it starts. Called when a connection to the lobby or a room (`line`) or a request to the
 * HTTP API (`web side`) fails. For a failed request, `pause` is the least time in milliseconds since the last search.
 */
export async function lookForServers(lost: LostServer = 'line', pause = SEARCH_EVERY): Promise<void> {
  if (searches.has(lost) || (lost === 'web side' && clock.now() - searchedAt < pause)) return
  const own = new Lifetime()
  searches.add(lost)
  own.add(() => searches.delete(lost))
  if (lost === 'web side') searchedAt = clock.now()
  else {
    own.on(EVT.PlazaInited, () => own.end())
    own.on(EVT.RoomInited, (isInited) => isInited && own.end())
  }
  const offer = own.guard(() => {
    reconnectWaiting.reclaimAlert()
    // The alert must not cover a hand that is being played. If the connection to the room is lost and a search for
    // moved servers has begun, the hand can't go on, and the alert may be shown.
    const { roomCtrl } = laterSingletons
    const notWhile = () => roomCtrl.isInGame && (roomCtrl.connect || !searches.has('line'))
    own.ask('服务器已更换，请重新进入游戏', { confirmButtonText: '重新进入', notWhile }, () => stage.restart())
  })
  if (await host.actions.haveServersMoved(lost)) offer()
  else own.end()
}
