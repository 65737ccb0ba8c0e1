import { EVT } from '../../framework/core/evt'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { FuiComp } from '../../framework/ui/fui-comp'
import { PlayMethod, playMethodOf } from '../../hall/rooms/node-props'
import { UiProgress } from '../../platform/ui/progress'
import { activityPacks } from '../shared/activity-window'
import { NEW_DAY } from '../shared/days'
import { ActiveStarModule } from './active-star-module'
import { minutesText } from './star-rules'

const COUNTED: readonly number[] = [PlayMethod.ClassicTamblo, PlayMethod.NoShuffleTamblo].map(Number)

/** In a hand that counts. Private rooms don't, whatever they play. */
function isCounted(): boolean {
  const { self, box, roomNode } = roomCtrl
  return !!self?.inPlay() && !box && !!roomNode && COUNTED.includes(playMethodOf(roomNode))
}

/** How long the player has to play for his next reward. During a hand that counts it runs by itself. */
export class ActiveStarCircleProgressComp extends FuiComp {
  static readonly PACKS = activityPacks('actActiveStar')
  static readonly MAIN_PACK = 'actActiveStar'
  static readonly MAIN_NAME = 'CircleProgressComp'

  private readonly ui = this.parts({ progress_circle: UiProgress })
  /** Seconds. */
  private done = 0
  private asked = 0
  private wasCounted = false

  protected override onUiLoad(): void {
    this.icon = 'ui://activities/activeStar_btn'
    this.touchable = false
    for (const news of [EVT.QuestCreated, NEW_DAY] as const) this.listen(news, this.showQuest)
    this.listen(EVT.QuestUpdated, (id) => ActiveStarModule.checkActiveStarQuests(id) && this.showQuest())
    this.schedule(1000, this.tick)
    this.showQuest()
  }

  private showQuest(): void {
    const quest = ActiveStarModule.getFirstActiveStarQuest()
    const breath = this.getTransition('reward')
    this.wasCounted = isCounted()
    breath?.rewind()
    this.visible = !!quest
    if (!quest) return
    const { reqEventCount, completed, rewarded } = quest
    this.asked = reqEventCount
    this.done = completed ? reqEventCount : Math.min(quest.eventCount, reqEventCount)
    this.showTime()
    if (quest.rewardable) breath?.play()
    if (completed) this.setText('left_time', rewarded ? '已领取' : '可领取')
  }

  private tick(): void {
    // After a hand the server's count holds.
    if (isCounted() !== this.wasCounted) this.showQuest()
    // The last second is the server's to count.
    if (!this.wasCounted || this.done + 1 >= this.asked) return
    this.done++
    this.showTime()
  }

  private showTime(): void {
    const { done, asked } = this
    this.ui.progress_circle.value = asked > 0 ? (done * 100) / asked : 0
    this.setText('left_time', minutesText(asked - done))
  }
}
