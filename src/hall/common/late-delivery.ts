import { EVT } from '../../framework/core/evt'
import type { MallPrototype } from '../../framework/services/mall-prototype'
import type { MallService } from '../../framework/services/mall-service'
import { logic } from '../../framework/states/logic'
import { AppEmbedModule, type RewardRecord } from '../../framework/ui/app-embed-module'
import { toast } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { Utils } from '../../shell/common/utils'

/**
 * Tells the player of an order that went through after he had stopped waiting for it. It is made before the order is
 * sent, and travels with it as its option. `promised` is empty where only the answer says what he gets.
 */
export function lateDelivery(mall: MallService, item: MallPrototype, promised: RewardRecord[], fromScene = '商城') {
  const left = () => mall.getPurchasableTimes(item.itemId)[1] + item.getDiscountTimes(mall.getMallDynData(item.itemId))
  const leftBefore = left()

  function tell(rewards: RewardRecord[]): void {
    // A window over his cards could cost him a turn.
    if (rewards.length > 0 && !logic.gameRunning) AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene })
    else toast(`${item.displayName}已到账`)
  }

  const delivery = {
    /** For a lost answer, once the counters are fresh. Of an item without any, only the balances tell. */
    tellIfCounted(): void {
      if (left() < leftBefore) tell(promised)
    },

    /** For an order that waits for the lobby. */
    tellWhenSold(): void {
      mvc.on(
        EVT.MallExchangeSuc,
        ({ options, res }) => {
          if (options !== delivery) return
          mvc.offAll(delivery)
          const granted = [res?.givepkg_items, res?.aristocrat_extra_pkg_infos]
          tell(granted.flatMap((items) => Utils.mGivePkgToRewards(items)))
        },
        delivery,
      )
    },
  }
  return delivery
}
