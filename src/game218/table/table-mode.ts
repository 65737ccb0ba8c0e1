import { roomCtrl } from '../../framework/session/room-ctrl'

/**
 * How a player gets a table: by entering the room ('normal'), by a search for free players ('match'), or in a private
 * room ('box').
 */
export type TableMode = 'normal' | 'match' | 'box'

export const tableMode = (): TableMode =>
  roomCtrl.autoMatch || roomCtrl.isTeamRoom ? 'match' : roomCtrl.box ? 'box' : 'normal'
