import { mvc } from '../../net/core/mvc'
import { theMyself } from '../../net/lobby/model/plaza-user'
import type { Quest as QuestState } from '../../net/lobby/model/quest'
import { guarded } from '../../platform/base/errors'
import type { Ending } from '../../sdk/http/ending'
import { getQuestAward } from '../../sdk/http/endpoints'
import { M_ERR_UNCOMPLETE, STGKEY } from '../core/define'
import { EVT } from '../core/evt'
import { poll } from '../core/in-time'
import { late } from '../core/late'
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

/** Who has spoken last knows more, during play the room. That a quest is over and rewarded only the lobby knows. */
function findQuest(id: number): QuestState | null {
  const [lobby, room] = [theMyself.findQuest(id), late.roomCtrl?.self?.findQuest(id)]
  return room && (!lobby || (!lobby.isComplete() && room.heard > lobby.heard)) ? room : lobby
}

/** For all that the server knows, the quest isn't complete. */
export const isTooEarly = (ending: Ending): ending is Extract<Ending, { end: 'refused' }> =>
  ending.end === 'refused' && ending.code === M_ERR_UNCOMPLETE

/** The player's quests and their rewards. */
export class QuestManager {
  private readonly views = new Map<number, Quest>()
  /** Quests whose reward is wanted as soon as they are complete. */
  private readonly wanted = new Set<number>()
  private listArrived = false

  constructor() {
    mvc.on(EVT.LoginOut, this.forget, this)
  }

  /** Takes the quests over from the operator's content. */
  init(): void {
    mvc.on(EVT.QuestCreated, this.onCreated, this)
    mvc.on(EVT.QuestUpdated, this.onUpdated, this)
    const content = getService('AppContentService')
    // The login waits for the end of this, whatever the files hold.
    guarded('quest templates', () => {
      for (const record of Object.values(content?.getAllQuests() ?? {}).flat())
        guarded(`quest ${record.quest_id}`, () => fillQuestTemplate(record))
    })
    mvc.send(EVT.QuestTmplLoaded)
  }

  /** Whether the lobby's list has arrived. */
  get created(): boolean {
    return this.listArrived
  }

  has(id: number): boolean {
    return !!findQuest(id)
  }

  /** The same view for the same quest. */
  getQuest(id: number): Quest {
    const quest = findQuest(id)
    if (!quest) logger.error('[Quest] 未找到任务数据: ', id)
    const view = this.views.get(id) ?? new Quest()
    this.views.set(id, view)
    view.data = quest
    return view
  }

  /** Completes the quest first where that is still to be done. */
  getQuestReward(id: number): void {
    const quest = this.getQuest(id)
    if (quest.finished) logger.warn('[quest->mgr] 任务奖励已领取')
    else if (quest.rewardable) this.requestReward(id)
    else {
      this.wanted.add(id)
      late.plazaCtrl.completeQuest(id)
    }
  }

  /** The server may learn of the completion a little later than we do, so it is asked again. Its last word. */
  async requestReward(id: number): Promise<Ending> {
    const { acceptedCount } = this.getQuest(id)
    // The lobby tells by itself. A quest that is repeated may have begun anew by then.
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

  /** Quests that the player doesn't want to see. */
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
