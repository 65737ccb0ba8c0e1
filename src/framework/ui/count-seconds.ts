import type { FuiComp } from './fui-comp'

/** Shows the seconds that are left, at once and after each, for as long as the screen lives. */
export function countSeconds(screen: FuiComp, seconds: number, show: (left: number) => void, onEnd: () => void): void {
  let left = seconds
  const tick = () => {
    show(--left)
    if (left === 0) onEnd()
  }
  show(left)
  screen.schedule(1000, tick, seconds)
}
