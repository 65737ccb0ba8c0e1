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

/** Whether the player is in a hand whose time counts for the quests. Hands in private rooms never count. */
function isCounted(): boolean {
  const { self, box, roomNode } = roomCtrl
  return !!self?.inPlay() && !box && !!roomNode && COUNTED.includes(playMethodOf(roomNode))
}

/** The ring on the activity's button. It shows how long the player must still play for his next reward. */
export class ActiveStarCircleProgressComp extends FuiComp {
  static readonly PACKS = activityPacks('actActiveStar')
  static readonly MAIN_PACK = 'actActiveStar'
  static readonly MAIN_NAME = 'CircleProgressComp'

  private readonly ui = this.parts({ progress_circle: UiProgress })
  /** Seconds that the player has played. */
  private done = 0
  /** Seconds that the player must play to complete the quest. */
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
    // When a hand begins or ends, the ring shows the seconds that the server has counted.
    if (isCounted() !== this.wasCounted) this.showQuest()
    // The ring counts the seconds itself, but not the last one: only the server says that the quest is complete.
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
