import { formatMoney } from '../../framework/core/texts'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { inYuan, priceText, showsCoinPrices } from '../../hall/common/price-text'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import type { UiList } from '../../platform/ui/list'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { fillRewardCell } from '../shared/reward-cell'
import { InfinitePlayModule, type PassPack } from './infinite-play-module'
import { formatTime2Str, inHours } from './pass-time'

/** The pass comes by way of the lobby, later than the answer to the purchase. */
const PASS_ARRIVES_MS = 2000

export class InfinitePlayMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actInfinitePlay')
  static readonly MAIN_PACK = 'actInfinitePlay'

  private readonly ui = this.parts({ btn_help: UiButton, mall_1: UiComponent, mall_2: UiComponent })

  protected override onUiLoad(): void {
    this.ui.btn_help.onClick(() => AppEmbedModule.instance.showRules(InfinitePlayModule.getRuleContent()))
    this.fill()
  }

  private fill(): void {
    const cards = [this.ui.mall_1, this.ui.mall_2]
    const packs = InfinitePlayModule.getMallInfo().slice(0, cards.length)
    this.setPage('mall_statue', `show${packs.length}`)
    for (const [i, pack] of packs.entries()) {
      fillCard(cards[i]!, pack)
      cards[i]!.getChild('btn_buy')!.setClick(() => this.buy(pack))
    }
    const prices = packs.map(({ price }) => inYuan(price)).join('+')
    Trace.logPopupUnlimitedPlayGiftDialog(this.fromScene, prices, this.roomId, this.roomName)
  }

  private async buy({ id, rewards, giftInfo }: PassPack): Promise<void> {
    if (!(await this.buyPack({ mallId: id, label: '无限畅玩' }))) return
    AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene: '无限畅玩' })
    AppEmbedModule.instance.showToast(`恭喜您成功激活${giftInfo.type}无限畅玩`)
    this.scheduleOnce(PASS_ARRIVES_MS, () => this.fill())
  }
}

function fillCard(card: UiComponent, pack: PassPack): void {
  const { giftInfo, leftTime, limit, timesLeft, rewards } = pack
  const isHeld = leftTime > 0
  card.setPage('c_held', Number(isHeld))
  card.setPage('c_limit', Number(limit > 0))
  card.title = `${giftInfo.type}畅玩`
  card.setText('room_name', giftInfo.desc)
  card.setText('left_time', `剩余${formatTime2Str(leftTime)}`)
  card.setText('times', `${limit - timesLeft}/${limit}`)
  card.setText('replenish_count', formatMoney(pack.replenishCount))
  card.setText('replenish_time', `(${inHours(giftInfo.effectiveTime)}时)`)

  const list = card.getChild<UiList>('list_reward')!
  list.numItems = rewards.length
  for (const [i, cell] of list.items.entries()) {
    fillRewardCell(cell, rewards[i])
    cell.setPage('face', isHeld ? 'ivory' : 'felt')
  }

  const button = card.getChild<UiButton>('btn_buy')!
  button.title = `${priceText(pack.price)}购买`
  button.setText('note', `原价${showsCoinPrices() ? '' : ':'}${priceText(giftInfo.originPrice)}`)
  button.enabled = !pack.isSoldOut
}
