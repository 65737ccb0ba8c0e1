import { EVT } from '../../framework/core/evt'
import { getService } from '../../framework/core/service-center'
import { mySelf } from '../../framework/managers/my-self'
import type { PopupParams } from '../../framework/services/popup-service'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { askThen } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import { UrlJumper } from '../../shell/start/url-jumper'
import { ClientString } from './client-string'
import { countsCoins } from './purse'

// Alerts and popups for a player who can't enter a room. They offer him the bank, another room or more coins.

type Buttons = 1 | 2

export function offerBank(buttons: Buttons): void {
  askThen(ClientString.STRING_HPBEANS_MAX, () => UrlJumper.jump('qzgame://goto_userInfo?infoType=assetBank'), buttons)
}

export function offerHigherRoom(buttons: Buttons, goThere: () => unknown): void {
  askThen(ClientString.STRING_KICKED_OUT_ROOM_SCORE_HIGHER_SETTING, goThere, buttons)
}

export function tellNoRoom(): void {
  AppEmbedModule.instance.showAlert(ClientString.STRING_NO_SUITABLE_ROOM, { buttonMod: 1 })
}

/**
 * Starts the operator's popups for a player with too few coins, and returns whether one has opened. If none opens,
 * `startPopup` sends the event `PopupFlowFinished` before it returns.
 */
function showsSupplement(params: PopupParams): boolean {
  const popups = getService('PopupService')
  let isOpen = !!popups
  const ended = () => {
    isOpen = false
  }
  mvc.on(EVT.PopupFlowFinished, ended)
  popups?.startPopup('supplement', params)
  mvc.off(EVT.PopupFlowFinished, ended)
  return isOpen
}

/**
 * Offers more coins to the player. If the operator has no popup for him, for example because he has already had the
 * day's free coins, he is asked to go to the shop.
 */
export function offerSupplement(params: PopupParams): void {
  if (showsSupplement(params)) return
  const room = theObjectMgr.getRoom(params.roomId ?? 0)
  const shop = AppEmbedModule.instance
  if (room && !countsCoins(room)) askThen(ClientString.STRING_WEALTH_NOT_ENOUGH_RECHARGE, () => shop.openShop('wealth'))
  else if (mySelf.happybean >= (params.minScore ?? 0)) tellNoRoom()
  else askThen(ClientString.STRING_HPBEANS_NOT_ENOUGH_RECHARGE, () => shop.openShop('hpbean'))
}
