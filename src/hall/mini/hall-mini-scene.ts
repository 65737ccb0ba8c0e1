import { logger } from '../../framework/core/logger'
import { mySelf } from '../../framework/managers/my-self'
import { mvc } from '../../net/core/mvc'
import { TOVI } from '../../sdk/core/service'
import { UIEvents } from '../../shell/common/ui-events'
import { hasConsent, keepConsent } from '../../shell/loading/consent'
import { EProtocolAgreeStatus } from '../../shell/loading/protocol-comp'
import { HallScene } from '../main/hall-scene'
import { MAIN_GAME_ID } from '../rooms/node-props'
import { ComplianceComp } from './compliance-comp'
import { wasGuided } from './hall-mini-guide-comp'
import { HallMiniMainComp } from './hall-mini-main-comp'

/** A link is followed only a moment after the hall stands. */
const isInvited = () => mySelf.inTeam || !!TOVI.Service.instance().getLaunchOptions()?.query?.teamId

/** The mini-game has no login page, so its hall asks for the consent; and it shows a newcomer where to begin. */
export class HallMiniScene extends HallScene {
  protected override readonly Main = HallMiniMainComp
  protected override readonly teamNotice = null

  protected override checkFirstEntry(): void {
    if (!hasConsent()) this.askConsent().catch((error) => logger.error('HallScene: 挂载 ComplianceComp 失败', error))
    // Gifts and offers lead into other games, away from the friend who waits.
    else if (isInvited()) mvc.once(UIEvents.RETURN_TO_HALL_FROM_TEAM_DONE, () => super.checkFirstEntry(), this)
    else super.checkFirstEntry()
  }

  /** The gifts of a first login start a game, so they follow the guide. Popups give way to it. */
  protected override greet(): void {
    if (!this.trySendPlazaGuide()) super.greet()
    else if (mySelf.firstLogin) mvc.once(UIEvents.SHOW_ROOM_MAIN, () => super.greet(), this)
  }

  /** Whether it has begun: the player may be on another page already. */
  private trySendPlazaGuide(): boolean {
    if (wasGuided() || mySelf.findUserGameInfo(MAIN_GAME_ID)?.getPlayRounds()) return false
    mvc.send(UIEvents.PLAZA_GUIDE)
    return wasGuided()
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
