/*
 * Keeps a button, an offer to buy and a panel of cards in step with the player's items and the
 * course of the hand. Changes in the room, the player or his items lead to `refresh`, which
 * derives the display anew and hides it all when no hand is running. Using or buying the item only
 * sends a request; the panel opens later, when a refresh finds the item in use. `isCollapsed`
 * carries the player's wish to keep the panel closed across these refreshes.
 */
import { EVT } from '../../../framework/core/evt'
import { logger } from '../../../framework/core/logger'
import { mySelf } from '../../../framework/managers/my-self'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { toast } from '../../../framework/ui/tell'
import { UiButton } from '../../../platform/ui/button'
import { UiGroup } from '../../../platform/ui/group'
import type { UiObject } from '../../../platform/ui/object'
import { UiText } from '../../../platform/ui/text'
import { CrashDef, CrashErrorCode } from '../../../shell/report/crash-def'
import { currentClient } from '../../client/current-client'
import { GameClientEvent, GameRoomEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { ViewId } from '../../client/global-def'
import { TABLE_PACKS } from '../packs'
import { isHandRunning } from '../start/starting'
import { CardsHelpOrdinaryComp } from './cards-help-ordinary-comp'
import { countText, type PriceFaults, priceOf } from './items'
import { SameColorLinkSignComp } from './same-color-link-sign-comp'

/**
 * The numbers are page indexes of the `state` controller, so they must match the order of its
 * pages.
 */
export enum CARDS_HELP_CLTR {
  onlyBtn = 0,
  buy = 1,
  showInfo = 2,
}

const PRICE_FAULTS: PriceFaults = {
  event: CrashDef.xvGamingFail,
  noService: CrashErrorCode.Game218CardsHelpServiceFail,
  noTemplate: CrashErrorCode.Game218CardsHelpConfigFail,
}

/**
 * Events of the connection to the lobby, and their names in the log. The lobby sends the player's items. If the number
 * of his card counters is wrong, the log shows what happened to the connection.
 */
const LOBBY_TAGS = [
  [EVT.PlazaConnectSuc, 'connectSuc'],
  [EVT.StartAuthLogin, 'startAuthLogin'],
  [EVT.LoginSuccess, 'loginSuccess'],
  [EVT.PlazaUserCreate, 'userCreate[背包应重发]'],
  [EVT.PlazaInited, 'plazaInited'],
  [EVT.LoginTimeout, 'loginTimeout'],
  [EVT.LoginError, 'loginError'],
  [EVT.LoginReset, 'loginReset'],
  [EVT.LoginOut, 'loginOut'],
] as const

/** The card counter: an item that is used or bought for one hand, and opens the panel of unseen cards. */
export class CardsHelpComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'CardsHelp'
  static get COMP_LINKS() {
    return {
      'ui://gMain/CardsHelpOrdinaryComp': CardsHelpOrdinaryComp,
      'ui://gMain/StraightFlushTip': SameColorLinkSignComp,
    }
  }

  private readonly ui = this.parts({
    btn_use: UiButton,
    btn_buy: UiButton,
    txt_item_count: UiText,
    txt_buy_info: UiText,
    group_red_tips: UiGroup,
    card_detail_comp: CardsHelpOrdinaryComp,
  })
  /**
   * True if the player has closed the panel of unseen cards. The panel then stays closed until he opens it, or until
   * the next hand begins.
   */
  private isCollapsed = false

  protected override registEvents(): void {
    // The `state` setter alone decides whether the button looks selected. If a press flipped the
    // button by itself, its look could differ from the panel.
    this.ui.btn_use.changeStateOnClick = false
    this.ui.btn_use.onClick(this.onUse, this)
    this.ui.btn_buy.onClick(this.onBuy, this)
    this.listen(GameRoomEvent.GameInitFrameComplete, () => this.begin('restore'))
    this.listen(GameClientEvent.GameCanPlay, () => {
      // Cleared before `begin`, whose refresh opens the panel only while this flag is false.
      this.isCollapsed = false
      this.begin('play')
    })
    // Shows the panel again after cards were played, but doesn't force it open if the player
    // closed it.
    this.listen(GameClientEvent.GameOutCard, () => this.isInUse && !this.isCollapsed && this.showDetial())
    this.listen(GameRoomEvent.UseItem, ({ pos }) => pos === ViewId.ME && this.refresh('used'))
    this.listen(GameClientEvent.GameUserDataUpdate, () => this.refresh('tools'))
    this.listen(EVT.UpdateUserItem, (itemId) => itemId === currentClient()?.jipaiqiId && this.refresh('bag'))
    this.listen(EVT.GameUserUpdated, () => this.refresh('room user'))
    this.listen(EVT.UpdatePlazaUser, () => this.refresh('lobby user'))
    this.listen(GameClientEvent.GameEnd, this.end)
    this.listen(GameEvents.TableCleared, this.end)
    for (const [event, tag] of LOBBY_TAGS) this.listen(event, () => logger.debug(`[cardHelp] plazaNet: ${tag}`))
  }

  protected override onUiAttached(): void {
    if (currentClient()?.isInitComplete) this.begin('mounted')
    else this.end()
  }

  /** Moves the button to `place`, where the bottom bar leaves room for it. */
  standAt(place: UiObject): void {
    const { btn_use } = this.ui
    btn_use.x = place.x
    // The button is aligned first, so that the relation starts from equal left edges.
    btn_use.addRelation(place, 'left-left')
  }

  showDetial(): void {
    this.ui.card_detail_comp.show()
    this.state = CARDS_HELP_CLTR.showInfo
  }

  sendUserCardsHelp(): void {
    const client = currentClient()
    // Lets the panel open by itself as soon as a refresh finds the item in use.
    this.isCollapsed = false
    client?.sendUseTool(client.jipaiqiId, 1)
  }

  getCardHelpItemPrice(mallItemId: number): number {
    return priceOf(mallItemId, PRICE_FAULTS)
  }

  private get state(): CARDS_HELP_CLTR {
    return this.getController('state')!.selectedIndex
  }
  private set state(state: CARDS_HELP_CLTR) {
    this.setPage('state', state)
    this.ui.btn_use.selected = state === CARDS_HELP_CLTR.showInfo
  }

  private get isInUse(): boolean {
    const client = currentClient()
    // Without an item id nothing can be in use, so an id of 0 is never looked up below.
    if (!client?.jipaiqiId) return false
    const { jipaiqiId, toolStateMap, myChairId } = client
    const isCarried = client.getSelfPlayer()?.chairData.toolInfo.some(({ toolId }) => toolId === jipaiqiId)
    // Either source is enough: the tools in the player's own chair data, or the state map, keyed
    // by chair and then by item. If the player's data is absent, the map decides alone.
    return isCarried || !!toolStateMap[myChairId]?.[jipaiqiId]
  }

  private begin(reason: string): void {
    // Set before the refresh, because the refresh may show the panel at once.
    this.ui.card_detail_comp.mainCard = currentClient()?.nowMainCard ?? 0
    this.refresh(reason)
  }

  private end(): void {
    this.isCollapsed = false
    this.state = CARDS_HELP_CLTR.onlyBtn
    this.ui.card_detail_comp.resetData()
    this.visible = false
  }

  private refresh(reason: string): void {
    logger.debug('[cardHelp] refresh: ', reason)
    const client = currentClient()
    if (!client) return
    if (!isHandRunning()) {
      this.end()
      return
    }
    const held = mySelf.getItemNum(client.jipaiqiId)
    this.visible = true
    this.ui.txt_item_count.text = countText(held)
    this.ui.group_red_tips.visible = held > 0
    this.ui.txt_buy_info.setVar('price', this.getCardHelpItemPrice(client.jipaiqiMallId))
    // This also closes an open offer to buy, whatever caused the refresh.
    if (!this.isInUse) this.state = CARDS_HELP_CLTR.onlyBtn
    else if (!this.isCollapsed) this.showDetial()
  }

  private onUse(): void {
    const client = currentClient()
    if (!client) return
    const { onlyBtn, buy, showInfo } = CARDS_HELP_CLTR
    // Must read the state before the lines below change it. The flag becomes true only if this
    // press closes an open panel.
    this.isCollapsed = this.state === showInfo
    if (this.isCollapsed) this.state = onlyBtn
    else if (this.isInUse) this.showDetial()
    else if (mySelf.getItemNum(client.jipaiqiId) > 0) this.sendUserCardsHelp()
    else this.state = this.state === onlyBtn ? buy : onlyBtn
  }

  /** Buys a card counter and uses it at once. The player has none, so the server takes the price from his coins. */
  private onBuy(): void {
    const client = currentClient()
    if (!client) return
    const left = mySelf.happybean - this.getCardHelpItemPrice(client.jipaiqiMallId)
    // Both limits must hold, so the larger one counts. With 5000 coins and a price of 300, 4700
    // are left; limits of 4800 and 1000 then refuse the purchase, while a limit of exactly 4700
    // would allow it.
    if (left < Math.max(client.lockHbNum, roomCtrl.scoreMin)) toast('游戏中请保留足够的财富！')
    else this.sendUserCardsHelp()
  }
}
