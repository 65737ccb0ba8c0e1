import { useErrorSink } from '../base/errors'
import { playOnce } from '../engine/audio'
import { usePrefabBuilder } from '../engine/prefab'
import { buildComponent } from '../ui/factory'
import { sounds } from '../ui/sounds'
import { HOST_EVENT, host } from './host'

/** What every host does alike: prefabs and sounds go through the UI runtime, errors reach the app. */
export function connectRuntime(): void {
  usePrefabBuilder(buildComponent)
  sounds.playOneShot = (clip, volume) => playOnce(clip, volume)
  let reporting = false
  useErrorSink((error, where) => {
    console.error(`[${where}]`, error)
    // Who hears of errors may fail too.
    if (reporting) return
    reporting = true
    host.emit(HOST_EVENT.error, where, String(error), (error as Error | null)?.stack ?? '')
    reporting = false
  })
}
