import type { GameUser } from '../../net/room/model/game-user'
import type { SavedGroups } from '../rules/cards-model-types'
import type { OutCardType } from '../rules/out-card-type'
import type { GameClientEvent, GameRoomEvent } from './game-client-interface'
import type { GongPaiState } from './global-def'
import type { HandEnd } from './settlement'

/** What comes with each event of the client; one that isn't named here comes alone. */
export interface GamePayloads {
  GameOutCard: { gameEnd: boolean; cardType: OutCardType; curChairId: number }
  GameCardPass: { lastChairId: number; curChairId: number; maxChairId: number; isJieFeng: boolean }
  GameEnd: HandEnd
  GameTuoGuan: number
  GameCanPlay: { flag: GongPaiState }
  GameBombTimesUpdate: { operator: 'x' | '+'; curBombTimes: number; winBombTimes: number }
  GameFriendCardUpdate: number
  GameXiPaiSingle: number
  GameUserDouble: number
  QiangChuSingle: number
  QiangChuResult: number
  UpdateUserSaveBox: number
  UpdateOutCardTime: { viewId: number; isTiggPunishTip: boolean }
  CardSorts: SavedGroups[]
  GameHuanGong: number
  GameJinGong: number
  GameJHGongEnd: [chair: number, chair: number][]
  NeedBuyDoubleTool: { chairId: number; toolId: number; isNeedBuyFlag: boolean }

  StandUpReq: string
  GameUserReady: number
  GameUserCome: number
  GameUserLeft: number
  GameSystemLeft: number
  GameUserOffLine: number
  /** A text from the room, or the code of a phrase or a face. */
  GameUserChat: { pos: number; msg: string; type: string } | { pos: number; msgType: number }
  GameUserUpdate: GameUser
  UseItem: { pos: number; toolId: number }
  UseInteractiveItem: { useViewId: number; targetViewId: number; propId: number; count: number; isLocal?: boolean }
  ChangeSeat: { isMyself: boolean; answerChairId: number; reqChairId: number }
}

type Values<T> = T[keyof T]

export type GameEventName = Values<typeof GameClientEvent> | Values<typeof GameRoomEvent>

/** The arguments of who hears an event. */
export type PayloadOf<E extends GameEventName> = E extends keyof GamePayloads ? [payload: GamePayloads[E]] : []
