import { mvc } from '../../net/core/mvc'
import { theMyself } from '../../net/lobby/model/plaza-user'
import type { Quest as QuestState } from '../../net/lobby/model/quest'
import { guarded } from '../../platform/base/errors'
import type { Ending } from '../../sdk/http/ending'
import { getQuestAward } from '../../sdk/http/endpoints'
import { M_ERR_UNCOMPLETE, STGKEY } from '../core/define'
import { EVT } from '../core/evt'
import { poll } from '../core/in-time'
import { laterSingletons } from '../core/later-singletons'
import { logger } from '../core/logger'
import { getService } from '../core/service-center'
import { storage } from '../core/storage'
import { timer } from '../core/timer'
import { claim } from '../services/claim'
import { toast } from '../ui/tell'
import { Quest } from './quest'
import { fillQuestTemplate } from './quest-templates'

const MAX_RETRIES = 3
const RETRY_MS = 400

/**
 * Gives the quest's data from the lobby or from the room, whichever is newer. But once the lobby's data says that the
 * quest is complete, gives the lobby's data, because only the lobby knows whether the reward was taken.
 */
function findQuest(id: number): QuestState | null {
  const [lobby, room] = [theMyself.findQuest(id), laterSingletons.roomCtrl?.self?.findQuest(id)]
  return room && (!lobby || (!lobby.isComplete() && room.messageNumber > lobby.messageNumber)) ? room : lobby
}

/** Whether the server has refused a reward because the server doesn't know yet that the quest is complete. */
export const isTooEarly = (ending: Ending): ending is Extract<Ending, { end: 'refused' }> =>
  ending.end === 'refused' && ending.code === M_ERR_UNCOMPLETE

/** The player's quests and their rewards. */
export class QuestManager {
  private readonly views = new Map<number, Quest>()
  /** The ids of the quests whose reward the app takes as soon as the quest is complete. */
  private readonly wanted = new Set<number>()
  private listArrived = false

  constructor() {
    mvc.on(EVT.LoginOut, this.forget, this)
  }

  /** Reads all quests from the operator's content. */
  init(): void {
    mvc.on(EVT.QuestCreated, this.onCreated, this)
    mvc.on(EVT.QuestUpdated, this.onUpdated, this)
    const content = getService('AppContentService')
    // A damaged file must not stop `init`, because the login waits for `QuestTmplLoaded`.
    guarded('quest templates', () => {
      for (const record of Object.values(content?.getAllQuests() ?? {}).flat())
        guarded(`quest ${record.quest_id}`, () => fillQuestTemplate(record))
    })
    mvc.send(EVT.QuestTmplLoaded)
  }

  /** Whether the lobby has sent the player's quests. */
  get created(): boolean {
    return this.listArrived
  }

  has(id: number): boolean {
    return !!findQuest(id)
  }

  /** Gives the same `Quest` for the same id each time, with the newest data. */
  getQuest(id: number): Quest {
    const quest = findQuest(id)
    if (!quest) logger.error('[Quest] 未找到任务数据: ', id)
    const view = this.views.get(id) ?? new Quest()
    this.views.set(id, view)
    view.data = quest
    return view
  }

  /**
   * Takes the reward. If the quest isn't complete yet, asks the lobby to complete it, and takes the reward after that.
   */
  getQuestReward(id: number): void {
    const quest = this.getQuest(id)
    if (quest.finished) logger.warn('[quest->mgr] 任务奖励已领取')
    else if (quest.rewardable) this.requestReward(id)
    else {
      this.wanted.add(id)
      laterSingletons.plazaCtrl.completeQuest(id)
    }
  }

  /**
   * Takes the reward of a complete quest. The server may learn of the completion later than the app, so a request that
   * comes too early is repeated. Gives the ending of the last request.
   */
  async requestReward(id: number): Promise<Ending> {
    const { acceptedCount } = this.getQuest(id)
    // If the answer to the request is lost, the lobby's data shows whether the player got the reward. If the quest can
    // be repeated, it may already have begun again. In that case `acceptedCount` has grown.
    const isRewarded = () =>
      this.has(id) && (this.getQuest(id).rewarded || this.getQuest(id).acceptedCount > acceptedCount)
    const look = async () => ((await poll(isRewarded, 10, 200)) ? {} : null)
    const ask = () => claim(`quest ${id}`, (hear) => getQuestAward({ quest_id: id }, hear), look)
    let ending = await ask()
    for (let retry = 1; isTooEarly(ending) && retry <= MAX_RETRIES; retry++) {
      await new Promise<void>((resolve) => timer.setTimeout(() => resolve(), this, RETRY_MS * retry))
      ending = await ask()
    }
    if (isTooEarly(ending)) toast(ending.msg)
    if (ending.end === 'granted') mvc.send(EVT.QuestGetRewardSuc, { quest_id: id, success: true, data: ending.data })
    return ending
  }

  /** The ids of the quests that the player has hidden. */
  get givenUpQuests(): number[] {
    return storage.getItem<number[]>(STGKEY.QuestGivenUp) || []
  }
  isGivenUp(id: number): boolean {
    return this.givenUpQuests.includes(id)
  }
  addGivenUp(id: number): void {
    if (!this.isGivenUp(id)) storage.setItem(STGKEY.QuestGivenUp, [...this.givenUpQuests, id])
  }
  delGivenUp(id: number): void {
    storage.setItem(
      STGKEY.QuestGivenUp,
      this.givenUpQuests.filter((each) => each !== id),
    )
  }

  private onCreated(): void {
    logger.info('[Quest] quest create.')
    this.listArrived = true
    this.views.clear()
  }

  private onUpdated(id: number): void {
    if (!this.wanted.has(id) || !this.getQuest(id).rewardable) return
    this.wanted.delete(id)
    this.requestReward(id)
  }

  private forget(): void {
    this.listArrived = false
    this.views.clear()
    this.wanted.clear()
  }
}

export const questMgr = new QuestManager()
