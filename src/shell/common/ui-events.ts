/** The shell's own events on the bus, by which its screens and the hall's pages talk to each other. */
export const UIEvents = {
  SHOW_HALL_MAIN: 'show_hall_main',
  /** With `{ gameId, roomNode, playMethod, playMethods }`. */
  SHOW_ROOM_MAIN: 'show_room_main',
  /** With the station that the player chose, or nothing. */
  SWITCH_ROOM_LIST: 'switch_room_list',
  RETURN_FROM_ROOM_LIST: 'return_from_room_list',
  /** With the names of the plug-ins whose badges have changed. */
  REDTIP_STATUS_UPDATE: 'redtip_status_update',
  /** With a message of the lobby. */
  EVENT_PLAZA_MESSAGE: 'EVENT_PLAZA_MESSAGE',
  /** The popup that shows rewards was closed. */
  RECEIVE_REWARD_BTN_CLICK: 'receive_reward_btn_click',
  /** With `{ bundleName, gameId }`, like the two that follow. */
  HOTUPDATE_START: 'hotupdate_start',
  /** And `{ progress, downloadedBytes, totalBytes }`, the progress from 0 to 1. */
  HOTUPDATE_PROGRESS: 'hotupdate_progress',
  /** And `{ success }`. */
  HOTUPDATE_END: 'hotupdate_end',
  SHOW_MORE_GAME: 'show_more_game',
  /** With `{ gameId, fromScene }`. */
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
  /** With the name of the plug-in whose entry has changed. */
  ACTIVITY_ENTRY_REFRESH: 'activity_entry_refresh',
} as const
