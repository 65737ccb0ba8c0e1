import { killTweens, tween } from '../../platform/ui/tween'
import { HallGameEntryComp } from '../main/entries/hall-game-entry-comp'

const SLIDE = { way: 500, seconds: 0.33 }

/** The hall's cards, with the team's among them. They slide in. */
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
