import { logger } from '../../framework/core/logger'
import { mySelf } from '../../framework/managers/my-self'
import { WindowActivity } from '../shared/window-activity'
import { EightWildsGuideMainComp } from './eight-wilds-guide-main-comp'
import { DEFAULT_ROOM_MIN_SCORE } from './eight-wilds-module'

export class EightWildsGuideActivity extends WindowActivity {
  protected readonly Window = EightWildsGuideMainComp

  override preload(): void {
    logger.info('[App-EightWildsGuide] 预加载')
  }

  override checkPopUp(): boolean {
    return mySelf.happybean >= DEFAULT_ROOM_MIN_SCORE
  }
}
