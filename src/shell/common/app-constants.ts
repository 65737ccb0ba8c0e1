import { SYS_UI_SORTING_ORDER } from '../../framework/ui/screen-change'

/** The sorting orders of the overlays on the UI root (the highest is on top), and other fixed values of the shell. */
export const AppConstants = {
  SYS_UI_SORTING_ORDER,
  ARISTOCRAT_SCORE_SORTING_ORDER: 1001,
  WAITING_SORTING_ORDER: 9998,
  MESSAGE_BOX_SORTING_ORDER: 9999,
  TOAST_SORTING_ORDER: 10000,
  FUI_GATE_HINT_DELAY_MS: 1000,
} as const

/** The slots in which the player wears dress-up items. */
export enum SlotsId {
  SCENE_SLOT = 23001,
  HEAD_SLOT = 23002,
  CARDFRAME_SLOT = 23003,
  TITLEFRAME_SLOT = 23010,
}
