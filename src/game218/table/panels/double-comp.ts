import { EVT } from '../../../framework/core/evt'
import { mySelf } from '../../../framework/managers/my-self'
import { MallPriceType } from '../../../framework/services/mall-enums'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { toast } from '../../../framework/ui/tell'
import { buyMallItem, mallItem } from '../../../hall/common/purchase'
import { mvc } from '../../../net/core/mvc'
import type { Point } from '../../../platform/base/geometry'
import { UiButton } from '../../../platform/ui/button'
import { UiObject } from '../../../platform/ui/object'
import { UiText } from '../../../platform/ui/text'
import { CrashDef, CrashErrorCode } from '../../../shell/report/crash-def'
import { currentClient } from '../../client/current-client'
import type { GamePayloads } from '../../client/event-payloads'
import type { GameClient } from '../../client/game-client'
import { GameClientEvent, GameRoomEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { GameShare, ViewId } from '../../client/global-def'
import { Utils } from '../../client/utils'
import { logClick } from '../log-click'
import { TABLE_PACKS } from '../packs'
import { DoubleType, doublingChoices } from './doubling'
import { countText, type PriceFaults, priceOf } from './items'

const PRICE_FAULTS: PriceFaults = {
  event: CrashDef.xvGameReadyFail,
  noService: CrashErrorCode.Game218DoubleServiceFail,
  noTemplate: CrashErrorCode.Game218DoubleConfigFail,
}

const PAY_SCENES = { openScenes: '游戏内', rechargeJumpReason: 'Z币不足', buyScenes: '超级加倍' }

/**
 * If the hand is higher than this many pixels, the buttons move up. Otherwise the hand would cover the price below the
 * buttons.
 */
const FREE_HEIGHT = 292

const cardsHeld = ({ superDoubleCard }: GameClient) => mySelf.getItemNum(superDoubleCard.itemId)

/**
 * The buttons with which the player doubles the stake, between the deal and the first play. The buttons stay until the
 * server has accepted his choice.
 */
export class DoubleComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'DoubleComp'
  static readonly DoubleType = DoubleType

  private readonly ui = this.parts({
    btn_no_double: UiButton,
    btn_double: UiButton,
    btn_super_double: UiButton,
    txt_count: UiText,
    txt_price: UiText,
    clock_pos: UiObject,
  })
  private isBuying = false
  /**
   * True from the moment when the app orders a super double card (an item) until the player has the item or the buttons
   * close. When the item comes, the app tells the server about it, but only once.
   */
  private isCardAwaited = false
  /**
   * True from the purchase of a super double card (an item) until the next hand offers the buttons. During this time no
   * second item is bought, even if the lobby hasn't reported the first one yet.
   */
  private hasBought = false

  protected override registEvents(): void {
    this.ui.btn_no_double.onClick(() => this.choose(DoubleType.None))
    this.ui.btn_double.onClick(() => this.choose(DoubleType.Double, '加倍'))
    this.ui.btn_super_double.onClick(() => this.choose(DoubleType.SuperDouble, '超级加倍'))
    this.listen(GameClientEvent.GameStartDoubleScene, () => {
      this.isCardAwaited = false
      this.offer(currentClient()?.doubleTimesTime)
    })
    this.listen(GameRoomEvent.GameInitFrameComplete, this.restore)
    this.listen(GameClientEvent.GameUserDouble, (view) => view === ViewId.ME && this.close())
    this.listen(GameClientEvent.GameDoubleEnd, this.close)
    this.listen(GameEvents.TableCleared, () => this.visible && this.close())
    this.listen(GameClientEvent.NeedBuyDoubleTool, this.buyCard)
    // Tells the server of the super double card as soon as the lobby reports the card. The lobby can do this before it
    // answers the purchase, and even if no answer comes.
    this.listen(EVT.UpdateUserItem, () => {
      const client = currentClient()
      if (client && cardsHeld(client) > 0) this.tellOfCard(true)
    })
    this.listen(GameEvents.HandCardsHeightChanged, ({ height }) => {
      this.y = Math.min(0, FREE_HEIGHT - height)
      this.moveClock()
    })
  }

  protected override onUiAttached(): void {
    this.visible = false
    if (currentClient()?.isInitComplete) this.restore()
  }

  protected override onWinSizeChanged(): void {
    this.moveClock()
  }

  private get clockPlace(): Point {
    const { x, y } = this.ui.clock_pos.rectIn(this)
    return { x, y: this.y + y }
  }

  private moveClock(): void {
    if (this.visible) mvc.send(GameEvents.ResetClockPos, this.clockPlace)
  }

  private restore(): void {
    const client = currentClient()
    if (client?.getGameScene() !== GameShare.GAME_SCENE_DOUBLE_TIMES) this.visible = false
    else if (client.getSelfPlayer()?.chairData.maskDoubleTime === false) this.offer(client.leftTime)
    else this.close()
  }

  private offer(seconds = 0): void {
    const client = currentClient()
    if (!client) return
    this.hasBought = false
    const { btn_double, btn_super_double, txt_count, txt_price } = this.ui
    const held = cardsHeld(client)
    const { canDouble, canSuperDouble } = doublingChoices({ ...client.superDoubleCard, coins: mySelf.happybean, held })
    txt_price.text = Utils.formatMoney(priceOf(client.superDoubleCard.mallItemId, PRICE_FAULTS))
    txt_count.text = countText(held)
    this.setPage('state', held > 0 ? 1 : 0)
    btn_double.enabled = canDouble
    btn_super_double.enabled = canSuperDouble
    this.visible = true
    this.play('show')
    const { x, y } = this.clockPlace
    if (seconds > 0) mvc.send(GameEvents.ResetClock, { time: seconds, x, y, scale: 0.8, shakeTime: 3, isHide: false })
    if (!canDouble && !canSuperDouble) this.choose(DoubleType.None)
  }

  private close(): void {
    this.visible = false
    this.isCardAwaited = false
    mvc.send(GameEvents.ResetClock, { isHide: true })
  }

  private choose(choice: DoubleType, buttonName = ''): void {
    const client = currentClient()
    if (!client) return
    client.sendDoubleTimes(choice, client.superDoubleCard.itemId, 1)
    if (buttonName) logClick(buttonName)
  }

  /**
   * Buys a super double card (an item). The server asks the app for this at each press of the button. But the player
   * needs only one, so further requests are ignored.
   */
  private async buyCard({ chairId, isNeedBuyFlag }: GamePayloads['NeedBuyDoubleTool']): Promise<void> {
    const client = currentClient()
    if (!client || chairId !== client.myChairId || !isNeedBuyFlag) return
    if (cardsHeld(client) > 0 || this.isBuying || this.hasBought) return
    const mallId = client.superDoubleCard.mallItemId
    if (!mallItem(mallId)) return
    this.isBuying = true
    this.isCardAwaited = true
    const order = { mallId, priceType: MallPriceType.Hpbean, scenes: PAY_SCENES, silent: true, isForNow: true }
    const isBought = !!(await buyMallItem(order))
    this.isBuying = false
    if (!isBought && !this.hasBought && this.isAlive) toast('超级加倍未成功')
    this.tellOfCard(isBought)
  }

  private tellOfCard(hasCome: boolean): void {
    if (!this.isCardAwaited) return
    this.isCardAwaited = !hasCome
    this.hasBought = hasCome
    currentClient()?.sendUserBuyDoubleToolState(DoubleType.SuperDouble, hasCome)
  }
}
