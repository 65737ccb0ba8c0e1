import type { ActivityShowData } from '../../framework/services/activity-service'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { GreatRebateMainComp } from './great-rebate-main-comp'
import { GreatRebateModule } from './great-rebate-module'

export const GreatRebateEntry = entryOf('GreatRebate', '超值返利')

export class GreatRebateActivity extends WindowActivity {
  protected readonly Window = GreatRebateMainComp
  protected override readonly Entry = GreatRebateEntry

  initGameModule(loseScore: number, roomMode: number, roomId: number, gameId: number): void {
    GreatRebateModule.initGameModule({ loseScore, roomMode, roomId, gameId })
  }

  /**
   * Gives the window the room in which the player lost, for the analytics. He may be in another room when the window
   * opens.
   */
  override show({ fromScene }: ActivityShowData = {}): void {
    super.show({ fromScene, roomId: GreatRebateModule.getGiftInfo()?.roomId })
  }

  override checkPopUp(): boolean {
    return GreatRebateModule.getGiftInfo() !== null
  }
}
