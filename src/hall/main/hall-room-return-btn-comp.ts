import { UiButton } from '../../platform/ui/button'

/** The way back from a game's rooms. Its title is the game's id, and what it shows is that game's title art. */
export class HallRoomReturnBtnComp extends UiButton {
  override get title(): string {
    return super.title
  }
  override set title(gameId: string) {
    this.icon = `ui://hallBase/${gameId}_title`
  }
}
