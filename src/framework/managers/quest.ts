import type { GivePackage } from '../../net/lobby/model/prototypes'
import type { Quest as QuestState } from '../../net/lobby/model/quest'

/**
 * A quest as screens read it. Its data is the `Quest` of `net/lobby`. Until the lobby or the room has sent this data,
 * all values are empty.
 */
export class Quest {
  private quest: QuestState | null = null

  constructor(quest?: QuestState | null) {
    this.data = quest
  }

  /** Null doesn't replace the data that was set before. */
  set data(quest: QuestState | null | undefined) {
    if (quest) this.quest = quest
  }

  get valid(): boolean {
    return this.quest !== null
  }
  get title(): string {
    return this.quest?.getTitle() ?? ''
  }
  get givePackage(): GivePackage {
    return this.quest?.getPackage() ?? {}
  }
  get givePkgItems(): NonNullable<GivePackage['givePkgItem']> {
    return this.givePackage.givePkgItem ?? []
  }

  get completed(): boolean {
    return this.quest?.isComplete() ?? false
  }
  get rewarded(): boolean {
    return this.quest?.isRewarded() ?? false
  }
  get finished(): boolean {
    return this.completed && this.rewarded
  }
  get rewardable(): boolean {
    return this.completed && !this.rewarded
  }

  /**
   * How often the player has finished the quest. While he is repeating the quest, the server's number already counts
   * the repetition, so 1 is subtracted.
   */
  get acceptedCount(): number {
    const accepted = this.quest?.getAccecpCount() ?? 0
    return this.finished ? accepted : Math.max(0, accepted - 1)
  }
  /** 0 for a quest that isn't repeated. */
  get repeatTimes(): number {
    return this.quest?.getMaxRepeatTimes() ?? 0
  }
  get leftTimes(): number {
    if (this.repeatTimes !== 0) return this.repeatTimes - this.acceptedCount
    return this.finished ? 0 : 1
  }

  // A quest may have several objectives. Screens show only the first one, so these getters tell only about the first.
  get eventCount(): number {
    return this.quest?.getEventCount(0) ?? 0
  }
  get reqEventCount(): number {
    return this.quest?.getReqEventCount(0) ?? 0
  }
  get leftEventCount(): number {
    return this.reqEventCount - this.eventCount
  }

  get doQuestUrl(): string {
    return this.quest?.getDoQuestUrl() ?? ''
  }
  get timeLimitType(): number {
    return this.quest?.getTimeLimitType() ?? 0
  }
  get timeLimitValue(): number {
    return this.quest?.getTimeLimitValue() ?? 0
  }
  /**
   * When the quest's template (the operator's description of the quest) was last set, in seconds of the server's clock.
   */
  get updateTime(): number {
    return this.quest?.getUpdateTime() ?? 0
  }
  get sort(): number {
    return this.quest?.getSort() ?? 0
  }
}
