import { logger } from '../../../framework/core/logger'
import type { IActivityPopup, LabelChecker, PopupService } from '../../../framework/services/popup-service'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { labelsHold } from '../../common/label-condition'
import { isShortOfCoins, reliefsLeft } from './standing'

type ClaimsLeft = () => number

const reliefTrigger = (claimsLeft: ClaimsLeft): IActivityPopup => ({
  popUpName: () => 'relief',

  checkPopUp: () => claimsLeft() > 0 && isShortOfCoins(),

  triggerPopup: (_scene, { minScore, fromScene, roomId } = {}) =>
    AppEmbedModule.instance.showRelief({ minRoomScore: minScore, fromScene, roomId }),
})

/**
 * Registers the relief window, which gives free coins to a player who has hardly any. It is the only popup that belongs
 * to no activity.
 */
export const PopCommond = {
  register(service: PopupService, claimsLeft: ClaimsLeft): void {
    logger.info('[App-PopCommond] 注册救济金弹窗')
    service.registerPopupCustom('relief', reliefTrigger(claimsLeft))
  },
}

export const PopupChecker: LabelChecker = { checkLables: labelsHold }

/**
 * `claimsLeft` tells how often the player can still get free coins today. The normal build and the mini-game build of
 * this app count that differently.
 */
export const popupLoader = (claimsLeft: ClaimsLeft) => ({
  loadPopups(service: PopupService): void {
    service.initChecker(PopupChecker)
    PopCommond.register(service, claimsLeft)
  },
})

export const PopupLoader = popupLoader(reliefsLeft)
