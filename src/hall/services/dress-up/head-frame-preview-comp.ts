/*
 * Puts the player's own picture, the name of a head frame and a close button into one window.
 * `SelfHeadComp` draws the picture and the frame, so this class only passes on the item and the
 * name it is given.
 */
import { packsOf } from '../../../framework/ui/fui-package-manager'
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { UiButton } from '../../../platform/ui/button'
import { UiText } from '../../../platform/ui/text'
import { SelfHeadComp } from './self-head-comp'

/** Shows the player's own picture in a head frame that comes with a VIP level. */
export class HeadFramePreviewComp extends FuiWinComp {
  static readonly PACKS = packsOf('hall', 'aristocrat', 'common')
  static readonly MAIN_PACK = 'aristocrat'
  static readonly MAIN_NAME = 'HeadFramePreviewComp'
  /**
   * The embedded `SelfHeadComp` contains a `HeadFrameComp` in turn, so the window takes over its
   * links for both.
   */
  static get COMP_LINKS() {
    return SelfHeadComp.COMP_LINKS
  }

  private readonly ui = this.parts({ head: SelfHeadComp, txt_name: UiText, btn_close: UiButton })

  protected override registEvents(): void {
    this.ui.btn_close.onClick(this.closeWin, this)
  }

  showWithData(itemId: number, name: string): void {
    this.ui.txt_name.text = name
    this.ui.head.wear(itemId)
  }
}
