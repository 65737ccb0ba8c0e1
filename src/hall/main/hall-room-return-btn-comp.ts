import { UiButton } from '../../platform/ui/button'
import { urlExists } from '../../platform/ui/packages'
import { GameDef } from './entries/game-def'

/**
 * The back button of the room list. When its title is set to a game's id, it shows that game's title picture, or the
 * game's name if there is no picture.
 */
export class HallRoomReturnBtnComp extends UiButton {
  override get title(): string {
    return super.title
  }
  override set title(gameId: string) {
    const art = `ui://hallBase/${gameId}_title`
    this.icon = urlExists(art) ? art : ''
    this.setText('txt_game', urlExists(art) ? '' : (GameDef.getGameName(Number(gameId)) ?? ''))
  }
}
