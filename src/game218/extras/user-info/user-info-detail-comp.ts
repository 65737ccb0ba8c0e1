/*
 * Fills a player's info card, keeps it current and handles the taps inside it. `setPlayerInfo`
 * binds the item list, the switches and the events once; after that, the update events redraw the
 * list and the figures. Taps on items go to `OwnItems` in the player's own card and to `throwAt`
 * in another player's. Whether a tap throws one item or a volley is kept in `GameDataManager` by
 * player id, so the switches and `throwAt` share it without passing it on.
 */
import { EItemUseErr } from '../../../framework/core/enums'
import { EVT } from '../../../framework/core/evt'
import { mySelf } from '../../../framework/managers/my-self'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UserInfoSyncHelper } from '../../../framework/ui/user-info-sync-helper'
import { headUrl } from '../../../hall/common/head-url'
import { mvc } from '../../../net/core/mvc'
import type { UiButton } from '../../../platform/ui/button'
import { UiComponent } from '../../../platform/ui/component'
import { UiList } from '../../../platform/ui/list'
import { UiLoader } from '../../../platform/ui/loader'
import type { UiObject } from '../../../platform/ui/object'
import type { UiTouch } from '../../../platform/ui/touch'
import type { BasePlayer } from '../../client/base-player'
import { GameRoomEvent } from '../../client/game-client-interface'
import { GameDataManager, type GameItem } from '../../client/game-data-manager'
import { GameEvents } from '../../client/game-events'
import { type View, ViewId } from '../../client/global-def'
import { gameItems } from '../props/catalogue'
import { InteractiveItemModule } from '../props/interactive-item-module'
import { fillCell, stockOf } from './item-cell'
import { isNeedless, OwnItems } from './own-items'

const DOUBLE_SCORE_ITEM = 5
/**
 * Throws per tap while the switch for consecutive throws is on for the target; otherwise a tap
 * throws one.
 */
const VOLLEY = 10

/**
 * The info card of a player, with his score and other numbers, and with the items that can be thrown at him. The
 * player's own card shows the items that he can use.
 */
export class UserInfoDetailComp extends FuiComp {
  private readonly ui = this.parts({
    head_loader: UiLoader,
    honorary_comp: UiComponent,
    aristocrat_btn: UiComponent,
    list: UiList,
  })
  /**
   * Belongs to this card, so a newly opened card starts without the tap pauses and the awaited
   * item of the last one.
   */
  private readonly ownItems = new OwnItems()
  /** For each badge, the VIP level or the score whose picture is shown on the badge or is still being loaded. */
  private readonly badges = new Map<UiComponent, number>()

  /** Fills the info card. Called only once, because a new card is created whenever an info card is opened. */
  setPlayerInfo(view: View, player: BasePlayer): void {
    const isMine = view === ViewId.ME
    const items = gameItems(isMine ? 'useItem' : 'interactiveItem')
    const { list } = this.ui
    list.fill(items, fillCell)
    list.on('itemClick', (_cell: UiObject, index: number, touch: UiTouch) => {
      // `UserInfoComp` closes the card on a tap that reaches it, so a tap on an item must stop
      // here.
      touch.stopPropagation()
      if (isMine) this.ownItems.take(items[index]!)
      else this.throwAt(view, player, items[index]!)
    })
    if (!isMine) this.bindSwitches(player)
    UserInfoSyncHelper.destroyAuthButton()

    // Redraws everything, whichever event came. Repeats load no badge again, because `showBadge`
    // skips a value it already has.
    const show = () => {
      list.refresh()
      this.loadBaseInfo(player, isMine)
    }
    const { UseItem, UseInteractiveItem, GameUserUpdate } = GameRoomEvent
    for (const event of [UseItem, UseInteractiveItem, GameUserUpdate, GameEvents.UserInfoSynced])
      this.listen(event, show)
    for (const event of [
      EVT.SetPlayerAvatar,
      EVT.UseItemSuc,
      EVT.UpdateUserItem,
      EVT.GameUserUpdated,
      EVT.UpdatePlazaUser,
    ])
      this.listen(event, show)
    // A purchase can finish before the item is in the bag; this event then triggers its use. In
    // another player's card nothing is ever bought through `ownItems`, so the call returns at
    // once.
    this.listen(EVT.UpdateUserItem, () => this.ownItems.useArrived())
    // `isNeedless` is called for its message here: if the room refused a clearing item because the
    // score or charm isn't negative, the player learns the reason. For other items it stays
    // silent.
    this.listen(
      EVT.UseItemFail,
      ({ result, itemId }) => isMine && result === EItemUseErr.roomForbit && isNeedless(itemId),
    )
    this.loadBaseInfo(player, isMine)
  }

  private loadBaseInfo(player: BasePlayer, isMine: boolean): void {
    const { head_loader, aristocrat_btn, honorary_comp } = this.ui
    const { winRound, lostRound, drawRound, winRate, aristocratLevel, isFrozen } = player.chairData
    // The player's own picture and name come from `mySelf`, while charm and score come from the
    // seat's `player` in both kinds of card.
    head_loader.url = headUrl(isMine ? mySelf : player)
    this.setText('txt_nick', isMine ? mySelf.name : player.strName)
    this.setText('txt_charm', player.charm)
    this.setText('txt_score', player.score)
    // Without a finished round the text is a plain 0%, whatever `winRate` holds. Otherwise it has
    // two decimals: 50 becomes 50.00%.
    this.setText('txt_win_rate', winRound + lostRound + drawRound > 0 ? `${winRate.toFixed(2)}%` : '0%')
    this.setText('txt_win_round', winRound)
    const doubling = this.getChild('double_socre_img')
    if (doubling) doubling.visible = stockOf(DOUBLE_SCORE_ITEM).seconds > 0
    aristocrat_btn.grayed = isFrozen
    this.showBadge(aristocrat_btn, aristocratLevel, 'getAristocratLevelComp')
    this.showBadge(honorary_comp, player.score, 'getHonoraryTitleComp')
  }

  private async showBadge(
    holder: UiComponent,
    value: number,
    maker: 'getAristocratLevelComp' | 'getHonoraryTitleComp',
  ): Promise<void> {
    if (this.badges.get(holder) === value) return
    // Noted before the wait, so that another redraw with the same value doesn't start a second
    // load.
    this.badges.set(holder, value)
    const badge = await AppEmbedModule.instance[maker](value)
    // While the badge was loading, the card may have closed or the value may have changed. If the
    // score goes from 100 to 200 during the load, the badge for 100 is disposed of here and can't
    // replace the one for 200, even if it arrives last.
    if (!this.isAlive || this.badges.get(holder) !== value) return badge?.dispose()
    holder.removeChildren(true)
    if (badge) holder.addChild(badge)
  }

  private bindSwitches(player: BasePlayer): void {
    const data = GameDataManager.instance
    const { dwID: playerId } = player
    // The choice is stored by player id, so it is still set when a new card for the same player
    // opens.
    this.bindSwitch('btn_check_10', data.isTenConsecutiveInteractiveItem(playerId), (isOn) => {
      if (isOn) data.addTenConsecutiveInteractiveItem(playerId)
      else data.removeTenConsecutiveInteractiveItem(playerId)
    })
    this.bindSwitch('btn_silence', data.isPlayerSilenced(playerId), (isSilence) => {
      if (isSilence) data.addSilencePlayer(playerId)
      else data.removeSilencePlayer(playerId)
      // Tells the rest of the game about the change, after the stored state has been updated.
      mvc.send(GameEvents.SilencePlayer, { playerId, isSilence })
    }).visible = player.inPlay()
  }

  private bindSwitch(name: string, isOn: boolean, onChange: (isOn: boolean) => void): UiButton {
    const button = this.getChild<UiButton>(name)!
    button.selected = isOn
    button.onClick((touch) => {
      touch.stopPropagation()
      // Relies on the button having switched `selected` itself before this handler runs.
      onChange(button.selected)
    })
    return button
  }

  private throwAt(targetViewId: View, { dwID }: BasePlayer, { itemId: propId, mallId }: GameItem): void {
    const count = GameDataManager.instance.isTenConsecutiveInteractiveItem(dwID) ? VOLLEY : 1
    // The throw is announced only if the module accepts it. This card listens for the same event,
    // so its item list is redrawn too.
    if (InteractiveItemModule.instance.useInteractiveItem(propId, dwID, count, mallId))
      mvc.send(GameRoomEvent.UseInteractiveItem, { useViewId: ViewId.ME, targetViewId, propId, count, isLocal: true })
  }
}
