import { killTweens, tween } from '../../platform/ui/tween'
import { HallGameEntryComp } from '../main/entries/hall-game-entry-comp'

const SLIDE = { way: 500, seconds: 0.33 }

/**
 * The hall's big buttons in the mini-game build of this app. One of them opens the team's page. The buttons slide in.
 */
export class HallMiniGameEntryComp extends HallGameEntryComp {
  protected override readonly layoutPack = 'miniHall'

  playEnterAnimation(): void {
    killTweens(this)
    this.x = SLIDE.way
    tween<HallMiniGameEntryComp>(this, SLIDE.seconds, { x: 0 }, { ease: 'expoOut' })
  }

  finishEnterAnimation(): void {
    killTweens(this, true)
  }
}
