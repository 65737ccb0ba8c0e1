import { TOVI } from '../../sdk/core/service'
import { isChannelAllowed } from '../core/define'
import { logger } from '../core/logger'
import type { Service } from '../core/service-center'
import { registerItems } from './app-content-items'
import { AppContentLoader } from './app-content-loader'
import { remoteValue } from './app-content-remote'
import type { PopupTreeEntry, QuestRecord } from './app-content-types'
import { type MallItemRecord, MallPrototype } from './mall-prototype'

export * from './app-content-types'

const isAllowed = (quest: QuestRecord): boolean =>
  isChannelAllowed(TOVI.Service.instance().channel(), quest.white_channels, quest.black_channels)

/** The operator's content: items, mall instances, quests, check-ins, popup trees and remote parameters. */
export class AppContentService implements Service {
  readonly name = 'AppContentService'
  private readonly content = new AppContentLoader()
  /**
   * The mall's items by id. Each item has only one `MallPrototype`, even if several of the operator's shops (mall
   * instances) sell the item.
   */
  private readonly mallItems = new Map<number, MallPrototype>()
  private readonly itemsByInstance = new Map<number, MallPrototype[]>()
  private readonly remoteValues = new Map<string, unknown>()

  /** Reads the content anew. `callback` is called even when that fails. */
  async loadAppContent(callback?: () => void): Promise<void> {
    for (const made of [this.mallItems, this.itemsByInstance, this.remoteValues]) made.clear()
    try {
      await this.content.load()
      for (const { id } of this.getMallInstances()) this.getMallPrototypesByInstId(id)
      registerItems(this.getItems())
      for (const each of this.getRemoteConfig()) this.remoteValues.set(each.parameter_name, remoteValue(each))
    } catch (error) {
      logger.error('[App-AppContent] 加载应用内容失败', error)
    }
    callback?.()
  }

  getSignins = () => this.content.signins.list
  getItems = () => this.content.items.list
  getMallInstances = () => this.content.mallInstances.list
  getRecharges = () => this.content.recharges.list
  getReferrals = () => this.content.referrals.list
  getActivityChallenges = () => this.content.challenges.list
  getPopupTrees = () => this.content.popupTrees
  getRemoteConfig = () => this.content.remoteParameters

  getSigninByClassId = (id: number) => this.content.signins.find(id)
  getItemById = (id: number) => this.content.items.find(id)
  getMallInstanceById = (id: number) => this.content.mallInstances.find(id)
  getRechargeById = (id: number) => this.content.recharges.find(id)
  getReferralById = (id: number) => this.content.referrals.find(id)

  /** The popup trees of a scene, the one with the highest priority first. */
  getPopupTreeByScene(scene: string): PopupTreeEntry[] {
    return this.getPopupTrees()
      .filter((entry) => entry.scene_code === scene)
      .sort((a, b) => (b.priority ?? 0) - (a.priority ?? 0))
  }

  getMallInstanceItems(instanceId: number): MallItemRecord[] {
    return this.content.mallItems.get(instanceId) ?? []
  }

  getMallItem(instanceId: number, itemId: number): MallItemRecord | null {
    return this.getMallInstanceItems(instanceId).findLast((item) => item.item_id === itemId) ?? null
  }

  /** The records of an item from all mall instances that sell it. */
  getMallItemsByItemId(itemId: number): MallItemRecord[] {
    return [...this.content.mallItems.keys()].flatMap((instanceId) => this.getMallItem(instanceId, itemId) ?? [])
  }

  getMallPrototypesByInstId(instanceId: number): MallPrototype[] {
    const known = this.itemsByInstance.get(instanceId)
    if (known?.length) return known
    const made = this.getMallInstanceItems(instanceId).flatMap((record) => this.mallTemplate(record) ?? [])
    this.itemsByInstance.set(instanceId, made)
    return made
  }

  getMallPrototypeByItemId(itemId: number): MallPrototype | null {
    return this.mallItems.get(itemId) ?? null
  }

  /** The game's quests that are allowed in the app's channel (the store from which the player has the app). */
  getQuests(gameId: number): QuestRecord[] {
    return (this.content.quests.get(gameId) ?? []).filter(isAllowed)
  }

  getAllQuests(): Record<number, QuestRecord[]> {
    return Object.fromEntries([...this.content.quests.keys()].map((gameId) => [gameId, this.getQuests(gameId)]))
  }

  getQuestById(id: number): QuestRecord | null {
    const quest = [...this.content.quests.values()].flat().findLast((each) => each.quest_id === id)
    return quest && isAllowed(quest) ? quest : null
  }

  /**
   * The value of a remote parameter; null if the parameter has no value. The value stays the same until the content is
   * loaded again, even if a condition depends on something that changes, such as the player's balance.
   */
  getRemoteConfigValue(parameter: string): unknown {
    return this.remoteValues.get(parameter) ?? null
  }

  private mallTemplate(record: MallItemRecord): MallPrototype | null {
    const { item_id: id, display_name: name } = record
    if (typeof id !== 'number') return null
    const known = this.mallItems.get(id)
    if (known) return known
    // Older records call the coins 银蛋 instead of 金币.
    if (typeof name === 'string') record.display_name = name.replaceAll('银蛋', '金币')
    const template = new MallPrototype(record)
    this.mallItems.set(id, template)
    return template
  }
}
