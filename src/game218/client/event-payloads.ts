import type { EventsOf } from '../../net/core/mvc'
import type { GameUser } from '../../net/room/model/game-user'
import type { SavedGroups } from '../rules/cards-model-types'
import type { OutCardType } from '../rules/out-card-type'
import type { LayoutMode } from '../rules/views'
import type { Selection } from './card-view-manager'
import type { GameClientEvent, GameRoomEvent } from './game-client-interface'
import type { GameEvents } from './game-events'
import type { Chair, GongPaiState, View } from './global-def'
import type { HandEnd } from './settlement'

/** The payloads of the client's events. An event that isn't listed here has no payload. */
export interface GamePayloads {
  /** `curChairId` is the player who has played. */
  GameOutCard: { gameEnd: boolean; cardType: OutCardType; curChairId: Chair }
  /**
   * The player at `lastChairId` has passed, and the player at `curChairId` plays next. Both fields hold a `View`,
   * although their names say chair.
   */
  GameCardPass: { lastChairId: View; curChairId: View; maxChairId: Chair; isJieFeng: boolean }
  GameEnd: HandEnd
  GameTuoGuan: View
  GameCanPlay: { flag: GongPaiState }
  GameBombTimesUpdate: { operator: 'x' | '+'; curBombTimes: number; winBombTimes: number }
  GameFriendCardUpdate: Chair
  GameXiPaiSingle: Chair
  GameUserDouble: View
  QiangChuSingle: View
  QiangChuResult: View
  /** How many coins this hand has put into the player's piggy bank. */
  UpdateUserSaveBox: number
  UpdateOutCardTime: { viewId: View; isTiggPunishTip: boolean }
  CardSorts: SavedGroups[]
  GameHuanGong: View
  GameJinGong: View
  GameJHGongEnd: [Chair, Chair][]
  NeedBuyDoubleTool: { chairId: Chair; toolId: number; isNeedBuyFlag: boolean }

  StandUpReq: string
  GameUserReady: View
  GameUserCome: View
  /**
   * The seat that has become empty. When the player of this app leaves, the event is sent once for each of the four
   * seats, but not at all if he leaves a private room before its first hand.
   */
  GameUserLeft: View
  /** The code for the reason why the room has removed the player. */
  GameSystemLeft: number
  GameUserOffLine: View
  /** A text from a player, or the code of a ready-made phrase or an emoji. */
  GameUserChat: { pos: View; msg: string; type: string } | { pos: View; msgType: number }
  GameUserUpdate: GameUser
  UseItem: { pos: View; toolId: number }
  UseInteractiveItem: { useViewId: View; targetViewId: View; propId: number; count: number; isLocal?: boolean }
  ChangeSeat: { isMyself: boolean; answerChairId: Chair; reqChairId: Chair }
}

/** The payloads of the events that the game's screens send to each other. */
export interface ScreenPayloads {
  HandCardSelected: Selection
  ResetClock:
    | { isHide: true }
    | { isHide: false; time: number; x: number; y: number; scale: number; shakeTime?: number; callBack?: () => void }
  ResetClockPos: { x: number; y: number; isFourceShow?: boolean }
  LayoutModeChanged: LayoutMode
  HandCardsHeightChanged: { height: number; cardH: number; collapsedSpacing: number; center4Height: number }
  ButtonsPlaced: { top: number }
  SilencePlayer: { playerId: number; isSilence: boolean }
  HandCardSelectionStateChanged: { isSelecting: boolean; touchedLargeStack: boolean }
  JHGongPlaySwapAnimationEnd: { viewId1: View; viewId2: View }
  GongPaiHandSynced: { synced: boolean }
  LastRoundGameEndToBoxEnd: HandEnd
}

type Values<T> = T[keyof T]

export type GameEventName = Values<typeof GameClientEvent> | Values<typeof GameRoomEvent>

/** The arguments of a listener of the event. */
export type PayloadOf<E extends GameEventName> = E extends keyof GamePayloads ? [payload: GamePayloads[E]] : []

declare module '../../net/core/mvc' {
  interface BusEvents
    extends EventsOf<GameEventName, GamePayloads>,
      EventsOf<Values<typeof GameEvents>, ScreenPayloads> {}
}
