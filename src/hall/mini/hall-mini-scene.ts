import { logger } from '../../framework/core/logger'
import { mySelf } from '../../framework/managers/my-self'
import { mvc } from '../../net/core/mvc'
import { TOVI } from '../../sdk/core/service'
import { UIEvents } from '../../shell/common/ui-events'
import { hasConsent, keepConsent } from '../../shell/loading/consent'
import { EProtocolAgreeStatus } from '../../shell/loading/protocol-comp'
import { MAIN_GAME_ID } from '../main/entries/game-def'
import { HallScene } from '../main/hall-scene'
import { ComplianceComp } from './compliance-comp'
import { wasGuided } from './hall-mini-guide-comp'
import { HallMiniMainComp } from './hall-mini-main-comp'

/** The mini-game has no login page, so its hall asks for the consent; and it shows a newcomer where to begin. */
export class HallMiniScene extends HallScene {
  protected override readonly Main = HallMiniMainComp

  protected override checkFirstEntry(): void {
    if (!hasConsent()) this.askConsent().catch((error) => logger.error('HallScene: 挂载 ComplianceComp 失败', error))
    // Gifts and offers lead into other games, away from the friend who waits.
    else if (!mySelf.inTeam) super.checkFirstEntry()
  }

  protected override trySendPlazaGuide(): boolean {
    if (wasGuided() || mySelf.findUserGameInfo(MAIN_GAME_ID)?.getPlayRounds()) return false
    mvc.send(UIEvents.PLAZA_GUIDE)
    return true
  }

  private async askConsent(): Promise<void> {
    const dialog = await ComplianceComp.mountToRoot(false, { isModal: true, onlyOne: true })
    if (!this.isValid) return dialog.dispose()
    dialog.setAgreeCallback((answer) => {
      if (answer === EProtocolAgreeStatus.Refuse) return TOVI.Service.instance().exit()
      keepConsent(true)
      this.checkFirstEntry()
    })
  }
}
