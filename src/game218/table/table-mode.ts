import { roomCtrl } from '../../framework/session/room-ctrl'

/** How players come together: they sit down, the room matches them, or they meet in a private room. */
export type TableMode = 'normal' | 'match' | 'box'

export const tableMode = (): TableMode =>
  roomCtrl.autoMatch || roomCtrl.isTeamRoom ? 'match' : roomCtrl.box ? 'box' : 'normal'
