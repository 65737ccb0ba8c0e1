import type { FuiComp } from '../../framework/ui/fui-comp'
import { mvc } from '../../net/core/mvc'
import { UIEvents } from '../../shell/common/ui-events'

/**
 * Resolves when the player has closed the window of his rewards. Never resolves if `owner` is disposed before, or at
 * the same time.
 */
export const rewardsClosed = (owner: FuiComp): Promise<void> =>
  new Promise((resolve) => mvc.once(UIEvents.RECEIVE_REWARD_BTN_CLICK, () => owner.scheduleOnce(0, resolve), owner))
