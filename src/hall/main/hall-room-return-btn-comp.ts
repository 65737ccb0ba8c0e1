import { UiButton } from '../../platform/ui/button'
import { urlExists } from '../../platform/ui/packages'
import { GameDef } from './entries/game-def'

/** The way back from a game's rooms. Its title is the game's id; it shows that game's title art, or else its name. */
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
