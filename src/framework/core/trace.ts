import { TOVI } from '../../sdk/core/service'

/** Reports to the analytics that the player has tried to enter a room. `seconds` is how long the attempt took. */
export function traceEnterRoom(
  gameId: number,
  gameName: string,
  roomId: number,
  roomType: number | string,
  roomName: string,
  enterType: number | string,
  seconds: number,
  success: boolean,
  errorReason?: string,
): void {
  TOVI.Service.instance().dataEvent('c_enter_room', {
    game_id: gameId,
    game_name: gameName,
    room_id: roomId,
    room_type: roomType,
    room_name: roomName,
    enter_type: enterType,
    is_success: success,
    enter_time_consuming: seconds,
    ...(errorReason ? { enter_error_reason: errorReason } : {}),
  })
}

export function traceReconnectGame(fields: Record<string, unknown>): void {
  TOVI.Service.instance().dataEvent('c_reconnect_game', fields)
}
