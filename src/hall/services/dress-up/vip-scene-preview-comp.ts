import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { UiButton } from '../../../platform/ui/button'
import { UiObject } from '../../../platform/ui/object'
import { UiText } from '../../../platform/ui/text'
import { DressupMgr } from './dressup-mgr'
import { showScene } from './show-scene'

/**
 * The VIP page's preview of a table scene that comes with a VIP level, as large as the screen. The shop has a
 * `ScenePreviewComp` of its own.
 */
export class ScenePreviewComp extends FuiWinComp {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/aristocrat' }]
  static readonly MAIN_PACK = 'aristocrat'
  static readonly MAIN_NAME = 'ScenePreviewComp'

  private readonly ui = this.parts({ effect: UiObject, txt_name: UiText, btn_close: UiButton })

  protected override registEvents(): void {
    this.ui.btn_close.onClick(this.closeWin, this)
  }

  showWithData(itemId: number, name = DressupMgr.instance.getDressupItem(itemId)?.name ?? ''): void {
    this.ui.txt_name.text = name
    showScene(this.ui.effect, itemId, '[Aristocrat-ScenePreviewComp]')
  }
}
