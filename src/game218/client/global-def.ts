export const GameShare = {
  GAME_SCENE_FREE: 0,
  GAME_SCENE_PLAYING: 100,
  GAME_SCENE_DIS_CARD: 101,
  GAME_SCENE_JIN_GONG: 102,
  GAME_SCENE_FAN_GONG: 103,
  GAME_SCENE_OUT_CARD: 104,
  GAME_SCENE_ANI: 105,
  GAME_SCENE_XI_PAI: 106,
  GAME_SCENE_DOUBLE_TIMES: 107,

  // Times in seconds.
  TIME_WAIT_DOUBLE: 5,
  DEFAULT_TIME_WAIT_START: 15,
  DEFAULT_TIME_WAIT_OUTCARD: 15,
  DEFAULT_COMPARTMENT_MODE_TIME: 60,

  MY_POS: 0,
  GAME_PLAYER: 4,
  INVALID_CHAIR_ID: 65535,
  INVALID_VIEW_ID: 65535,

  GAME_NAME: 'TamBlo',
  GAME_NAME_CN: '翻簇',
  GAME_ID: 218,

  PLAY_WITH_BOMB_TYPE_NORMAL: 0,
  PLAY_WITH_BOMB_TYPE_ADD: 1,
  PLAY_WITH_BOMB_TYPE_MCL: 2,

  TOTAL_CARD_COUNT: 108,
  HAND_COUNT: 27,

  USER_RANK_STATES_NULL: 0,
  USER_RANK_SATAES_FIRST: 1,
  USER_RANK_SATAES_SECOND: 2,
  USER_RANK_SATAES_THREE: 3,
  USER_RANK_SATAES_TAIL: 4,

  CARD_TYPE_NULL: 0,
  CARD_TYPE_SINGLE: 1,
  CARD_TYPE_PAIRS: 2,
  CARD_TYPE_THREE: 3,
  CARD_TYPE_HU_LU: 4,
  CARD_TYPE_LINK: 5,
  CARD_TYPE_DOUBLE_LINK: 6,
  CARD_TYPE_THREE_LINK: 7,
  CARD_TYPE_SAME_COLOR_LINK: 8,
  CARD_TYPE_BOMB: 9,
  CARD_TYPE_FOUR_KING: 10,

  LOGIC_CARD_COLOR_NULL: 0,
  LOGIC_CARD_COLOR_FANG_KUAI: 1,
  LOGIC_CARD_COLOR_MEI_HUA: 2,
  LOGIC_CARD_COLOR_HONG_TAO: 3,
  LOGIC_CARD_COLOR_HEI_TAO: 4,

  en_ProtocolVersion: { MOBILE_PROTO_GAME_VER_0: 1, PC_PROTO_GAME_VER_0: 100 },
  GameMode: { JingDian: 0, HuoPin: 1, QianBian: 2, LaiZi: 3 },
} as const

/**
 * Sub-opcodes of the messages on the game channel. The client sends the messages with numbers up to 20, the server
 * sends the messages from 200 on.
 */
export const opcodes = {
  SUB_C_TUO_GUAN: 1,
  SUB_C_SHORT_MSG: 2,
  SUB_C_OUT_CARD: 3,
  SUB_C_PASS: 4,
  SUB_C_JINGONG: 5,
  SUB_C_HUANGONG: 6,
  SUB_C_USE_TOOL: 7,
  SUB_C_XI_PAI: 8,
  SUB_C_DOUBLE_TIMES: 9,
  SUB_C_USER_NEED_BUY_DOUBLE_TOOl: 12,
  SUB_C_JDMINI_SUBMIT: 18,
  SUB_C_SAVE_SORTED_CARD_TYPES: 19,
  SUB_C_CHANGE_THREE: 20,
  SUB_S_GAME_START: 200,
  SUB_S_DIS_CARD: 201,
  SUB_S_TUO_GUAN: 202,
  SUB_S_SHORT_MSG: 203,
  SUB_S_GAME_PLAY: 204,
  SUB_S_OUT_CARD: 205,
  SUB_S_USER_STATUS: 206,
  SUB_S_FRIEND_CARDS: 207,
  SUB_S_PASS: 208,
  SUB_S_GAME_END: 209,
  SUB_S_START_JINGONG: 210,
  SUB_S_JINGONG: 211,
  SUB_S_START_HUANGONG: 212,
  SUB_S_HUANGONG: 213,
  SUB_S_JINGONG_END: 214,
  SUB_S_SCENE_HEAD: 215,
  SUB_S_ALL_USE_TOOL: 216,
  SUB_S_USE_TOOL: 217,
  SUB_S_UPDATE_BOMB_TIMES: 218,
  SUB_S_XI_PAI: 220,
  SUB_S_START_DOUBLE: 223,
  SUB_S_USER_DOUBLE: 224,
  SUB_S_DOUBLE_OVER: 226,
  SUB_S_ARISTOCRAT_INFO: 229,
  SUB_S_QIANGCHU_SINGLE: 233,
  SUB_S_QIANGCHU_RESULT: 234,
  SUB_S_UPDATE_CAN_QIANGCHU: 235,
  SUB_S_USER_NEED_BUY_DOUBLE_TOOl: 236,
  SUB_S_USER_BUY_JI_PAI_QI_TOOl: 237,
  SUB_S_UPDATE_HAND_CARDS: 241,
  SUB_S_SAVING_BOX: 244,
  SUB_S_RANDOM_MAIN: 247,
  SUB_S_UNLIMITED_HAPPY_BEAN: 248,
  SUB_S_UPDATE_OUTCARD_TIME: 252,
  SUB_S_MIN_GAME_STAGE_COMEBACK: 257,
  SUB_S_RICH_WEEKLY_CARD: 258,
  SUB_S_SORTED_CARD_TYPES: 259,
  SUB_S_UPDATE_DOUBLE_TIMES: 260,
  SUB_S_CHANGE_THREE_START: 261,
  SUB_S_CHANGE_THREE: 262,
  SUB_S_CHANGE_THREE_END: 263,
  SUB_S_JINHUANGONG_STATE: 264,
} as const

export { type Chair, VIEWS, type View, ViewId } from '../rules/seats'

/** The slots in which the player wears dress-up items. */
export const SlotsId = {
  SCENE_SLOT: 23001,
  HEAD_SLOT: 23002,
  CARDFRAME_SLOT: 23003,
  TITLEFRAME_SLOT: 23010,
} as const

export enum ETeamStatus {
  PLAZA_TEAM_IN_FREE = 0,
  PLAZA_TEAM_MATCH_TEAM = 1,
  PLAZA_TEAM_MATCH_TABLE = 2,
  PLAZA_TEAM_IN_SIT = 3,
  PLAZA_TEAM_IN_PLAY = 4,
  PLAZA_TEAM_IN_LOGIN = 5,
  PLAZA_TEAM_IN_CONTINUE = 6,
}

export enum ShareType {
  common = 'common',
  box = 'box',
  inviteBox = 'inviteBox',
  team = 'team',
}

export enum ChatType {
  Text = 0,
  Emoji = 1,
  Dynamic = 2,
}

/** The state of the tribute when play begins. */
export enum GongPaiState {
  JINGONG_NULL = 0,
  JINGONG_CON = 1,
  JINGONG_KANG = 2,
  JINGONG_END = 3,
}

export enum PlayMode {
  JingDian = 0,
  TuantuanZhuan = 1,
  HuoPin = 2,
  LianDa = 3,
  BuXiPai = 4,
  BaHongTao = 6,
}

/** Where the player comes from when he goes back to the hall. */
export enum WhereToPlaza {
  Game = 1,
  Other = 2,
  Box = 3,
}

/** The names of the room types. The index is the last digit of the room mode. */
export const FrameRoomTypeDesc: readonly string[] = ['', '新手', '初级', '中级', '高级', '大师']

/** The names of the game's variants ("play methods"). The index is the first digit of the room mode. */
export const FramePlayMethodDesc: readonly string[] = ['', '经典', '团团转', '不洗牌', '2v2', '好友场', '八红桃翻簇']

// This app uses none of the constants below. They name values of the server and of the configuration.

/** The constants of the variant for three players. */
export const SRTBGameShare = {
  GAME_SCENE_FREE: 0,
  GAME_SCENE_PLAYING: 100,
  GAME_SCENE_DIS_CARD: 101,
  GAME_SCENE_JIN_GONG: 102,
  GAME_SCENE_FAN_GONG: 103,
  GAME_SCENE_OUT_CARD: 104,
  GAME_SCENE_ANI: 105,
  GAME_SCENE_XI_PAI: 106,
  GAME_SCENE_DOUBLE_TIMES: 107,
  GAME_SCENE_CHANGE_THREE: 108,
  GAME_PLAYER: 3,
} as const

export const GameMode = { NONE: 0, JING_DIAN: 1, BAI_BIAN: 2, QIAN_BIAN: 3 } as const
export const GameLevel = { NEW: 0, PRIMARY: 1, INTERMEDIATE: 2, ADVANCED: 3 } as const
export const FrameRoomType = { NewBee: 1, Primary: 2, Medium: 3, Advanced: 4, Master: 5 } as const
export const FramePlayMethod = { JingDian: 1, TuanTuanZhuan: 2, BuXiPai: 3, BaHongTao: 6 } as const
export const KickOutReason = { NEWER_ROUND_FULL: 14, ROOM_CUSTOM: 255 } as const
export const DressType = { TableBg: 1, HeadBg: 2, Title: 3 } as const
export const ItemType = { WEALTH: 0, HAPPYBEAN: 1, ITEM: 2, VITALITY: 13, RandomHB: 25, RANDOM_ITEM: 35 } as const
export const ItemDef = {
  RedPackTickets: 20205,
  RedPackTicketsTB: 21804,
  CardPlayerId1: 2003,
  NationalDayPower: 2020513,
  SuperDoubleCard: 34,
  SignInDoubleCard: 21804090,
} as const
export const ReliefValue = 500
export const NewPlayerOpt = 2
export const NewerLimitRound = -1

/** Labels by which the operator tells groups of players apart. */
export const PlayerLabel = {
  UE_PAY_LVL: 'UE_PAY_LVL',
  PT_CARD_GAME_ROUND_30D_1D_D_O: 'PT_CARD_GAME_ROUND_30D_1D_D_O',
  PT_IS_LOGIN_WEALTH_APP_TYPE_7_I: 'PT_IS_LOGIN_WEALTH_APP_TYPE_7_I',
  PT_MAXPAY_15D_16D_D_O: 'PT_MAXPAY_15D_16D_D_O',
  PT_USER_MAXPAY_YT_O: 'PT_USER_MAXPAY_YT_O',
  PT_USER_TOTALPAY_HT_1D_D_O: 'PT_USER_TOTALPAY_HT_1D_D_O',
  PT_USER_REGISTER_TIME_I: 'PT_USER_REGISTER_TIME_I',
  PT_PAY_3D_4D_D_O: 'PT_PAY_3D_4D_D_O',
  PT_PAY_7D_8D_D_O: 'PT_PAY_7D_8D_D_O',
  PT_PAY_15D_16D_D_O: 'PT_PAY_15D_16D_D_O',
  PT_PAY_30D_31D_D_O: 'PT_PAY_30D_31D_D_O',
  PT_USER_LAST_LOGIN_TIME_1D_1D_D_O: 'PT_USER_LAST_LOGIN_TIME_1D_1D_D_O',
} as const

/** The ids of the places where the app can show advertisements. */
export const PromotionZoneId = {
  plazaV: '00000000000000000000000000000001',
  plazaIcon: '00000000000000000000000000000002',
  game: '00000000000000000000000000000003',
  dailyH: '00000000000000000000000000000004',
  rewardV: '00000000000000000000000000000005',
  gameEndV: '00000000000000000000000000000006',
  gameEndH: '00000000000000000000000000000007',
  signIn: '00000000000000000000000000000008',
} as const

export const PRIVACY_URL = 'https://tamblo.example/privacy'
export const USER_AGREEMENT_URL = 'https://tamblo.example/agreement'
