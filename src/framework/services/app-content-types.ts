import type { GiveItem } from './give-items'

/** The moments at which popups are offered. */
export enum PopupSceneType {
  SignInPlaza = 'signInPlaza',
  BackPlaza = 'backPlaza',
  Supplement = 'supplement',
  PlayWin = 'playWin',
  PlayLose = 'playLose',
}

/** A record of the operator's content. The app reads only its id. */
export interface ContentRecord {
  id: number
  [field: string]: unknown
}

export interface SigninRewardRecord {
  reward_id: number
  display_name?: string
  trigger_type?: number
  trigger_param1?: number
  trigger_param2?: number
  givepkg?: GiveItem[]
}

export interface SigninRecord {
  signin_class_id: number
  /** In seconds or milliseconds, like `end_time`. */
  begin_time?: number
  end_time?: number
  period_type?: number
  period_value?: number
  /** Whether the player's check-ins are counted anew when the period has ended. A missing value means true. */
  period_expire_reset?: boolean
  break_reset?: boolean
  status?: number
  resigin_item_id?: number
  resigin_item_count?: number
  signin_rewards?: SigninRewardRecord[]
}

export interface ItemRecord {
  id: number
  display_name?: string
  name?: string
  mainclass?: number
  subclass?: number
  count_type?: number
  equipslot_id?: number
  display_desc?: string
  validity?: number
  item_level?: number
  effect1_id?: number
  effect1_limit?: number
  effect1_value?: number
  effect2_id?: number
  effect2_limit?: number
  effect2_value?: number
  effect3_id?: number
  effect3_limit?: number
  effect3_value?: number
  max_effect_times?: number
  effect_period_type?: number
  effect_period_value?: number
  status?: number
  jump_url?: string
  image_path?: string
  /** The id of the item whose picture is shown if this item has none. */
  raw_item_id?: number
}

export interface PopupTreeEntry {
  id: number | string
  scene_code: PopupSceneType
  priority?: number
  scheme_version?: number
  /** The popup tree as a JSON text. */
  scheme?: string
}

/** A quest in the operator's files. Any field but `quest_id` may be missing. */
export interface QuestRecord {
  quest_id: number
  white_channels?: string[]
  black_channels?: string[]
  /** The categories in which the quest is listed. */
  taxonomy?: string[]
  givepkg?: GiveItem[]
  [field: string]: unknown
}

export interface ReferralRecord {
  id: number
  /** 1 if the referral (an advertisement for another app) is shown. */
  status?: number
  banner_url?: string
  os?: string
  app_channel?: string
  sort?: number
  target_id?: string | number
  target_name?: string
  launch_path?: string
  /**
   * A JSON text. Its field `delay` is the number of seconds from the player's visit to the other app until he can claim
   * the reward for it.
   */
  reward_cond?: string
}

/**
 * A parameter of the app that the operator can change. Its value is the `value` of the first condition that is true, or
 * else `default_value`.
 */
export interface RemoteParameter {
  parameter_name: string
  default_value?: unknown
  condition_values?: { condition_expr?: string; value?: unknown }[]
}
