import { useErrorSink } from '../base/errors'
import { playOnce } from '../engine/audio'
import { usePrefabBuilder } from '../engine/prefab'
import { buildComponent } from '../ui/factory'
import { sounds } from '../ui/sounds'
import { HOST_EVENT, host } from './host'

/**
 * Connects the parts of the platform in the way that every host needs. Prefabs are built by the UI runtime, the sounds
 * of the UI are played by `playOnce`, and errors are passed to the app as `HOST_EVENT.error`.
 */
export function connectRuntime(): void {
  usePrefabBuilder(buildComponent)
  sounds.playOneShot = (clip, volume) => playOnce(clip, volume)
  let reporting = false
  useErrorSink((error, where) => {
    console.error(`[${where}]`, error)
    // If a listener to `HOST_EVENT.error` fails, its error isn't passed on. Otherwise the listener would be called
    // again and again.
    if (reporting) return
    reporting = true
    host.emit(HOST_EVENT.error, where, String(error), (error as Error | null)?.stack ?? '')
    reporting = false
  })
}
