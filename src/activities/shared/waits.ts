import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import type { FuiComp } from '../../framework/ui/fui-comp'
import { mvc } from '../../net/core/mvc'
import { UIEvents } from '../../shell/common/ui-events'

/** Milliseconds until a wait shows, and until it can be given up. */
const SLOW = 300
const PATIENCE = 3000

let waits = 0

/** Covers the screen while the work goes on. */
export async function withWaiting<T>(work: Promise<T>): Promise<T> {
  const source = `activity-${++waits}`
  AppEmbedModule.instance.showWaiting(SLOW, '', PATIENCE, null, false, 0, source)
  try {
    return await work
  } finally {
    AppEmbedModule.instance.hideWaiting(source)
  }
}

/** When the window of rewards has closed. Never for an owner that goes before it, or with it at a change of screen. */
export const rewardsClosed = (owner: FuiComp): Promise<void> =>
  new Promise((resolve) => mvc.once(UIEvents.RECEIVE_REWARD_BTN_CLICK, () => owner.scheduleOnce(0, resolve), owner))
