/*
 * Lets the window that invites to the game pop up only for players who hold at least
 * `DEFAULT_ROOM_MIN_SCORE` coins, which is 100000.
 */
import { mySelf } from '../../framework/managers/my-self'
import { WindowActivity } from '../shared/window-activity'
import { EightWildsGuideMainComp } from './eight-wilds-guide-main-comp'
import { DEFAULT_ROOM_MIN_SCORE } from './eight-wilds-module'

export class EightWildsGuideActivity extends WindowActivity {
  protected readonly Window = EightWildsGuideMainComp

  override checkPopUp(): boolean {
    return mySelf.happybean >= DEFAULT_ROOM_MIN_SCORE
  }
}
