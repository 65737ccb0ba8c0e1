/*
 * Draws the level once on loading and again after each `UpdateAristocratInfo`. A tap jumps to the
 * VIP page with the scene name stored by `logClick`, then runs the stored report.
 */
import { EVT } from '../../../framework/core/evt'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiButton } from '../../../platform/ui/button'
import { UrlJumper } from '../../../shell/start/url-jumper'
import { AristocratModule, MAX_LEVEL } from './aristocrat-module'

/** The badge of the player's own VIP level. A tap opens the VIP page. */
export class AristocratBtn extends FuiComp {
  private readonly ui = this.parts({ aristocrat_level: UiButton })
  private fromScene = ''
  private report?: () => void

  protected override bindUi(): void {
    this.ui.aristocrat_level.onClick(() => {
      UrlJumper.jump(`qzgame://goto_aristocrat?fromScene=${this.fromScene}`)
      this.report?.()
    })
  }

  protected override registEvents(): void {
    this.listen(EVT.UpdateAristocratInfo, this.updateAristocratLevel)
  }

  protected override onUiLoad(): void {
    this.updateAristocratLevel()
  }

  /**
   * Logs nothing itself. It stores what the next taps will use, and until it is called the scene
   * name in the jump is empty.
   */
  logClick(fromScene: string, report?: () => void): void {
    this.fromScene = fromScene
    this.report = report
  }

  updateAristocratLevel(): void {
    // A level above `MAX_LEVEL` is drawn as `MAX_LEVEL`.
    this.setPage('level', Math.min(AristocratModule.instance.getAristocratLevel(), MAX_LEVEL))
  }
}
