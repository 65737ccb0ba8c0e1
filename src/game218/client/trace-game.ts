/*
 * Turns moments of the game into named analytics events, which all leave through `send` and the
 * TOVI service. Reports on clicks and popups in a room pass `sendInRoom` first, which adds the
 * room's id and name or drops the report. The reports on matching and on the start of a round call
 * `send` directly, so they go out even with a room id of 0. No state is kept between calls.
 */
import { logger } from '../../framework/core/logger'
import { TOVI } from '../../sdk/core/service'

type RoomId = number | string
type Fields = Record<string, unknown>

/**
 * Fetches the service at each call, so that merely importing this module doesn't ask for the
 * instance.
 */
const send = (name: string, fields: Fields) => TOVI.Service.instance().dataEvent(name, fields)

/** Sends a report about a room. If the room's id is missing, the report would be useless, so it is only logged. */
function sendInRoom(name: string, roomId: RoomId, roomName: string, fields: Fields): void {
  // `Number` lets the text "0" count as missing just like the number 0. A text that isn't a number
  // becomes NaN, which differs from 0, so that report is sent.
  if (Number(roomId) === 0) logger.warn('[TraceGame] 房间ID为空, 忽略上报: ', name, roomName, fields)
  else send(name, { room_id: roomId, room_name: roomName, ...fields })
}

/** The game's reports to the analytics. */
export const TraceGame = {
  /** `reason` is "0" if a table was found, otherwise the room's error code. */
  logMatchTable(gameId: number, reason: string, seconds: number | string, roomId: RoomId, roomName: string): void {
    send('c_match_table', {
      game_id: gameId,
      match_error_reason: reason,
      match_time_consuming: seconds,
      room_id: roomId,
      room_name: roomName,
    })
  },

  logStartRound(
    gameId: number,
    isFirst: boolean,
    roomId: RoomId,
    roomName: string,
    roundId: string,
    startHb: number,
    seconds: number | string,
  ): void {
    send('c_start_round', {
      game_id: gameId,
      is_first: isFirst,
      room_id: roomId,
      room_name: roomName,
      round_id: roundId,
      start_round_hb: startHb,
      start_round_consuming: seconds,
    })
  },

  logClickGameButton(roomId: RoomId, roomName: string, scene: string, buttonName: string): void {
    sendInRoom('c_click_game_button', roomId, roomName, { button_scenes: scene, button_name: buttonName })
  },

  logClickEndGameButton(roomId: RoomId, roomName: string, scene: string, buttonName: string): void {
    sendInRoom('c_click_end_game_button', roomId, roomName, { button_scenes: scene, button_name: buttonName })
  },

  logPopupUpgradeTipDialog(roomId: RoomId, roomName: string, openScene: string): void {
    sendInRoom('c_popup_upgrade_tip_dialog', roomId, roomName, { open_scenes: openScene })
  },

  logClickUpgradeTipButton(roomId: RoomId, roomName: string, openScene: string, buttonName: string): void {
    sendInRoom('c_click_upgrade_tip_button', roomId, roomName, { open_scenes: openScene, button_name: buttonName })
  },

  logClickTributeButton(roomId: RoomId, roomName: string, tributeName: string, buttonName: string): void {
    sendInRoom('c_click_tribute_button', roomId, roomName, { tribute_name: tributeName, button_name: buttonName })
  },

  /** `handCount` and `result` are only reported for the first arrangement of a whole hand. */
  logClickOnekeyArrangeCardsButton(seconds: number, handCount?: number, result?: string): void {
    // Compares with undefined, so that a hand count of 0 or an empty result still counts as given.
    // If just one of the two is passed, neither is reported.
    const isWhole = handCount !== undefined && result !== undefined
    // An error while reporting ends here as a warning and doesn't reach the caller.
    try {
      // The time is rounded to hundredths of a second: 0.126 becomes 12.6, then 13, then 0.13.
      send('c_click_onekey_arrange_cards_button', {
        arrange_cards_consuming: Math.round(seconds * 100) / 100,
        ...(isWhole ? { hand_count: handCount, arrange_cards_result: result } : {}),
      })
    } catch (error) {
      logger.warn('[TraceGame] 一键理牌上报失败: ', error)
    }
  },

  logClickReportButton(pageName: string, accountId: string): void {
    if (accountId) send('c_click_report_button', { page_name: pageName, report_account_id: accountId })
    else logger.warn('[TraceGame] 被举报账号为空, 忽略上报: ', pageName)
  },
}
