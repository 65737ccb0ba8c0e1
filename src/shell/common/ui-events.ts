import type { RoomListRequest } from '../../hall/rooms/room-list'
import type { EventsOf } from '../../net/core/mvc'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import type { PlazaMessage } from '../overlays/plaza-message-mgr'

/** The shell's own events on the bus. Its screens and the hall's pages use them to talk to each other. */
export const UIEvents = {
  SHOW_HALL_MAIN: 'show_hall_main',
  SHOW_ROOM_MAIN: 'show_room_main',
  SWITCH_ROOM_LIST: 'switch_room_list',
  RETURN_FROM_ROOM_LIST: 'return_from_room_list',
  REDTIP_STATUS_UPDATE: 'redtip_status_update',
  EVENT_PLAZA_MESSAGE: 'EVENT_PLAZA_MESSAGE',
  /** The popup with the player's rewards was closed. */
  RECEIVE_REWARD_BTN_CLICK: 'receive_reward_btn_click',
  HOTUPDATE_START: 'hotupdate_start',
  HOTUPDATE_PROGRESS: 'hotupdate_progress',
  HOTUPDATE_END: 'hotupdate_end',
  SHOW_MORE_GAME: 'show_more_game',
  SHOW_GAME_BOX: 'show_game_box',
  RETURN_FROM_GAME_BOX: 'return_from_game_box',
  STOP_VIDEO: 'stop_video',
  START_VIDEO: 'start_video',
  SHOW_TEAM: 'show_team',
  RETURN_FROM_TEAM: 'return_from_team',
  RETURN_TO_HALL_FROM_TEAM_DONE: 'return_to_hall_from_team_done',
  PLAZA_GUIDE: 'plaza_guide',
  HALL_CURRENCY_REFRESH_ALL: 'hall_currency_refresh_all',
  HALL_MAIN_ATTACHED: 'hall_main_attached',
  ACTIVITY_ENTRY_REFRESH: 'activity_entry_refresh',
} as const

export interface BundleUpdate {
  bundleName: string
  gameId?: number
}

interface Payloads {
  show_room_main: RoomListRequest
  /** The station (a group of rooms) that the player chose. */
  switch_room_list: GameTreeNode | undefined
  /** The names of the activities whose badges have changed. */
  redtip_status_update: string[]
  EVENT_PLAZA_MESSAGE: PlazaMessage
  hotupdate_start: BundleUpdate
  /** `progress` goes from 0 to 1. */
  hotupdate_progress: BundleUpdate & { progress: number; downloadedBytes: number; totalBytes: number }
  hotupdate_end: BundleUpdate & { success: boolean }
  show_game_box: { gameId: number; fromScene?: string }
  /** The name of the activity whose button has changed, or '' for all activities. */
  activity_entry_refresh: string
}

declare module '../../net/core/mvc' {
  interface BusEvents extends EventsOf<(typeof UIEvents)[keyof typeof UIEvents], Payloads> {}
}
