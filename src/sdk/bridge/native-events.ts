import { clock } from '../../platform/base/clock'
import { Emitter } from '../../platform/base/emitter'
import { nativeBridge } from '../../platform/host/bridge'
import { isHarmony } from '../core/host-calls'

type NativeListener = (data: string) => void

const fromHarmony = new Emitter()

/** HarmonyOS reports every event by calling the global function with this name. */
const ENTRANCE = '__toviOnNativeEvent'

/** Listens to an event of the native app until the returned function is called. */
export function onNativeEvent(name: string, listener: NativeListener): () => void {
  if (isHarmony()) {
    Object.assign(globalThis, { [ENTRANCE]: (event: string, data?: string) => fromHarmony.emit(event, data ?? '') })
    fromHarmony.on(name, listener)
    return () => fromHarmony.off(name, listener)
  }
  const bridge = nativeBridge()
  bridge?.addListener(name, listener)
  return () => bridge?.removeListener(name, listener)
}

/** Milliseconds between two checks whether the native app has connected. */
const POLL_EVERY = 200
/** How many checks are made before `onLateNativeEvent` stops waiting for the native app. */
const POLLS = 150

/** Like `onNativeEvent`, but also waits for a native app that connects only after this app has started. */
export function onLateNativeEvent(name: string, listener: NativeListener): () => void {
  let stop: () => void
  const attach = (pollsLeft: number) => {
    if (nativeBridge() || pollsLeft === 0) stop = onNativeEvent(name, listener)
    else {
      const timer = clock.setTimeout(() => attach(pollsLeft - 1), POLL_EVERY)
      stop = () => clock.clearTimeout(timer)
    }
  }
  attach(POLLS)
  return () => stop()
}
