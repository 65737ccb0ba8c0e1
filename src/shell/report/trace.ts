/*
 * Turns calls with plain arguments into named analytics events. The table `EVENTS` drives
 * everything: the types derive each method's arguments from its row, and `Trace` gets a method for
 * each key, which passes the arguments on to `send`. There they are matched with the row's field
 * names by position, joined with the values in `FIXED` and checked against `NEEDED`; then the
 * event goes to the service or a warning to the log. A new row is therefore enough for a new
 * method, but changing the order of fields in a row changes what existing calls mean.
 */
import { logger } from '../../framework/core/logger'
import { TOVI } from '../../sdk/core/service'

/** Where the player was when he entered a game. */
export enum EnterScene {
  /**
   * These texts are sent as they are, as the first part of `enter_type`. `NewStart` contains a
   * hyphen itself, so the first hyphen of an enter type doesn't always end the scene.
   */
  Hall = '大厅',
  SecondRoom = '二级房间',
  LuckSign = '幸运签到',
  NewStart = '新手-马上开局',
  NewSupplement = '新手补充',
  EightWildsGuide = '八红桃引导',
  EightWilds = '八红桃福卡',
  DailyTask = '每日任务',
  Team = '组队',
  Box = '包厢',
}

/**
 * The second part of `enter_type`: `Hall` with `QuickStart` gives "大厅-快速开始". No action contains a
 * hyphen, so the text after the last hyphen is the action.
 */
export enum EnterAction {
  EnterRoomList = '进入房间列表',
  QuickStart = '快速开始',
  ClickRoom = '点击房间',
  JumpGame = '跳转游戏',
  CreateRoom = '创建房间',
  JoinRoom = '加入房间',
}

/** `scene` is one of `EnterScene` or the caller's own text. */
export const makeEnterType = (scene: string, action: EnterAction): string => `${scene}-${action}`

/** The types of fields in the events. Fields that aren't listed hold text. */
interface Values {
  /**
   * A field has one type in all events. A new field that isn't text must be added here, or the
   * methods that use it accept only strings for it.
   */
  room_id: number
  game_id: number
  cost_item_id: number
  mall_item_price: number
  gwealth_num: number
  gwealth_progress: number
  enter_time_consuming: number
  signin_day: number | string
  receive_day: number | string
  weeklycard_id: number | string
  monthlycard_id: number | string
  mall_id: number | string
  open_type: number | string
  round_lose_hb: number | string
  current_progress: number | string
  is_team_captain: boolean
  is_success: boolean
  box_config_detail: { game_rule_name: string; game_rule_value: string }[]
  bank_gwealth_detail: object[]
  user_tag: unknown
  get_item_detail: unknown
}

/**
 * For each method of `Trace`: the name of its event, then the event's fields in the order of the method's arguments.
 */
const EVENTS = {
  logClickHallButton: 'c_click_hall_button button_scenes button_name',
  logClickSecRoomButton: 'c_click_sec_room_button button_scenes button_name',
  logClickGameButton: 'c_click_game_button room_id room_name button_scenes button_name',
  logClickEndGameButton: 'c_click_end_game_button room_id room_name button_scenes button_name',
  logEnterGame: 'c_enter_game enter_type game_id game_name',
  logClickMallItem:
    'c_click_mall_item buy_scenes cost_item_id open_scenes room_id room_name mall_item_name mall_item_price',
  logReceiveSigninReward: 'c_receive_signin_reward signin_receive_scenes signin_method signin_day signin_id',
  logReceiveTaskReward: 'c_receive_task_reward task_receive_scenes task_type task_id',
  logPopupNewGiftDialog: 'c_popup_new_gift_dialog open_scenes',
  logPopupNewSupplyBenefitsDialog: 'c_popup_new_supply_benefits_dialog open_scenes room_id room_name',
  logClickNewSupplyBenefitsButton:
    'c_click_new_supply_benefits_button open_scenes button_scenes button_name room_id room_name',
  logPopupNewBenefitsDialog: 'c_popup_new_benefits_dialog open_scenes',
  logPopupReturnBenefitsDialog: 'c_popup_return_benefits_dialog open_scenes',
  logPopupDailySigninDialog: 'c_popup_daily_signin_dialog open_scenes',
  logReceiveDailySigninReward: 'c_receive_daily_signin_reward signin_receive_scenes signin_method signin_day signin_id',
  logClickDailySigninButton: 'c_click_daily_signin_button open_scenes button_scenes button_name',
  logPopupNewWatchAdsReceiveHbDialog: 'c_popup_new_watch_ads_receive_hb_dialog open_scenes',
  logPopupHourRewardsDialog: 'c_popup_hour_rewards_dialog open_scenes',
  logClickHourRewardsButton: 'c_click_hour_rewards_button open_scenes button_scenes button_name',
  logPopupReliefFundDialog: 'c_jump_relief_fund_panel mall_item_name open_scenes room_id room_name',
  logClickReliefFundButton: 'c_click_relief_fund_button open_scenes button_scenes button_name',
  logReceiveReliefFund: 'c_receive_relief_fund relief_fund_receive_method open_scenes room_id room_name',
  logPopupActiveStarDialog: 'c_popup_active_star_dialog open_scenes',
  logPopupUpdateVersionDialog: 'c_popup_update_version_dialog open_scenes',
  logPopupWatchAdsReceiveHbDialog: 'c_popup_watch_ads_receive_hb_dialog open_scenes',
  logPopupDailySurpriseDialog: 'c_popup_daily_surprise_dialog gift_price_list open_scenes',
  logPopupSurpriseGiftDialog: 'c_popup_surprise_gift_dialog open_scenes',
  logReceiveSurpriseGift: 'c_receive_surprise_gift',
  logPopupWeeklycardDialog: 'c_popup_weeklycard_dialog open_scenes room_id room_name mall_item_name',
  logReceiveWeeklycardReward: 'c_receive_weeklycard_reward weeklycard_id receive_day',
  logPopupLuckyEggDialog: 'c_popup_lucky_egg_dialog open_scenes open_type',
  logReceiveLuckyEggReward: 'c_receive_lucky_egg_reward open_scenes mall_id',
  logPopupRangeGoldWin: 'c_popup_rangegold_win_dialog open_scenes mall_item_name',
  logPopupDoubleGwealthDialog: 'c_popup_double_gwealth_dialog room_id room_name open_scenes',
  logPopupReturnGwealthDialog: 'c_popup_return_gwealth_dialog room_id room_name open_scenes',
  logPopupWinAdsDialog: 'c_popup_win_ads_dialog room_id room_name open_scenes',
  logPopupSuperMonthlycardDialog: 'c_popup_super_monthlycard_dialog open_scenes page_name mall_item_name',
  logReceiveMonthlycardReward: 'c_receive_monthlycard_reward receive_day monthlycard_id',
  logEnterMainHall: 'c_enter_main_hall game_location recommend_embedded enter_time_consuming',
  logPopupEntranceGiftDialog: 'c_popup_entrance_gift_dialog open_scenes gift_price_list room_id room_name',
  logPopupFirstRechargeGiftDialog: 'c_popup_first_recharge_gift_dialog gift_price_list open_scenes room_id room_name',
  logPopupAfterFirstRechargeDialog: 'c_popup_after_first_recharge_dialog gift_price_list open_scenes',
  logPopupFirstRechargeToWeeklycardDialog: 'c_popup_first_recharge_to_weeklycard_dialog open_scenes',
  logReceiveFirstRechargeToWeeklycardReward: 'c_receive_first_recharge_to_weeklycard_reward receive_day weeklycard_id',
  logPopupOnsaleGwealthGiftDialog: 'c_popup_onsale_gwealth_gift_dialog mall_item_name open_scenes room_id room_name',
  logPopupSuperRebatesGiftDialog:
    'c_popup_super_rebates_gift_dialog open_scenes mall_item_name room_id room_name round_lose_hb',
  logPopupUnlimitedPlayGiftDialog: 'c_popup_unlimited_play_gift_dialog open_scenes gift_price_list room_id room_name',
  logPopupHbBankDialog: 'c_popup_hb_bank_dialog open_scenes page_name mall_item_name user_tag bank_gwealth_detail',
  logClickHbBankButton:
    'c_click_hb_bank_button open_scenes button_name click_before_page_name gwealth_progress gwealth_num',
  logPurchaseHbBankSuccess: 'c_purchase_hb_bank_success gwealth_num gwealth_progress open_scenes mall_item_name',
  logPopupCurrencyAdjustDialog: 'c_popup_currency_adjust_dialog open_scenes',
  logClickCurrencyAdjustButton: 'c_click_currency_adjust_button button_name',
  logShowVipPage: 'c_show_vip_page open_scenes page_name',
  logClickVipPageButton: 'c_click_vip_page_button button_name open_scenes page_name',
  logPopupCongratulationDialog: 'c_popup_congratulation_dialog page_name',
  logPopupLuckyCritGiftDialog: 'c_popup_lucky_crit_gift_dialog open_scenes',
  logClickLuckyCritButton: 'c_click_lucky_crit_button open_scenes button_name current_progress',
  logPopupInviteBoxDialog: 'c_popup_invite_box_dialog open_scenes',
  logClickInviteBoxButton: 'c_click_invite_box_button open_scenes button_name',
  logReferralBannerClick: 'c_click_referral_banner button_name button_scenes',
  logReferralPopupShow: 'c_popup_referral_dialog open_scenes target_name',
  logReferralPopupClick: 'c_click_referral_dialog button_name',
  logPopupPrivacyDialog: 'tovi_popup_privacy_dialog',
  logAgreePrivacyAgreement: 'c_agree_privacy_agreement',
  logDisagreePrivacyAgreement: 'c_disagree_privacy_agreement',
  logClickEntertainmentCenterButton: 'c_click_entertainment_center_button button_scenes button_name',
  logReceiveEntertainmentReward: 'c_receive_entertainment_reward reward_name',
  logPopupGuideDialog: 'c_popup_guide_dialog page_name open_scenes room_id room_name',
  logClickGuideButton: 'c_click_guide_button page_name open_scenes room_id room_name',
  logShowBox: 'c_show_box open_scenes page_name',
  logClickBoxButton: 'c_click_box_button button_name',
  logEnterBox: 'c_enter_box box_config_detail box_enter_type room_id',
  logShowRecord: 'c_show_record open_scenes',
  logClickRecordButton: 'c_click_record_button button_name',
  logShowReplay: 'c_show_replay replay_code room_id',
  logClickReplayButton: 'c_click_replay_button replay_code room_id button_name',
  logEnter2v2Group: 'c_enter_2v2_group room_id page_name is_team_captain',
  logPopupDailyShareActivityDialog: 'c_popup_daily_share_activity_dialog open_scenes',
  logReceiveShareReward: 'c_receive_share_reward get_item_detail is_success',
  logPopupAssistanceTreasureBoxActivityDialog: 'c_popup_assistance_treasure_box_activity_dialog open_scenes',
  logClickAssistanceTreasureBoxActivityButton:
    'c_click_assistance_treasure_box_activity_button page_name open_scenes button_name',
  logPopupCollectionDialog: 'c_popup_collection_dialog open_scenes',
  logClickCollectionButton: 'c_click_collection_button open_scenes button_name',
} as const

/**
 * The keys of `EVENTS`. `FIXED` and `NEEDED` use them too, so an entry there for an unknown method
 * doesn't compile.
 */
type Operation = keyof typeof EVENTS

/**
 * Looks up a field's type by its name: `room_id` gives number, while `room_name` isn't listed and
 * gives string.
 */
type ValueOf<Field> = Field extends keyof Values ? Values[Field] : string

/**
 * Splits a row at its spaces, as `send` does at run time: "c_show_box open_scenes page_name"
 * becomes a tuple of three words. This works only because `EVENTS` is declared `as const`. If the
 * rows were plain strings, the result would be a single word and the methods would take no
 * arguments.
 */
type Words<Row> = Row extends `${infer First} ${infer Rest}` ? [First, ...Words<Rest>] : [Row]

/** All arguments are optional. If an argument is missing, the event doesn't contain its field. */
type Arguments<Row> =
  Words<Row> extends [unknown, ...infer Fields] ? { [Index in keyof Fields]?: ValueOf<Fields[Index]> } : never

/**
 * Gives `logEnterGame` the optional arguments string, number and string, from `enter_type`,
 * `game_id` and `game_name`. The compiler can't notice two swapped texts:
 * `logPopupEntranceGiftDialog` takes the scene before the price list,
 * `logPopupFirstRechargeGiftDialog` the other way round. These types are also the only check of
 * the arguments, since `send` takes unknown values.
 */
type Operations = { readonly [Name in Operation]: (...values: Arguments<(typeof EVENTS)[Name]>) => void }

/** Fields that these events contain even if no argument sets them. */
const FIXED: { [Name in Operation]?: object } = {
  logEnterGame: { game_name: '' },
  logReferralPopupClick: { button_scenes: '拍脸图' },
}

/**
 * The field that each of these methods needs. If the field is missing, the method sends no event but logs a warning.
 * `name` is the field's name in that warning, and `context` lists other fields that the warning shows.
 */
const NEEDED: { [Name in Operation]?: [field: string, name: string, context?: Record<string, string>] } = {
  logClickHallButton: ['button_name', 'name', { scene: 'button_scenes' }],
  logClickGameButton: ['room_id', 'roomId', { scene: 'button_scenes', name: 'button_name' }],
  logClickEndGameButton: ['room_id', 'roomId', { scene: 'button_scenes', name: 'button_name' }],
  logEnterGame: ['game_id', 'gameId', { enterType: 'enter_type' }],
  logClickEntertainmentCenterButton: ['button_name', 'buttonName', { buttonScenes: 'button_scenes' }],
  logClickHbBankButton: ['button_name', 'buttonName'],
  logClickRecordButton: ['button_name', 'buttonName'],
  logClickReplayButton: ['button_name', 'buttonName'],
  logClickAssistanceTreasureBoxActivityButton: ['button_name', 'buttonName'],
  logPopupCongratulationDialog: ['page_name', 'page_name'],
  logReferralBannerClick: ['button_name', 'targetName'],
  logReferralPopupClick: ['button_name', 'targetName'],
}

/**
 * Does the work for all methods of `Trace`. It either sends exactly one event or logs exactly one
 * warning.
 */
function send(operation: Operation, values: readonly unknown[]): void {
  // A row with a single word, such as that of `logReceiveSurpriseGift`, leaves `names` empty, and
  // the event has no fields.
  const [event = '', ...names] = EVENTS[operation].split(' ')
  // Pairs each name with the argument at the same place. Only undefined is dropped, so 0, false
  // and empty text stay in the event. To skip a field in the middle, a caller passes undefined for
  // it. Arguments beyond the last name are ignored.
  const given = names.map((name, index) => [name, values[index]]).filter(([, value]) => value !== undefined)
  // The arguments come last and so win over the fixed values: a third argument of `logEnterGame`
  // replaces the empty `game_name`. This relies on the filter above, because an undefined value
  // would overwrite the fixed one as well.
  const fields: Record<string, unknown> = { ...FIXED[operation], ...Object.fromEntries(given) }

  // For an operation without an entry, `needed` is undefined and the event is sent unchecked. The
  // field in an entry is plain text to the compiler; if it doesn't match a name in the operation's
  // row, the event is never sent.
  const [needed, name, context = {}] = NEEDED[operation] ?? []
  // Any falsy value counts as missing, so a needed id of 0 or an empty button name stops the
  // event, not only an argument that was left out.
  if (!needed || fields[needed]) {
    TOVI.Service.instance().dataEvent(event, fields)
    return
  }
  // An id is shown with its value, as in "无效(0)", which tells a 0 from an id that wasn't passed at
  // all. Other fields are just called empty.
  const fault = needed.endsWith('_id') ? `无效(${fields[needed]})` : '为空'
  // The key is the label in the warning and the value is the field to read: `{ scene:
  // 'button_scenes' }` gives "scene=房间". A field that wasn't passed shows up as "undefined".
  const details = Object.entries(context).map(([label, field]) => `${label}=${fields[field]}`)
  // Without a context the warning ends after "跳过发送", with no colon.
  const ending = details.length > 0 ? `: ${details.join(', ')}` : ''
  logger.warn(`[Trace] ${operation} ${name} ${fault}，跳过发送${ending}`)
}

/** Reports what the player sees and does. Example: `Trace.logClickHallButton('大厅', '商城')`. */
export const Trace = Object.fromEntries(
  (Object.keys(EVENTS) as Operation[]).map((name) => [name, (...values: unknown[]) => send(name, values)]),
) as Operations
