import { EVT } from '../../framework/core/evt'
import { ServiceCenter } from '../../framework/core/service-center'
import { mySelf } from '../../framework/managers/my-self'
import type { PopupParams } from '../../framework/services/popup-service'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { mvc } from '../../net/core/mvc'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import { UrlJumper } from '../../shell/start/url-jumper'
import { ClientString } from './client-string'
import { countsCoins } from './purse'

// What is offered to a player whom a room doesn't take.

type Buttons = 1 | 2

function ask(message: string, buttonMod: Buttons, onAgree: () => unknown): void {
  AppEmbedModule.instance.showAlert(message, { buttonMod }, (_alert, agreed) => {
    if (agreed) onAgree()
  })
}

export function offerBank(buttons: Buttons): void {
  ask(ClientString.STRING_HPBEANS_MAX, buttons, () => UrlJumper.jump('qzgame://goto_userInfo?infoType=assetBank'))
}

export function offerHigherRoom(buttons: Buttons, goThere: () => unknown): void {
  ask(ClientString.STRING_KICKED_OUT_ROOM_SCORE_HIGHER_SETTING, buttons, goThere)
}

export function tellNoRoom(): void {
  AppEmbedModule.instance.showAlert(ClientString.STRING_NO_SUITABLE_ROOM, { buttonMod: 1 })
}

/** Whether one of the operator's popups is open now. A chain that has none ends before it returns. */
function showsSupplement(params: PopupParams): boolean {
  const popups = ServiceCenter.instance.getService('PopupService')
  let isOpen = !!popups
  const ended = () => {
    isOpen = false
  }
  mvc.on(EVT.PopupFlowFinished, ended)
  popups?.startPopup('supplement', params)
  mvc.off(EVT.PopupFlowFinished, ended)
  return isOpen
}

/** Relief and offers run out in the course of a day; the shop is always there. */
export function offerSupplement(params: PopupParams): void {
  if (showsSupplement(params)) return
  const room = theObjectMgr.getRoom(params.roomId ?? 0)
  const shop = AppEmbedModule.instance
  if (room && !countsCoins(room)) ask(ClientString.STRING_WEALTH_NOT_ENOUGH_RECHARGE, 2, () => shop.openShop('wealth'))
  else if (mySelf.happybean >= (params.minScore ?? 0)) tellNoRoom()
  else ask(ClientString.STRING_HPBEANS_NOT_ENOUGH_RECHARGE, 2, () => shop.openShop('hpbean'))
}
