/*
 * Shows how a private room ended and lets the player play on or leave. On opening, it marks the
 * game as ending, fills the player panels and plays the animation for the outcome. `isDissolved`
 * then decides what the buttons do: while the room lasts, the player can get ready for more hands,
 * and afterwards both buttons lead out. Either way `close` runs first or along the way, which also
 * ends the result.
 */
import { EVT } from '../../../framework/core/evt'
import { getService } from '../../../framework/core/service-center'
import { randomShare } from '../../../framework/core/texts'
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { BOX_CONTINUE_SETTING_KEY } from '../../../hall/box/continue-setting'
import { share, sharePictureUrl } from '../../../hall/common/share'
import { mvc } from '../../../net/core/mvc'
import { UiButton } from '../../../platform/ui/button'
import { currentClient } from '../../client/current-client'
import { GameEndState, GameInstance } from '../../client/game-instance'
import { GameShare } from '../../client/global-def'
import type { HandEnd } from '../../client/settlement'
import { closeResult } from '../../table/start/starting'
import { FriendPlayerComp } from './friend-player-comp'

/**
 * The window with the final standings of a private room. It opens after the last hand, or when the room was dissolved.
 */
export class FriendEndResultComp extends FuiWinComp<{ gameEndData: HandEnd }> {
  static PACKS = [{ bundle: 'game218', path: 'fui/gEnd' }]
  static MAIN_PACK = 'gEnd'
  static MAIN_NAME = 'FriendEndResultComp'
  static get COMP_LINKS() {
    return { 'ui://gEnd/PlayerComp': FriendPlayerComp }
  }

  private readonly ui = this.parts({ share: UiButton, continue: UiButton, btn_Exit: UiButton })
  private isDissolved = false

  protected override registEvents(): void {
    const { ui } = this
    ui.share.onClick(() => {
      const { title, image } = randomShare('common')
      share({ title, imageUrl: sharePictureUrl(image) })
    })
    ui.continue.onClick(this.onContinue, this)
    ui.btn_Exit.onClick(this.exit, this)
    this.listen(EVT.BoxRoomDismissed, this.onDissolved)
  }

  protected override onUiAttached(): void {
    const game = GameInstance.instance
    game.gameEndState = GameEndState.Ending
    // The room may have been dissolved before this window began to listen, so the stored flag is
    // checked as well as the event.
    if (game.boxDismissed) this.onDissolved()

    const { playerData } = this.createData.gameEndData
    // Puts the players of type 0 last and keeps the order otherwise: types 0, 1, 0, 1 become 1, 1,
    // 0, 0. `toSorted` makes a copy, so the data of the hand's end stays untouched.
    const ownPairFirst = playerData.toSorted((a, b) => Number(a.type === 0) - Number(b.type === 0))
    for (const [place, player] of ownPairFirst.entries())
      this.getChild<FriendPlayerComp>(`player${place}`)!.player = player
    // The first player of type 1 decides the outcome. If there is none, the total is 0, which
    // shows a draw.
    const total = playerData.find(({ type }) => type === 1)?.totalScore ?? 0
    const outcome = total > 0 ? 'win' : total < 0 ? 'loss' : 'draw'
    this.setPage('ctrl_isDraw', outcome)
    this.play('show')
    if (outcome !== 'draw') this.play(outcome)
  }

  /**
   * A click beside the window does nothing, so the player has to choose a button.
   */
  protected override onMaskClick(): void {}

  onContinue(): void {
    if (this.isDissolved) {
      this.leave(true)
      return
    }
    currentClient()?.resetBoxTotalScore()
    this.close()
    GameInstance.instance.ready()
  }

  exit(): void {
    // While the room lasts, this leads to the hall's page for private rooms. Once it is dissolved,
    // the other button does that, and this one leaves without the wish.
    this.leave(!this.isDissolved)
  }

  private onDissolved(): void {
    this.isDissolved = true
    this.ui.continue.title = '返回大厅'
    // Deletes the stored result of the room. Otherwise the same standings would open again when the room closes.
    Object.assign(GameInstance.instance, { boxDismissed: false, boxDismissEndData: null })
  }

  /** With `toBoxes`, the hall opens on its page for private rooms. */
  private leave(toBoxes: boolean): void {
    const wish = { continue: true, gameId: GameShare.GAME_ID }
    // The wish is stored before the event goes out, so that it is in place when listeners react.
    if (toBoxes) getService('SessionStateService')?.setPending(BOX_CONTINUE_SETTING_KEY, wish)
    this.close()
    mvc.send(EVT.BoxRoomDismissed)
  }

  private close(): void {
    this.dispose()
    closeResult()
  }
}
