import { Singleton } from '../../framework/core/singleton'
import { configMgr } from '../../framework/managers/config-mgr'
import { CardViewManager } from './card-view-manager'
import { currentClient } from './current-client'
import type { GameEventName, PayloadOf } from './event-payloads'
import type { GameClient } from './game-client'
import { GameClientEvent, GameRoomEvent } from './game-client-interface'
import { GameInstance } from './game-instance'
import { GameShare, ViewId } from './global-def'
import {
  changeLevel,
  dealHand,
  followPlay,
  giveCard,
  openPlay,
  restore,
  showPartnersHand,
  startHand,
  swapCards,
} from './hand-sync'
import type { HandEnd } from './settlement'

/** The priority of this class's hooks. No other hooks have a higher priority, so these hooks run first. */
const PRIORITY = 100

/** An item that players throw at each other or use on themselves. */
export interface GameItem {
  itemId: number
  mallId: number
  name: string
  propName: string
  charm?: number
  soundKey?: string
  sourceId?: number
}

export interface GameItems {
  interactiveItem?: GameItem[]
  useItem?: GameItem[]
}

/**
 * Updates the player's hand on each event of the game's client. Also remembers the players whose chat is hidden, and
 * the players at whom a single tap throws ten items.
 */
@Singleton()
export class GameDataManager {
  private static _instance: GameDataManager | undefined
  static get instance(): GameDataManager {
    GameDataManager._instance ??= new GameDataManager()
    return GameDataManager._instance
  }

  private readonly silenced = new Set<number>()
  private readonly tenfold = new Set<number>()

  /**
   * Binds hooks to the client's events. The hooks run before all listeners, so the hand is up to date when a screen
   * hears of the event.
   */
  bindClient(client: GameClient): void {
    const on = <E extends GameEventName>(event: E, hook: (client: GameClient, ...payload: PayloadOf<E>) => void) =>
      client.registerEventCallback(event, (...payload) => hook(client, ...payload), PRIORITY)

    on(GameRoomEvent.GameInitFrameComplete, () => restore(client, client.consumePendingSortedCardTypes() ?? []))
    CardViewManager.inst.onViewsBound = () => {
      if (client.isInitComplete) restore(client, CardViewManager.inst.getAllSorts())
    }
    on(GameClientEvent.GameStart, startHand)
    on(GameClientEvent.RandomMain, changeLevel)
    on(GameClientEvent.GameDisCard, dealHand)
    on(GameClientEvent.GameJinGong, giveCard)
    on(GameClientEvent.GameHuanGong, giveCard)
    on(GameClientEvent.GameJHGongEnd, swapCards)
    on(GameClientEvent.GameCanPlay, openPlay)
    on(GameClientEvent.GameOutCard, followPlay)
    on(GameClientEvent.GameCardPass, followPlay)
    on(GameClientEvent.GameFriendCardUpdate, showPartnersHand)
    on(GameClientEvent.GameEnd, (_client, end) => this.endHand(client, end))
    on(GameRoomEvent.GameUserLeft, (_client, view) => {
      if (view === ViewId.ME && client.getGameScene() !== GameShare.GAME_SCENE_FREE)
        GameInstance.instance.abandonHand(client)
    })
  }

  /** The factor by which the score is multiplied if the player wins. */
  getBombTimes(): number {
    const client = currentClient()
    return client ? client.getRivalAvgDoubleTimes() * client.getWinBombTimes() : 1
  }

  getGameItem(gameId: number): GameItems | undefined {
    return configMgr.getConfig<Record<string, GameItems>>('gameItem')?.[gameId]
  }

  // These methods store whose chat messages are hidden. At the end of the hand, the list is cleared.

  addSilencePlayer(userId: number): void {
    this.silenced.add(userId)
  }
  removeSilencePlayer(userId: number): void {
    this.silenced.delete(userId)
  }
  isPlayerSilenced(userId: number): boolean {
    return this.silenced.has(userId)
  }

  // These methods store at which players a single tap throws ten items. At the end of the hand, the list is cleared.

  addTenConsecutiveInteractiveItem(userId: number): void {
    this.tenfold.add(userId)
  }
  removeTenConsecutiveInteractiveItem(userId: number): void {
    this.tenfold.delete(userId)
  }
  isTenConsecutiveInteractiveItem(userId: number): boolean {
    return this.tenfold.has(userId)
  }

  /**
   * Shows the cards that the other players had left. The player who has ended the hand had none, so his last play stays
   * visible.
   */
  private endHand(client: GameClient, { playerData }: HandEnd): void {
    for (const { chairId, cardList } of playerData) {
      const view = client.getViewFromChair(chairId)
      if (view !== ViewId.ME && chairId !== client.maxChairId) CardViewManager.inst.setOutCards(view, cardList)
    }
    this.silenced.clear()
    this.tenfold.clear()
    client.clearPendingSortedCardTypes()
  }
}
