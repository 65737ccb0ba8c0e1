import { FuiComp } from '../../framework/ui/fui-comp'
import { beginWait } from '../../framework/ui/waits'
import { clock, type TimerId } from '../../platform/base/clock'
import { AppConstants } from '../common/app-constants'
import { WaitingComp } from '../overlays/waiting-comp'

/** Shows the waiting overlay when a screen takes long to open, because touches do nothing until then. */
export function initFuiGateHint(): void {
  let timer: TimerId = 0
  let endWait = () => {}
  const show = () => {
    timer = 0
    if (!WaitingComp.isBusy()) endWait = beginWait({ text: '加载中...' })
  }
  FuiComp.onGateStateChange(({ active }) => {
    if (active) {
      timer ||= clock.setTimeout(show, AppConstants.FUI_GATE_HINT_DELAY_MS)
      return
    }
    clock.clearTimeout(timer)
    timer = 0
    endWait()
  })
}
