import type { GivePackage } from '../../net/lobby/model/prototypes'
import type { Quest as QuestState } from '../../net/lobby/model/quest'

/**
 * Gives screens the values of a quest. All values are empty until the lobby or the room has sent the quest's data (the
 * class `Quest` in `net/lobby`).
 */
export class Quest {
  private quest: QuestState | null = null

  constructor(quest?: QuestState | null) {
    this.data = quest
  }

  /** Setting null keeps the earlier data. */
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
   * How often the player has finished the quest and got its reward. Until he has the reward, the server's number
   * already counts the present run (also the first one), so 1 is subtracted.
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

  // A quest may have several objectives. Screens show only the first objective, so these getters give the numbers of
  // the first objective.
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
  /** When a server last told something about the quest, in seconds of the servers' time. */
  get updateTime(): number {
    return this.quest?.getUpdateTime() ?? 0
  }
  get sort(): number {
    return this.quest?.getSort() ?? 0
  }
}
