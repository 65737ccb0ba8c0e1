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

// What stands between a player and his next hand, wherever he asks for it.

const { GAME_ID } = GameShare

/** False when the player is offered a wild card first. */
export const mayStartWithWilds = (): boolean =>
  getActivity('EightWilds')?.checkWildCardBeforeStart('局内点开始') ?? true

/** Whether the server takes a wild card from the player's bag at the next start. */
export const sendAutoUseWildCard = (on: boolean): void =>
  roomCtrl.sendFrameGameMetaData(new Map([['auto_use_8_hongtao_item', Number(on)]]))

/**
 * The room shows the last result again to who comes back, until he sends any setting. This one changes nothing at a
 * private table.
 */
export const tellResultSeen = (): void => sendAutoUseWildCard(false)

export function consumeWildCard(): void {
  const { pendingConsume = 0, itemId = 0 } = getActivity('EightWilds')?.getBaseActivityData()?.customData ?? {}
  if (pendingConsume <= 0 || !itemId) return
  if (mySelf.getItemNum(itemId) >= pendingConsume) sendAutoUseWildCard(true)
  else logger.warn('[Game218] 逢人配道具不足: ', itemId)
}

/** The result of a hand is on its way or on screen. */
export const isHandEnding = (): boolean => GameInstance.instance.gameEndState === GameEndState.Ending

/** Whichever window showed the result: the table waits for this before it offers the next hand. */
export function closeResult(): void {
  GameInstance.instance.gameEndState = GameEndState.Ended
  // A result that is closed late must not take the next hand away.
  if (!isHandRunning()) GameInstance.instance.clearTable()
  mvc.send(GameEvents.GameEndResultClose)
}

export const isHandRunning = (): boolean =>
  (currentClient()?.getGameScene() ?? GameShare.GAME_SCENE_FREE) !== GameShare.GAME_SCENE_FREE

/** False once the room has been lost: it has to be opened again before anything else. */
export const isInRoom = (): boolean => roomCtrl.client !== null || roomCtrl.connect

/** The player has come back to a room in which he has no seat any more. Nobody will seat him unless he asks. */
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

/** Starts if the player's coins suit the room. Who has too much is moved up, who has too little is offered more. */
export function startWithin({ min, max }: CoinRange): boolean {
  const coins = mySelf.happybean
  if (coins < min) offerCoinsHere(CLASSIC_BEGINNERS, min, '游戏内开始按钮')
  else if (max > 0 && coins > max && isInRoom()) moveUp()
  else {
    GameInstance.instance.start()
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

/** Reports how the search for a table has ended, and how long it took. */
export function logMatch(code: number, since: number): void {
  const seconds = Math.round((clock.now() - since) / 10) / 100
  TraceGame.logMatchTable(GAME_ID, String(code), seconds, String(roomCtrl.roomId), currentClient()?.getRoomName() ?? '')
}
