/*
 * Takes a typed code, parses it with `readGameCode` and passes the result to `watch`, which closes
 * this window once the recording has opened. If opening fails, the window stays, so the player can
 * correct the code.
 */
import { define } from '../../framework/core/define'
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import { toast } from '../../framework/ui/tell'
import { UiButton } from '../../platform/ui/button'
import { UiObject } from '../../platform/ui/object'
import { readGameCode } from './game-code'
import { REPLAY_PACKS, watch } from './watching'

/** The window in which the player opens a recording by its code. It can be a recording of any player. */
export class ReplaySeachWin extends FuiWinComp {
  static PACKS = REPLAY_PACKS
  static MAIN_PACK = 'actReplay'
  static MAIN_NAME = 'ReplaySeachWin'

  private readonly ui = this.parts({ textInput_Id: UiObject, btn_Ok: UiButton, btn_close: UiButton })

  protected override bindUi(): void {
    this.ui.btn_close.onClick(() => this.closeWin())
    this.ui.btn_Ok.onClick(() => this.search())
    this.ui.textInput_Id.on('submit', () => this.search())
  }

  private search(): void {
    const text = this.ui.textInput_Id.text.trim()
    const code = readGameCode(text, define.GameId)
    // Empty input gets a request to enter a code, while unreadable input is called wrong.
    if (!code) toast(text ? '对局号错误' : '请输入回放编号')
    else watch(this, code)
  }
}
