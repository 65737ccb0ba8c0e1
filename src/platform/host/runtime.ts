import { useErrorSink } from '../base/errors'
import { playOnce } from '../engine/audio'
import { usePrefabBuilder } from '../engine/prefab'
import { buildComponent } from '../ui/factory'
import { sounds } from '../ui/sounds'
import { HOST_EVENT, host } from './host'

/**
 * Makes the connections that every host needs: the UI runtime builds prefabs, its sounds are played by `playOnce`, and
 * errors are passed to the app as `HOST_EVENT.error`.
 */
export function connectRuntime(): void {
  usePrefabBuilder(buildComponent)
  sounds.playOneShot = (clip, volume) => playOnce(clip, volume)
  let reporting = false
  useErrorSink((error, where) => {
    console.error(`[${where}]`, error)
    // A listener to `HOST_EVENT.error` may fail too. Its error isn't passed on, or this would never end.
    if (reporting) return
    reporting = true
    host.emit(HOST_EVENT.error, where, String(error), (error as Error | null)?.stack ?? '')
    reporting = false
  })
}
