/*
 * Sells up to two passes, one on each card. `fill` redraws the cards from the module's current
 * packs, and `show` does the same and also logs the popup. After a purchase the cards are out of
 * date until the pass arrives, so `show` runs again after a delay. Purchases that succeed at once
 * and those confirmed late meet in the same `activated` callback.
 */
import { formatMoney } from '../../framework/core/texts'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { toast } from '../../framework/ui/tell'
import { inYuan, priceText, showsZbPrices } from '../../hall/common/price-text'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import type { UiList } from '../../platform/ui/list'
import { AppEvent } from '../../shell/common/app-event'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { fillRewardCell } from '../shared/reward-cell'
import { InfinitePlayModule, type PassPack } from './infinite-play-module'
import { formatTime2Str, inHours } from './pass-time'

/**
 * Milliseconds from a purchase until the window is filled again. The lobby needs this time to send the pass that the
 * player has bought.
 */
const PASS_ARRIVES_MS = 2000

export class InfinitePlayMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actInfinitePlay')
  static readonly MAIN_PACK = 'actInfinitePlay'

  private readonly ui = this.parts({ btn_help: UiButton, mall_1: UiComponent, mall_2: UiComponent })

  protected override onUiLoad(): void {
    this.ui.btn_help.onClick(() => AppEmbedModule.instance.showRules(InfinitePlayModule.getRuleContent()))
    // Fills the window again when the mall's counters arrive. They are missing for a while if a payment has interrupted
    // the connection to the lobby, as payments often do.
    this.listen(AppEvent.MallDynDataReady, this.fill)
    // Doesn't wait for the counters; if they arrive later, the listener above corrects the cards.
    this.show()
  }

  private show(): void {
    // `fill` returns the packs it has drawn, so the log holds just the prices on display. This
    // also runs after a purchase, which logs the window again.
    const prices = this.fill().map(({ price }) => inYuan(price))
    Trace.logPopupUnlimitedPlayGiftDialog(this.fromScene, prices.join('+'), this.roomId, this.roomName)
  }

  private fill(): PassPack[] {
    const cards = [this.ui.mall_1, this.ui.mall_2]
    // Packs beyond the second have no card and are left out.
    const packs = InfinitePlayModule.getMallInfo().slice(0, cards.length)
    // The page name contains the number of packs, from `show0` to `show2`, so the window needs a
    // page for each.
    this.setPage('mall_statue', `show${packs.length}`)
    for (const [i, pack] of packs.entries()) {
      fillCard(cards[i]!, i + 1, pack)
      // Set again at each fill, because the handler captures the pack of that fill and `buy` takes
      // the id and rewards from it.
      cards[i]!.getChild(`btn_buy_${i + 1}`)!.setClick(() => this.buy(pack))
    }
    return packs
  }

  private async buy({ id, rewards, giftInfo }: PassPack): Promise<void> {
    const activated = () => {
      toast(`恭喜您成功激活${giftInfo.type}无限畅玩`)
      this.scheduleOnce(PASS_ARRIVES_MS, this.show)
    }
    // The rewards and the callback are handed over for a late confirmation, when this method has
    // already ended. The lines below run only if `buyPack` itself reports success.
    if (!(await this.buyPack({ mallId: id, label: '无限畅玩', lateRewards: rewards, onLate: activated }))) return
    AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene: '无限畅玩' })
    activated()
  }
}

/**
 * Fills one card. The names of its children end in the card's number, such as `btn_buy_2`, so `n`
 * counts from 1 and not from 0.
 */
function fillCard(card: UiComponent, n: number, pack: PassPack): void {
  const { giftInfo, leftTime, limit, timesLeft, rewards } = pack
  const isHeld = leftTime > 0
  // Turns the flag into page 0 or 1, as the next line does for packs with a limit.
  card.setPage('c_held', Number(isHeld))
  card.setPage('c_limit', Number(limit > 0))
  card.title = `${giftInfo.type}畅玩`
  card.setText(`room_name_${n}`, giftInfo.desc)
  card.setText(`left_time_${n}`, `剩余${formatTime2Str(leftTime)}`)
  // Shows how many have been bought, not how many are left: with a limit of 5 and 3 left it reads
  // 2/5.
  card.setText(`limit_${n}`, `${limit - timesLeft}/${limit}`)
  card.setText(`replenish_count_${n}`, formatMoney(pack.replenishCount))
  card.setText(`replenish_time_${n}`, `(${inHours(giftInfo.effectiveTime)}时)`)

  const list = card.getChild<UiList>(`list_reward_${n}`)!
  // Comes before the loop, which runs over the list's cells and takes the reward at the same index
  // for each.
  list.numItems = rewards.length
  for (const [i, cell] of list.items.entries()) {
    fillRewardCell(cell, rewards[i])
    cell.setPage('face', isHeld ? 'ivory' : 'felt')
  }

  const button = card.getChild<UiButton>(`btn_buy_${n}`)!
  button.title = `${priceText(pack.price)}购买`
  button.setText('price_1', `原价${showsZbPrices() ? '' : ':'}${priceText(giftInfo.originPrice)}`)
  // Only a sold-out pack disables the button. A player whose pass still has time left can buy
  // another.
  button.enabled = !pack.isSoldOut
}
