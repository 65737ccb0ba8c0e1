import { EVT } from '../../framework/core/evt'
import type { ActivityShowData } from '../../framework/services/activity-service'
import type { PopupScene } from '../../framework/services/popup-service'
import { mvc } from '../../net/core/mvc'
import type { UiLoader } from '../../platform/ui/loader'
import { UIEvents } from '../../shell/common/ui-events'
import { NEW_DAY } from '../shared/days'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { ComerWelfareComp } from './comer-welfare-comp'
import { ComerWelfareEvent } from './comer-welfare-event'
import { ComerWelfareModule, ComerWelfareType } from './comer-welfare-module'

export class ComerWelfareEntry extends entryOf('ComerWelfare', '') {
  override loadEntry(loader: UiLoader): void {
    loader.url = `ui://activities/${ComerWelfareModule.type === ComerWelfareType.NEW ? 'newer' : 'recall'}_btn`
  }
  override getEntryName(): string {
    return ComerWelfareModule.name
  }
}

/** Rewards for a new player in his first week, and for a returning player in the week after a long absence. */
export class ComerWelfareActivity extends WindowActivity {
  protected readonly Window = ComerWelfareComp
  protected override readonly Entry = ComerWelfareEntry
  protected override readonly redTip = ComerWelfareModule.redTip

  override preload(): void {
    const refreshEntry = () => {
      // Updates whether the player is new, returning or neither. In the hall the activity's button does this too, but
      // the table has no such button.
      ComerWelfareModule.refreshType()
      mvc.send(UIEvents.ACTIVITY_ENTRY_REFRESH, this.name)
    }
    // Checks every second whether the player's week of welfare is over, because no event reports the end of the week.
    const watch = (before: number) =>
      this.later(1000, () => {
        const left = ComerWelfareModule.secondsLeft()
        if (before > 0 && left === 0) refreshEntry()
        watch(left)
      })
    watch(ComerWelfareModule.secondsLeft())
    mvc.on(NEW_DAY, refreshEntry, this)
    mvc.on(EVT.UpdateUserItem, (itemId) => ComerWelfareModule.isMarker(itemId) && refreshEntry(), this)
    for (const news of [EVT.QuestUpdated, ComerWelfareEvent.GetReward] as const)
      mvc.on(news, () => ComerWelfareModule.refreshRedTip(), this)
  }

  override isActive(): boolean {
    return ComerWelfareModule.refreshType()
  }

  protected override async refreshRedTip(): Promise<void> {
    await ComerWelfareModule.signin?.load()
    ComerWelfareModule.refreshRedTip()
  }

  override show(data?: ActivityShowData): void {
    if (this.isActive()) super.show(data)
  }

  override checkPopUp(scene: PopupScene): boolean {
    if (!this.isActive()) return false
    if (scene === 'signInPlaza') return ComerWelfareModule.type === ComerWelfareType.NEW
    return scene === 'backPlaza' && ComerWelfareModule.hasReward()
  }
}
