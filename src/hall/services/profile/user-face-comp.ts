/*
 * Lets the player pick a picture from a list and sends the choice to the lobby. `change` starts
 * the wait and the request. The window then closes through `finish`, once an update of the
 * player's data reports a new picture. If no answer comes, the callback of the wait decides
 * between success and failure.
 */
import { EVT } from '../../../framework/core/evt'
import { mySelf } from '../../../framework/managers/my-self'
import { plazaCtrl } from '../../../framework/session/plaza-ctrl'
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { LobbyWait } from '../../../framework/ui/lobby-wait'
import { toast } from '../../../framework/ui/tell'
import { UpdateDefine } from '../../../net/defs/update-define'
import { UserDefine } from '../../../net/defs/user-def'
import { UiButton } from '../../../platform/ui/button'
import { UiList } from '../../../platform/ui/list'
import { PROFILE_PACKS } from './packs'

/** The window where the player chooses one of the built-in pictures. */
export class UserFaceComp extends FuiWinComp {
  static readonly PACKS = PROFILE_PACKS
  static readonly MAIN_PACK = 'userInfo'
  static readonly MAIN_NAME = 'UserFaceCompt'

  private readonly ui = this.parts({ list: UiList, btn_change: UiButton, btn_close: UiButton })
  private readonly wait = new LobbyWait()

  protected override registEvents(): void {
    this.ui.btn_close.onClick(this.closeWin, this)
    this.ui.btn_change.onClick(this.change, this)
    // The event also reports other changes to the player's data, which must not close the window.
    this.listen(EVT.UpdatePlazaUser, (fields) => fields.includes(UpdateDefine.USER_FIELD_FACE_ID) && this.finish())
  }

  protected override onUiLoad(): void {
    this.ui.list.selectedIndex = mySelf.faceId
  }

  protected override onDispose(): void {
    // `finish` doesn't end the wait itself, so it is ended here, however the window goes away.
    this.wait.end()
  }

  private change(): void {
    const faceId = this.ui.list.selectedIndex
    // Without a new choice there is nothing to send, and the window closes at once.
    if (faceId < 0 || faceId === mySelf.faceId) {
      this.finish()
      return
    }
    // The wait starts before the request, so it is already on when the answer arrives. If it runs
    // out, the player's data is compared once more, because the picture may have changed after
    // all.
    this.wait.begin(() => (mySelf.faceId === faceId ? this.finish() : toast('头像修改失败，请重试')))
    plazaCtrl.modifyProfile({ [UserDefine.USER_ATTR_FACE_ID]: faceId })
  }

  private finish(): void {
    toast('头像修改成功!')
    this.closeWin()
  }
}
