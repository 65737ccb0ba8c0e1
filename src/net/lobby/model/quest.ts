import type { ByteArchive } from '../../core/byte-archive'
import type { ClientPacket } from '../../core/client-packet'
import { readLengthForm } from '../../core/length-update'
import { serverNow } from '../../core/server-clock'
import type { Fields } from '../../core/update-mask'
import { UpdateDefine } from '../../defs/update-define'
import { type GivePackage, QuestPrototype } from './prototypes'

const noTemplate = new QuestPrototype(0)

let messages = 0

/** The player's progress in a quest. */
export class Quest {
  status = UpdateDefine.QUEST_STATUS_NONE
  rewarded = false
  eventCounts = [0, 0, 0, 0, 0, 0]
  acceptCount = 0
  /**
   * The number of the last message about this quest. Messages about all quests are counted together, so of two copies
   * of a quest the one with the higher number is newer.
   */
  messageNumber = 0
  private updateTime = 0
  private template: QuestPrototype | null = null

  constructor(private readonly id: number) {}

  /**
   * Sets the quest's description (`template`). With null, the quest gets an empty description. The description of
   * another quest is ignored.
   */
  reset(template: QuestPrototype | null): void {
    if (!template) this.template = new QuestPrototype(this.id)
    else if (template.questId === this.id) this.template = template
  }

  getId(): number {
    return this.id
  }
  /** When a server last told something about the quest, in seconds of the servers' time. */
  getUpdateTime(): number {
    return this.updateTime
  }
  getStatus(): number {
    return this.status
  }
  setStatus(status: number): void {
    this.status = status
  }
  /** Whether the quest has ended. Also true for a quest that was given up or has failed. */
  isComplete(): boolean {
    return this.status > UpdateDefine.QUEST_STATUS_ACCEPT
  }
  isRewarded(): boolean {
    return this.rewarded
  }
  setRewarded(rewarded: boolean): void {
    this.rewarded = rewarded
  }
  getEventCount(i: number): number {
    return this.eventCounts[i] ?? 0
  }
  setEventCount(i: number, count: number): void {
    if (i in this.eventCounts) this.eventCounts[i] = count
    this.noteMessage()
  }
  getAccecpCount(): number {
    return this.acceptCount
  }

  getMinLevel(): number {
    return this.told('minLevel')
  }
  getLogo(): string {
    return this.told('logo')
  }
  getLevel(): number {
    return this.told('level')
  }
  getQuestType(): number {
    return this.told('questType')
  }
  getPrevQuestId(): number {
    return this.told('prevQuestId')
  }
  getNextQuestId(): number {
    return this.told('nextQuestId')
  }
  getTitle(): string {
    return this.told('title')
  }
  getDetails(): string {
    return this.told('details')
  }
  getTimeLimitType(): number {
    return this.told('timeLimitType')
  }
  getTimeLimitValue(): number {
    return this.told('timeLimitValue')
  }
  getObjectiveText(i: number): string {
    return this.told('objectiveText')[i] ?? ''
  }
  getReqEventCount(i: number): number {
    return this.told('reqEventCount')[i] ?? 0
  }
  getDoQuestUrl(): string {
    return this.told('doQuestUrl')
  }
  getSort(): number {
    return this.told('sort')
  }
  getGameId(): number {
    return this.told('gameId')
  }
  getCategoryId(): number {
    return this.told('category').categoryId ?? 0
  }
  getPackage(): GivePackage {
    return this.told('givePkg')
  }
  getTimeRange(): string {
    return this.told('timeRange')
  }
  getQuestFlags(): number {
    return this.told('questFlags')
  }
  getMaxRepeatTimes(): number {
    return this.told('maxRepeatTimes')
  }

  /**
   * A value of the quest's description (`template`). If the content files have left the value out, gives the default of
   * `QuestPrototype`.
   */
  private told<K extends keyof QuestPrototype>(key: K): QuestPrototype[K] {
    return this.template?.[key] || noTemplate[key]
  }

  updateField(message: ClientPacket | ByteArchive): void {
    readLengthForm(message, this, questFields)
    this.noteMessage()
  }

  private noteMessage(): void {
    this.messageNumber = ++messages
    this.updateTime = Math.floor(serverNow() / 1000)
  }
}

export const questFields: Fields<Quest> = {
  [UpdateDefine.USER_QUEST_FIELD_STATUS]: ['uint32', 'status'],
  [UpdateDefine.USER_QUEST_FIELD_REWARD]: ['bool', 'rewarded'],
  [UpdateDefine.USER_QUEST_FIELD_EVENT1]: ['uint32', 'eventCounts', 0],
  [UpdateDefine.USER_QUEST_FIELD_EVENT2]: ['uint32', 'eventCounts', 1],
  [UpdateDefine.USER_QUEST_FIELD_EVENT3]: ['uint32', 'eventCounts', 2],
  [UpdateDefine.USER_QUEST_FIELD_EVENT4]: ['uint32', 'eventCounts', 3],
  [UpdateDefine.USER_QUEST_FIELD_EVENT5]: ['uint32', 'eventCounts', 4],
  [UpdateDefine.USER_QUEST_FIELD_EVENT6]: ['uint32', 'eventCounts', 5],
  [UpdateDefine.USER_QUEST_FIELD_ACCEPT_TIMES]: ['uint32', 'acceptCount'],
}
