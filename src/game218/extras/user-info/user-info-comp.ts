import { FuiComp } from '../../../framework/ui/fui-comp'
import { currentClient } from '../../client/current-client'
import { GameClientEvent, GameRoomEvent } from '../../client/game-client-interface'
import type { View } from '../../client/global-def'
import { isHandEnding } from '../../table/start/starting'
import { ITEM_PACKS } from '../props/catalogue'
import { UserInfoDetailComp } from './user-info-detail-comp'

/** Shows the info card of the player on a seat, until the next tap. */
export class UserInfoComp extends FuiComp<{ view: View }> {
  static PACKS = ITEM_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'UserInfoComp'
  static get COMP_LINKS() {
    return {
      'ui://gMain/MyUserInfoDetailComp': UserInfoDetailComp,
      'ui://gMain/OtherUserInfoDetailComp': UserInfoDetailComp,
    }
  }

  protected override registEvents(): void {
    this.onClick(this.dispose, this)
    this.listen(GameClientEvent.GameEnd, this.dispose)
    this.listen(GameRoomEvent.GameUserLeft, (view) => view === this.createData.view && this.dispose())
  }

  override onBackKey(): void {
    this.dispose()
  }

  protected override onUiAttached(): void {
    const { view } = this.createData
    const player = currentClient()?.getPlayerWithPos(view)
    // The info card doesn't open while the result of a hand is shown, because the card would cover the result.
    if (!player || isHandEnding()) {
      this.dispose()
      return
    }
    this.setPage('pos', view)
    this.getChild<UserInfoDetailComp>(`userinfo_comp_${view}`)!.setPlayerInfo(view, player)
    this.play('show')
  }
}
