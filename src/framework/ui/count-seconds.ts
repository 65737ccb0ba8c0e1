import type { FuiComp } from './fui-comp'

/**
 * Counts down from `seconds`: calls `show` at once and after each second, and `onEnd` at 0. Stops when `screen` is
 * disposed.
 */
export function countSeconds(screen: FuiComp, seconds: number, show: (left: number) => void, onEnd: () => void): void {
  let left = seconds
  const tick = () => {
    show(--left)
    if (left === 0) onEnd()
  }
  show(left)
  screen.schedule(1000, tick, seconds)
}
