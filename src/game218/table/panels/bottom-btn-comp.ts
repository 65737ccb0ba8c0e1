import { mySelf } from '../../../framework/managers/my-self'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { toast } from '../../../framework/ui/tell'
import { UiButton } from '../../../platform/ui/button'
import { UiObject } from '../../../platform/ui/object'
import { CardViewManager, type Selection } from '../../client/card-view-manager'
import { currentClient } from '../../client/current-client'
import { GameClientEvent, GameRoomEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { GameShare, type View, ViewId } from '../../client/global-def'
import { gameScreens } from '../../client/screens'
import { type Hint, tiper } from '../../rules/tip-helper'
import { ChatComp } from '../menu/chat-comp'
import { SameColorLinkSignComp } from './same-color-link-sign-comp'

const { GAME_SCENE_FREE, GAME_SCENE_DIS_CARD, GAME_SCENE_OUT_CARD } = GameShare

const mine = (act: () => void) => (view: View) => view === ViewId.ME && act()

/**
 * The bar at the bottom of the table, with the buttons for arranging, straight flushes, the chat and the microphone.
 */
export class BottomBtnComp extends FuiComp {
  static get COMP_LINKS() {
    return { 'ui://gMain/BottomBtnComp': BottomBtnComp, 'ui://gMain/SameColorLinkSignComp': SameColorLinkSignComp }
  }

  private readonly ui = this.parts({
    btn_chat: UiButton,
    btn_sort: UiButton,
    btn_onekey_sort: UiButton,
    same_color_sign_comp: SameColorLinkSignComp,
    counter_pos: UiObject,
  })
  /**
   * For each suit, the straight flushes in the hand. When the player presses the button of a suit, the first straight
   * flush of its list is selected.
   */
  private straightFlushes = new Map<number, Hint[]>()
  /** True from the player's tribute until his hand has changed. Meanwhile he can't arrange his cards. */
  private isExchanging = false

  /** Where the button of the card counter stands. */
  get counterPlace(): UiObject {
    return this.ui.counter_pos
  }

  protected override bindUi(): void {
    const { btn_chat, btn_sort, btn_onekey_sort, same_color_sign_comp } = this.ui
    btn_chat.onClick(() => ChatComp.open())
    btn_sort.onClick(this.arrange, this)
    btn_onekey_sort.onClick(this.arrangeAll, this)
    same_color_sign_comp.setOnSuitClick((suit) => this.pick(suit))
  }

  protected override registEvents(): void {
    const showByScene = mine(() => this.showByScene())
    const exchange = mine(() => this.setExchanging(true))
    this.listen(GameRoomEvent.GameInitFrameComplete, this.restore)
    this.listen(GameRoomEvent.GameUserReady, showByScene)
    this.listen(
      GameRoomEvent.GameUserLeft,
      mine(() => this.show(false)),
    )
    this.listen(GameClientEvent.GameStart, () => this.setExchanging(false))
    this.listen(GameClientEvent.GameDisCard, this.findStraightFlushes)
    this.listen(GameClientEvent.GameStartDoubleScene, this.showByScene)
    this.listen(GameClientEvent.GameStartJinGong, this.showByScene)
    this.listen(GameClientEvent.GameStartHuanGong, this.showByScene)
    this.listen(GameClientEvent.GameJinGong, exchange)
    this.listen(GameClientEvent.GameHuanGong, exchange)
    this.listen(GameEvents.GongPaiHandSynced, this.onExchanged)
    this.listen(GameClientEvent.GameCanPlay, this.onCanPlay)
    // Waits for the next frame, because the current frame is busy with showing the played cards.
    this.listen(GameClientEvent.GameOutCard, () => this.scheduleOnce(16, () => this.findStraightFlushes()))
    this.listen(GameClientEvent.GameTuoGuan, this.updateTouchable)
    this.listen(GameEvents.HandCardSelected, this.onSelected)
    this.listen(GameClientEvent.GameFriendCardUpdate, this.putToolsAway)
    this.listen(GameClientEvent.GameEnd, this.putToolsAway)
    this.listen(GameEvents.TableCleared, () => {
      this.putToolsAway()
      // Also hides the chat button if the player has no seat, because then he has nobody to chat with.
      if (!currentClient()?.getTable()) this.show(false)
    })
  }

  protected override onUiLoad(): void {
    if (currentClient()?.isInitComplete) this.restore()
    else this.show(false)
  }

  private restore(): void {
    if ((currentClient()?.getGameScene() ?? GAME_SCENE_FREE) >= GAME_SCENE_OUT_CARD) this.isExchanging = false
    this.showByScene()
    this.findStraightFlushes()
    this.onSelected({ cards: [] })
  }

  private onCanPlay(): void {
    this.onExchanged()
    this.show(true)
  }

  private onExchanged(): void {
    this.setExchanging(false)
    this.findStraightFlushes()
  }

  private showByScene(): void {
    const scene = currentClient()?.getGameScene() ?? GAME_SCENE_FREE
    this.show(scene !== GAME_SCENE_FREE && scene !== GAME_SCENE_DIS_CARD)
  }

  private show(isInHand: boolean): void {
    const { btn_chat, btn_onekey_sort } = this.ui
    const client = currentClient()
    // Despite the names, the value 1 of `cHasChat` hides the chat button, and the value 1 of `cHasVoice` hides the
    // microphone.
    const isSilent = roomCtrl.box || mySelf.inTeam
    const hasVoice = !!gameScreens.VoiceMgr?.instance.isVoiceAvailable()
    this.setPage('cHasChat', Number(isSilent))
    this.setPage('cHasVoice', Number(!hasVoice))
    this.setPage('corner', isSilent && !hasVoice ? 'free' : 'taken')
    btn_chat.visible = isInHand
    btn_onekey_sort.visible = client?.boxCreateOption.OpenLiPai !== '0'
    this.setPage('tools', isInHand && client?.getSelfPlayer()?.chairData.dwCardNum ? 'shown' : 'away')
    this.updateTouchable()
  }

  /** Hides the buttons for arranging, because the player has no cards left. The chat stays. */
  private putToolsAway(): void {
    this.setPage('tools', 'away')
    this.setPage('cClearReset', 'Clearup')
    this.setExchanging(false)
  }

  private setExchanging(isExchanging: boolean): void {
    this.isExchanging = isExchanging
    this.updateTouchable()
  }

  private updateTouchable(): void {
    const { btn_chat, btn_sort, btn_onekey_sort, same_color_sign_comp } = this.ui
    const isAuto = currentClient()?.getSelfPlayer()?.chairData.bTuoGuan ?? false
    btn_chat.enabled = !isAuto
    for (const tool of [btn_sort, btn_onekey_sort, same_color_sign_comp]) tool.enabled = !isAuto && !this.isExchanging
  }

  /**
   * Decides what the arrange button does. If the hand has arranged groups, and no card is selected or only cards of a
   * single group, the button breaks up arranged groups. In all other cases, the button makes a group of the selected
   * cards.
   */
  private onSelected({ cards }: Pick<Selection, 'cards'>): void {
    const groups = CardViewManager.inst.getClearupStacks()
    const undoes = groups.some((group) => cards.every((card) => group.includes(card)))
    this.setPage('cClearReset', undoes ? 'Reset' : 'Clearup')
  }

  private arrange(): void {
    if (this.getController('cClearReset')?.selectedPage === 'Reset') CardViewManager.inst.onClearUpResetClick()
    else CardViewManager.inst.onClearUpButtonClick()
    this.findStraightFlushes()
  }

  private arrangeAll(): void {
    CardViewManager.inst.quicksort((isChanged) => {
      if (!isChanged || !this.isAlive) return
      this.setPage('cClearReset', 'Reset')
      this.findStraightFlushes()
      toast('一键理牌成功！')
    })
  }

  private findStraightFlushes(): void {
    const found = tiper.searchTongHuaSorted(CardViewManager.inst.getSortHandCards())
    this.straightFlushes = found
    this.ui.same_color_sign_comp.setTipsBtnStatus((suit) => !!found.get(suit)?.length)
  }

  private pick(suit: number): void {
    const [next, ...rest] = this.straightFlushes.get(suit) ?? []
    if (!next) return
    this.straightFlushes.set(suit, [...rest, next])
    CardViewManager.inst.setSelection(next, true)
  }
}
