import { EVT } from '../../../framework/core/evt'
import { mySelf } from '../../../framework/managers/my-self'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { countSeconds } from '../../../framework/ui/count-seconds'
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { mvc } from '../../../net/core/mvc'
import { UiButton } from '../../../platform/ui/button'
import { GameEvents } from '../../client/game-events'
import { END_PACKS } from '../packs'
import { offerCoinsHere } from './starting'

const SECONDS = 5

/**
 * Asks the player whether he wants to play another hand with his mate. If the player doesn't answer in time, this
 * counts as a refusal.
 */
export class TeamInviteComp extends FuiWinComp<{ targetId: number }> {
  static PACKS = END_PACKS
  static MAIN_PACK = 'gEnd'
  static MAIN_NAME = 'TeamInviteComp'

  private readonly ui = this.parts({ btn_continue: UiButton, btn_refuse: UiButton, btn_close: UiButton })

  protected override registEvents(): void {
    this.ui.btn_continue.onClick(this.agree, this)
    this.ui.btn_refuse.onClick(this.closeWin, this)
    this.ui.btn_close.onClick(this.closeWin, this)
    // Closes this window when the team plays on without the player's answer. This happens if the player has sent his
    // mate the same question, and the mate has agreed.
    this.listen(EVT.TeamCheckOver, () => this.dispose())
  }

  protected override onUiLoad(): void {
    const show = (left: number) => {
      this.ui.btn_refuse.title = `拒绝(${left})`
    }
    countSeconds(this, SECONDS, show, () => this.closeWin())
  }

  override closeWin(): void {
    this.answer(false)
  }

  private agree(): void {
    this.cancelAllSchedules()
    this.ui.btn_refuse.title = '拒绝'
    if (mySelf.happybean < roomCtrl.scoreMin) offerCoinsHere(0, roomCtrl.scoreMin, '游戏内准备按钮')
    else this.answer(true)
  }

  private answer(agrees: boolean): void {
    roomCtrl.answerContinue(this.createData.targetId, agrees)
    if (agrees) mvc.send(GameEvents.TeamInviteAgreed)
    this.dispose()
  }
}
