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
  /** The quest, and the seconds that the server has counted for it. */
  private told = ''

  protected override onUiLoad(): void {
    this.icon = 'ui://activities/activeStar_btn'
    this.touchable = false
    for (const news of [EVT.QuestCreated, NEW_DAY] as const) this.listen(news, this.showQuest)
    this.listen(EVT.QuestUpdated, (id) => ActiveStarModule.checkActiveStarQuests(id) && this.showQuest())
    this.schedule(1000, this.tick)
    this.showQuest()
  }

  private showQuest(): void {
    const first = ActiveStarModule.getFirstActiveStarQuest()
    const breath = this.getTransition('reward')
    breath?.rewind()
    this.visible = !!first
    if (!first) return
    const { id, quest } = first
    const { reqEventCount, completed, rewarded } = quest
    const counted = completed ? reqEventCount : Math.min(quest.eventCount, reqEventCount)
    const told = `${id}: ${counted}`
    // The server counts the seconds of a hand when the hand ends. If it repeats the old number during the hand, as after
    // a lost line, the ring keeps its own.
    if (told !== this.told) this.done = counted
    this.told = told
    this.asked = reqEventCount
    this.showTime()
    if (quest.rewardable) breath?.play()
    if (completed) this.setText('left_time', rewarded ? '已领取' : '可领取')
  }

  private tick(): void {
    // The ring counts the seconds itself, but not the last one: only the server says that the quest is complete.
    if (!isCounted() || this.done + 1 >= this.asked) return
    this.done++
    this.showTime()
  }

  private showTime(): void {
    const { done, asked } = this
    this.ui.progress_circle.value = asked > 0 ? (done * 100) / asked : 0
    this.setText('left_time', minutesText(asked - done))
  }
}
