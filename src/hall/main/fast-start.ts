import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import { EnterAction, EnterScene, makeEnterType, Trace } from '../../shell/report/trace'
import { GameTreeHelper } from '../rooms/game-tree-helper'
import { getRawRoomInfo, MAIN_GAME_ID } from '../rooms/node-props'
import { QueryRoomErrorCode, roomMgr } from '../rooms/room-mgr'
import { passesWildCardGate } from '../rooms/wild-card-gate'

const BUTTON = '快速开始'

/** The room whose name stands on the button "fast start" while the hall's first page is open. */
export const suggestedRoom = async (): Promise<GameTreeNode | null> =>
  roomMgr.calculateFastStartRoom(theObjectMgr.getGameTreeRoot(), MAIN_GAME_ID, {
    ignoreCurrency: true,
    ignoreNewer: true,
    ignorePopulation: true,
  })

export async function fastStartFromHall(): Promise<void> {
  Trace.logClickHallButton(EnterScene.Hall, BUTTON)
  await start(theObjectMgr.getGameTreeRoot(), MAIN_GAME_ID, EnterScene.Hall, { ignoreCurrency: false })
}

/**
 * Handles a tap on the fast-start button while the room list is open. `node` is the room or the tab that the room list
 * has last reported by `SWITCH_ROOM_LIST`.
 */
export async function fastStartFromRooms(node: GameTreeNode | null): Promise<void> {
  Trace.logClickSecRoomButton(EnterScene.SecondRoom, BUTTON)
  if (!passesWildCardGate('二级大厅快速开始', node)) return
  const room = node && getRawRoomInfo(node)
  if (room) await start(node, room.getGameId(), EnterScene.SecondRoom)
  else await roomMgr.fastStartFallback(originOf(EnterScene.SecondRoom))
}

const originOf = (scene: EnterScene) => `${scene}点击${BUTTON}`

async function start(node: GameTreeNode | null, gameId: number, scene: EnterScene, options = {}): Promise<void> {
  const fromScene = originOf(scene)
  const gameName = GameTreeHelper.getGameTreeNode(gameId)?.getName() ?? ''
  Trace.logEnterGame(makeEnterType(scene, EnterAction.QuickStart), gameId, gameName)
  const answer = await roomMgr.queryFastStartGame(node, null, gameId, options, { fromScene })
  if (answer === QueryRoomErrorCode.QUERY_PASS_GAME_NOROOM) await roomMgr.fastStartFallback(fromScene)
}
