import { logger } from '../../../framework/core/logger'
import { CLASSIC_BEGINNERS } from '../../../framework/core/room-mode'
import { mySelf } from '../../../framework/managers/my-self'
import { getActivity } from '../../../framework/services/activity-service'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { toast } from '../../../framework/ui/tell'
import { offerSupplement } from '../../../hall/rooms/ways-on'
import { mvc } from '../../../net/core/mvc'
import { clock } from '../../../platform/base/clock'
import { currentClient } from '../../client/current-client'
import { GameEvents } from '../../client/game-events'
import { GameEndState, GameInstance } from '../../client/game-instance'
import { GameShare } from '../../client/global-def'
import { TraceGame } from '../../client/trace-game'

// Functions with which the start panels and the result window begin the player's next hand.

const { GAME_ID } = GameShare

/**
 * Whether the player can start a hand in the mode with eight wild cards. If he should first buy the item that gives him
 * an extra wild card, this opens the window that sells it, and returns false.
 */
export const mayStartWithWilds = (): boolean =>
  getActivity('EightWilds')?.checkWildCardBeforeStart('局内点开始') ?? true

/** Tells the server whether the player's next hand uses up the item that gives him an extra wild card. */
export const sendAutoUseWildCard = (on: boolean): void =>
  roomCtrl.sendFrameGameMetaData(new Map([['auto_use_8_hongtao_item', Number(on)]]))

/**
 * Tells a private room that the player has seen the result. Otherwise the room would show the result again when the
 * player reconnects. The room has no message for this, but any setting that the app sends has the same effect. So the
 * app sends a setting that changes nothing in a private room.
 */
export const tellResultSeen = (): void => sendAutoUseWildCard(false)

export function consumeWildCard(): void {
  const { pendingConsume = 0, itemId = 0 } = getActivity('EightWilds')?.getBaseActivityData()?.customData ?? {}
  if (pendingConsume <= 0 || !itemId) return
  if (mySelf.getItemNum(itemId) >= pendingConsume) sendAutoUseWildCard(true)
  else logger.warn('[Game218] 逢人配道具不足: ', itemId)
}

/** Whether the result of a hand is open or about to open. */
export const isHandEnding = (): boolean => GameInstance.instance.gameEndState === GameEndState.Ending

/** Every window that can show a result calls this when it closes. The table then offers the next hand. */
export function closeResult(): void {
  GameInstance.instance.gameEndState = GameEndState.Ended
  // If the player closes the result late, the next hand may be running already. The table must keep showing that hand.
  if (!isHandRunning()) GameInstance.instance.clearTable()
  mvc.send(GameEvents.GameEndResultClose)
}

export const isHandRunning = (): boolean =>
  (currentClient()?.getGameScene() ?? GameShare.GAME_SCENE_FREE) !== GameShare.GAME_SCENE_FREE

/** False if the room has put the player out. The app must then open the room again before he can ask for a hand. */
export const isInRoom = (): boolean => roomCtrl.client !== null || roomCtrl.connect

/**
 * Whether the player has reconnected to the room, but has lost his seat. Such a player gets a new seat only if he asks
 * for it.
 */
export const isBackWithoutSeat = (): boolean => roomCtrl.reconnectEntry && !!roomCtrl.self?.inFree()

export function offerCoinsHere(roomMode: number, minScore: number, fromScene: string): void {
  offerSupplement({ roomMode, minScore, fromScene, roomId: roomCtrl.roomId, gameId: GAME_ID })
}

/** How many coins a player may have in a room. Without an upper bound `max` is 0. */
export interface CoinRange {
  min: number
  max: number
}

export const ANY_COINS: CoinRange = { min: 0, max: 0 }

export const roomRange = (): CoinRange => ({ min: roomCtrl.scoreMin, max: roomCtrl.scoreMax })

/**
 * Asks for the next hand by `ask` if the player's coins suit the room. A player with too many coins is moved to another
 * room. A player with too few is offered more coins. Returns whether the next hand was asked for.
 */
export function startWithin({ min, max }: CoinRange, ask = () => GameInstance.instance.start()): boolean {
  const coins = mySelf.happybean
  if (coins < min) offerCoinsHere(CLASSIC_BEGINNERS, min, '游戏内开始按钮')
  else if (max > 0 && coins > max && isInRoom()) moveUp()
  else {
    ask()
    return true
  }
  return false
}

async function moveUp(): Promise<void> {
  const client = currentClient()
  const { roomId } = roomCtrl
  const found = await AppEmbedModule.instance.exchangeGameRoom(
    client?.promoteMode || client?.roomMode || 0,
    GAME_ID,
    roomId,
  )
  if (roomCtrl.roomId !== roomId) return
  if (found) roomCtrl.changeRoom(found)
  toast(found ? '您的财富超出房间上限\n已为您匹配合适的房间' : '没有找到合适的房间，请稍后再试！')
}

/** Reports how the search for a table has ended, and how long it took. `since` is the time when the search began. */
export function logMatch(code: number, since: number): void {
  const seconds = Math.round((clock.now() - since) / 10) / 100
  TraceGame.logMatchTable(GAME_ID, String(code), seconds, String(roomCtrl.roomId), currentClient()?.getRoomName() ?? '')
}
