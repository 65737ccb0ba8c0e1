import type { FuiComp } from '../../framework/ui/fui-comp'
import { mvc } from '../../net/core/mvc'
import { UIEvents } from '../../shell/common/ui-events'

/** When the window of rewards has closed. Never for an owner that goes before it, or with it at a change of screen. */
export const rewardsClosed = (owner: FuiComp): Promise<void> =>
  new Promise((resolve) => mvc.once(UIEvents.RECEIVE_REWARD_BTN_CLICK, () => owner.scheduleOnce(0, resolve), owner))
