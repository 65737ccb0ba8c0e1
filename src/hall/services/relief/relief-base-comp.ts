import { USUAL_MIN_SCORE } from '../../../framework/core/room-mode'
import { getService } from '../../../framework/core/service-center'
import { formatMoney } from '../../../framework/core/texts'
import { mySelf } from '../../../framework/managers/my-self'
import { MallPriceType, type MallPrototype } from '../../../framework/services/mall-prototype'
import {
  AppEmbedModule,
  type ReliefOptions,
  type RewardOptions,
  type RewardRecord,
} from '../../../framework/ui/app-embed-module'
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { askThen } from '../../../framework/ui/tell'
import { UiButton } from '../../../platform/ui/button'
import { UiComponent } from '../../../platform/ui/component'
import { MallUtils } from '../../../shell/common/mall-utils'
import { Trace } from '../../../shell/report/trace'
import { UrlJumper } from '../../../shell/start/url-jumper'
import { labelsHold, labelValue, MAX_PAY_LABEL } from '../../common/label-condition'
import { priceText } from '../../common/price-text'
import { buyMallItem, mallService } from '../../common/purchase'
import { roomMgr } from '../../rooms/room-mgr'
import {
  choosePack,
  downgradeSteps,
  type Pack,
  type ReliefDownGrade,
  type ReliefGrade,
  rechargeDownModel,
} from './pack-choice'

export const RELIEF_SCENE = '救济金'

function packOf(item: MallPrototype): Pack & { item: MallPrototype } {
  return {
    item,
    price: item.getPrice(MallPriceType.ZB)[0],
    main: MallUtils.getMainRewardCount(item),
    bonus: MallUtils.getMallExRewardCount(item),
    isFirstCharge: item.getDiscountTimes(mallService()?.getMallDynData(item.itemId)) > 0,
  }
}

/**
 * Base of the relief windows in the normal build and in the mini-game build of this app. A player with hardly any coins
 * gets free coins here, or buys a coin pack. The subclasses say where the free coins come from.
 */
export abstract class ReliefBaseComp extends FuiWinComp {
  protected _reliefCgf: ReliefGrade = {}
  protected _reliefDownGradeCgf: ReliefDownGrade = {}
  protected _mallPrototypeAry: MallPrototype[] = []
  protected _curMallPrototype: MallPrototype | null = null
  protected _minRoomScore = USUAL_MIN_SCORE
  protected _fromScene = ''
  protected _roomId = 0
  protected _isReward = false

  private readonly ui = this.parts({
    btn_close: UiButton,
    FreeComp: UiComponent,
    RechargeComp: UiComponent,
    'FreeComp.relife_buy': UiButton,
    'RechargeComp.mall_buy': UiButton,
  })

  protected abstract checkReliefAvailable(): boolean
  /** Sets `_reliefCgf`, `_reliefDownGradeCgf` and `_mallPrototypeAry`. */
  protected abstract initData(): void
  protected abstract getReliefRewardCount(): number
  protected abstract getTipText(): string
  protected abstract onBtnReliefBuyClick(): void

  protected get _btnReliefBuy(): UiButton {
    return this.ui['FreeComp.relife_buy']
  }

  protected override bindUi(): void {
    this._btnReliefBuy.onClick(() => this.onBtnReliefBuyClick())
    this.ui['RechargeComp.mall_buy'].onClick(() => this.onBtnBuyClick())
    this.ui.btn_close.onClick(() => {
      this.logClick('关闭')
      this.onClose()
    })
  }

  protected override onUiLoad(): void {
    // Updates the free coins every second, because the number of claims left may arrive late and changes at midnight.
    this.schedule(1000, this.showFreeClaim)
  }

  show({ minRoomScore, fromScene = '', roomId = 0 }: ReliefOptions = {}): void {
    this._minRoomScore = minRoomScore || USUAL_MIN_SCORE
    this._fromScene = fromScene
    this._roomId = roomId
    if (!this.checkReliefAvailable()) {
      this.onClose()
      return
    }
    this.initData()
    this.initUI()
  }

  override closeWin(): void {
    this.onClose()
  }

  /**
   * Closes the window, and lets the next popup open. With `silently` no further popup opens, because the player is on
   * his way to another screen.
   */
  protected onClose(silently = false): void {
    if (this.isDisposed) return
    // Dispose first, because the chain of popups may open the relief window again.
    this.dispose()
    if (silently) getService('PopupService')?.breakOff('Relief')
    else getService('PopupService')?.onPopupClose('Relief', this._isReward)
  }

  protected showFreeClaim(): void {
    const { FreeComp } = this.ui
    FreeComp.setText('relife_reward_name', formatMoney(this.getReliefRewardCount()))
    FreeComp.setText('tip', this.getTipText())
  }

  protected initUI(): void {
    const { RechargeComp } = this.ui
    this.showFreeClaim()

    const pack = this.suitablePack()
    const price = pack ? priceText(pack.price) : ''
    this._curMallPrototype = pack?.item ?? null
    this.setPage('c_pack', pack ? 'offered' : 'none')
    if (pack) {
      const raw = pack.main - pack.bonus
      RechargeComp.setText('mall_reward_name', formatMoney(raw))
      RechargeComp.setText('mall_buy.price', price)
      RechargeComp.getChild('lable_left')!.visible = pack.isFirstCharge && pack.bonus === raw
    }
    Trace.logPopupReliefFundDialog(price, this._fromScene, this._roomId, this.getRoomName())
  }

  /** Shows the rewards in their own window and closes this one. */
  protected showRewards(rewards: RewardRecord[], options: RewardOptions = { fromScene: RELIEF_SCENE }): void {
    AppEmbedModule.instance.showReciveRewardsComp(rewards, options)
    this.closeRewarded()
  }

  protected closeRewarded(): void {
    this._isReward = true
    this.onClose()
  }

  /**
   * Called when the player gets no free coins because he still has money in the bank: coins, or eggs (金蛋, another
   * currency). Offers to open the bank.
   */
  protected offerBank(question: string, infoType: 'assetBank' | 'bank'): void {
    askThen(question, () => {
      UrlJumper.jump(`qzgame://goto_userInfo?infoType=${infoType}`)
      this.onClose(true)
    })
  }

  protected getRoomName(): string {
    return roomMgr.getRoomNameById(this._roomId)
  }

  protected logClick(buttonName: string): void {
    Trace.logClickReliefFundButton(this._fromScene, RELIEF_SCENE, buttonName)
  }

  private suitablePack() {
    const packs = this._mallPrototypeAry.map(packOf)
    const minScore = this._minRoomScore
    const pack = choosePack(packs, this._reliefCgf, { minScore, maxPay: labelValue(MAX_PAY_LABEL) ?? 0 })
    const steps = downgradeSteps(this._reliefDownGradeCgf, mySelf.zb, labelsHold)
    return pack && rechargeDownModel(packs, pack, steps, minScore)
  }

  private async onBtnBuyClick(): Promise<void> {
    const { _curMallPrototype: pack, _fromScene: fromScene, _roomId: roomId } = this
    this.logClick('购买')
    if (!pack) return
    const bought = await buyMallItem({
      mallId: pack.itemId,
      syncPkgFlag: true,
      scenes: { openScenes: fromScene, buyScenes: RELIEF_SCENE },
      texts: { refused: '购买失败' },
      onLate: () => this.closeRewarded(),
      onChecksPassed: ({ itemId, displayName }, price) =>
        Trace.logClickMallItem(RELIEF_SCENE, itemId, fromScene, roomId, this.getRoomName(), displayName, price),
    })
    if (bought) this.showRewards(bought.rewards)
  }
}
