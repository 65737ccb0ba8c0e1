import { EVT } from '../../framework/core/evt'
import { FuiComp } from '../../framework/ui/fui-comp'
import { UiProgress } from '../../platform/ui/progress'
import { activityPacks } from '../shared/activity-window'
import { NEW_DAY } from '../shared/days'
import { ActiveStarModule } from './active-star-module'
import { minutesText } from './star-rules'

/** How long the player has to play for his next reward. Between the server's words it counts by itself. */
export class ActiveStarCircleProgressComp extends FuiComp {
  static readonly PACKS = activityPacks('actActiveStar')
  static readonly MAIN_PACK = 'actActiveStar'
  static readonly MAIN_NAME = 'CircleProgressComp'

  private readonly ui = this.parts({ progress_circle: UiProgress })
  private countdown = ''

  protected override onUiLoad(): void {
    this.icon = 'ui://activities/activeStar_btn'
    this.touchable = false
    for (const news of [EVT.QuestUpdated, EVT.QuestCreated, NEW_DAY] as const) this.listen(news, this.showQuest)
    this.showQuest()
  }

  private showQuest(): void {
    const quest = ActiveStarModule.getFirstActiveStarQuest()
    const breath = this.getTransition('reward')
    this.cancelSchedule(this.countdown)
    breath?.rewind()
    this.visible = !!quest
    if (!quest) return
    const { reqEventCount: asked, completed, rewarded } = quest
    let done = completed ? asked : Math.min(quest.eventCount, asked)
    this.showTime(done, asked)
    if (quest.rewardable) breath?.play()
    if (completed) this.setText('left_time', rewarded ? '已领取' : '可领取')
    // The last second is the server's to count.
    else this.countdown = this.schedule(1000, () => this.showTime(++done, asked), asked - done - 1)
  }

  private showTime(done: number, asked: number): void {
    this.ui.progress_circle.value = asked > 0 ? (done * 100) / asked : 0
    this.setText('left_time', minutesText(asked - done))
  }
}
