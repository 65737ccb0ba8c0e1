/*
 * Declares the data that a room holds about one user and derives a getter or setter for most of
 * it, without behaviour of its own. `GameUser` extends the result and adds the methods that keep
 * several fields, or several objects, in step. The accessor lists name the properties as strings,
 * and many setters also name the update number that belongs to the property, so a renamed or added
 * field has to be matched there. Fields whose change has consequences elsewhere, such as
 * `gameParty` or `matchInstance`, are left out of the setter list and are changed through methods
 * of `GameUser`.
 */
import { Updatable } from '../../core/update-mask'
import { gDef } from '../../defs/g-def'
import { GameDefine } from '../../defs/game-define'
import { UpdateDefine } from '../../defs/update-define'
import { UserDefine } from '../../defs/user-def'
import type { Quest } from '../../lobby/model/quest'
import type { UserItem } from '../../lobby/model/user-item'
import { withAccessors } from './accessors'
import type { GameParty } from './game-party'
import type { GameRoom } from './game-room'
import type { GameTable } from './game-table'
import type { GameUser } from './game-user'
import type { MatchInstance } from './match-instance'
import type { MatchGameTeam, MatchObject } from './match-object'

/**
 * One entry of `equipSlots`. `slotId` repeats the map key, and `setEquipSlotInfo` replaces the
 * entry as a whole instead of changing it.
 */
export interface EquipSlot {
  slotId: number
  itemId: number
  allowEquip: boolean
}

class Data extends Updatable {
  /**
   * `id` and `room` keep these start values unless the constructor of `GameUser` receives both.
   */
  id = 0
  room: GameRoom | null = null

  /**
   * 0 stands for no number of his own. `getNumber` of `GameUser` then answers with the id, which
   * is why the getter list has no entry for this field.
   */
  number = 0
  userType = UserDefine.UT_NORMAL
  gender = UserDefine.GENDER_UNKNOWN
  faceId = 0
  name = ''
  /**
   * The text means "game player". Users whose nickname hasn't been set share it, so a search for
   * it by nickname gives the one of them with the lowest id.
   */
  nickName = '游戏玩家'
  telephone = ''
  email = ''
  address = ''
  idCard = ''
  qq = ''
  customFace = ''
  signature = ''
  rawAvatarUrl = ''
  openId = ''
  wealth = 0
  /**
   * Read and written as `getHpBean` and `setHpBean`.
   */
  happyBean = 0
  experience = 0
  areaId = 0
  /**
   * The getter is `getTicket`, the setter `setAwardTicket`.
   */
  awardTicket = 0
  groupId = 0
  todayWealthDiff = 0
  level = 0
  charm = 0
  birthday = 0
  contactType = UserDefine.USER_CONTACT_T_NONE
  bankVerifyType = UserDefine.BANK_VERIFY_TYPE_PWD
  vipGrade = 1
  vipType = UserDefine.VIP_TYPE_NONE
  gold = 0
  diamond = 0
  subsiteId = 0
  clientType = gDef.ClientType.CLIENT_TYPE_UNKNOWN
  clientIp = 0
  /**
   * 0 is the start value and also a possible coordinate, so the value alone doesn't tell whether a
   * position has been received.
   */
  latitude = 0
  longitude = 0
  altitude = 0
  sessionKey = ''

  /**
   * `table` and `chairId` belong together: `GameTable` writes both whenever the user takes or
   * leaves a place. For an onlooker, `chairId` is the chair that he watches, not one that he
   * occupies.
   */
  table: GameTable | null = null
  chairId = GameDefine.INVALID_CHAIR_ID
  /**
   * Holds two things in one number: the game state in the bits of `ROOM_US_GAME_MASK`, and flags
   * such as offline or matching a table in others. Use `setGameStatus` to change the state alone,
   * since `setStatus` replaces the whole number.
   */
  status = GameDefine.ROOM_US_GAME_FREE
  /**
   * The whole previous status with its flags. `getLastGameStatus` cuts out the game state.
   */
  lastStatus = GameDefine.ROOM_US_GAME_FREE
  /**
   * The last place, saved before `table` and `chairId` are wiped, so it's still known after the
   * user has stood up.
   */
  lastTableId = GameDefine.INVALID_TABLE_ID
  lastChairId = GameDefine.INVALID_CHAIR_ID
  /** When the user sat down, in seconds of our clock; 0 when he doesn't sit. */
  sitDownTime = 0
  allowUserLookon = false

  score = 0
  /**
   * `getPlayRound` adds up these five counters, and `updateScore` raises one of them for each
   * result that it knows. A new kind of result would have to be added in both places.
   */
  winRound = 0
  lostRound = 0
  drawRound = 0
  fleeRound = 0
  breakRound = 0
  yestodayScore = 0
  /**
   * The getter is `geDaliyScoreRank`, the setter `setDailyScoreRank`.
   */
  dailyScoreRank = 0
  /**
   * Has a fixed length. `setGameExtData` ignores an index at or beyond it, and `getGameExtData`
   * answers 0 there.
   */
  gameExtData = new Array<number>(GameDefine.GAME_EXT_DATA_COUNT).fill(0)
  identity = 0
  roomRight = 0
  gameRight = 0
  auditionCityId = 0
  auditionRank = 0
  auditionCityRank = 0

  /**
   * `setMatchFlag` is the plain setter. `receiveMatchFlags` also tells the match instance when the
   * finished flag changes.
   */
  matchFlags = 0
  matchRank = 0
  /**
   * The index alone doesn't make the user a member of an instance. `receiveMatchInstIndex` stores
   * it and moves him between instances, while the plain setter does no such move.
   */
  matchInstIndex = -1
  matchChallengeEndTime = 0
  validFreeChallengeTimes = 0
  validPayChallengeTimes = 0
  matchFeeType = GameDefine.MATCH_FEE_TYPE_INVALID
  matchFeeValue = 0
  matchFeeCount = 0
  matchInstance: MatchInstance | null = null
  /**
   * The value of `matchInstance` before the latest `setMatchInstance`; it stays until the next
   * such call or until `resetLastMatchInstance`.
   */
  lastMatchInstance: MatchInstance | null = null
  matchGameTeam: MatchGameTeam | null = null
  /**
   * One half of a two-way link, the other being the object's `user`. `setMatchObject` changes both
   * halves.
   */
  matchObject: MatchObject | null = null
  gameTeamId = 0
  gameTeamJob = GameDefine.GAMETEAM_JOB_MEMBER
  gameTeamName = ''

  /**
   * Set through `setGameParty`, because joining or leaving a party also deletes invitations.
   */
  gameParty: GameParty | null = null
  /**
   * The party that the user has just left. It is kept until `clearUpdateMask` runs with the party
   * id marked as updated, so code that handles the update can still reach the old party.
   */
  leftGameParty: GameParty | null = null
  /**
   * A plain stored value that isn't derived from the invitation maps below; the sizes of those
   * come from separate methods of `GameUser`.
   */
  invitedCount = 0
  firstInvitedTime = 0
  /** The users whom this user has invited into his party. */
  invitesSent = new Map<number, GameUser>()
  /** The users who have invited this user into their party. */
  invitesReceived = new Map<number, GameUser>()

  /**
   * Keyed by item id. `setItem` changes only items that are already in here and adds none.
   */
  items = new Map<number, UserItem>()
  equipSlots = new Map<number, EquipSlot>()
  quests = new Map<number, Quest>()

  /**
   * Takes no arguments, so `GameUser` fills in `id` and `room` after `super()`.
   */
  constructor() {
    super(UpdateDefine.USER_GAME_END)
  }
}

/** What a room knows of one user, with plain getters and setters. */
export const GameUserRecord = withAccessors(
  Data,
  {
    getId: 'id',
    getRoom: 'room',
    getName: 'name',
    getNickName: 'nickName',
    getRawAvatarUrl: 'rawAvatarUrl',
    getOpenId: 'openId',
    getUserType: 'userType',
    getVipGrade: 'vipGrade',
    getVipType: 'vipType',
    getGender: 'gender',
    getFaceId: 'faceId',
    getWealth: 'wealth',
    getHpBean: 'happyBean',
    getTicket: 'awardTicket',
    getExperience: 'experience',
    getLevel: 'level',
    getAreaId: 'areaId',
    getGroupId: 'groupId',
    getCharm: 'charm',
    getBirthday: 'birthday',
    getTelephone: 'telephone',
    getEmail: 'email',
    getAddress: 'address',
    getIdCard: 'idCard',
    getQQ: 'qq',
    getCustomFace: 'customFace',
    getSignature: 'signature',
    getTodayWealthDiff: 'todayWealthDiff',
    getContactType: 'contactType',
    getBankVerifyType: 'bankVerifyType',
    getSessionKey: 'sessionKey',
    getLatitude: 'latitude',
    getLongitude: 'longitude',
    getAltitude: 'altitude',
    getClientIp: 'clientIp',
    getGold: 'gold',
    getDiamond: 'diamond',
    getIdentity: 'identity',
    getRoomRight: 'roomRight',
    getGameRight: 'gameRight',
    getAuditionCityId: 'auditionCityId',
    getAuditionRank: 'auditionRank',
    getAuditionCityRank: 'auditionCityRank',
    getGameTeamId: 'gameTeamId',
    getGameTeamJob: 'gameTeamJob',
    getGameTeamName: 'gameTeamName',
    getMatchFlags: 'matchFlags',
    getMatchRank: 'matchRank',
    getMatchInstIndex: 'matchInstIndex',
    getMatchChallengeEndTime: 'matchChallengeEndTime',
    getValidFreeChallengeTimes: 'validFreeChallengeTimes',
    getValidPayChallengeTimes: 'validPayChallengeTimes',
    getMatchFeeType: 'matchFeeType',
    getMatchFeeValue: 'matchFeeValue',
    getMatchFeeCount: 'matchFeeCount',
    getMatchInstance: 'matchInstance',
    getLastMatchInstance: 'lastMatchInstance',
    getMatchGameTeam: 'matchGameTeam',
    getMatchObject: 'matchObject',
    getScore: 'score',
    getWinRound: 'winRound',
    getLostRound: 'lostRound',
    getDrawRound: 'drawRound',
    getFleeRound: 'fleeRound',
    getBreakRound: 'breakRound',
    getYestodayScore: 'yestodayScore',
    geDaliyScoreRank: 'dailyScoreRank',
    getTable: 'table',
    getChairId: 'chairId',
    getLastTableId: 'lastTableId',
    getLastChairId: 'lastChairId',
    getSitDownTime: 'sitDownTime',
    getInvitedCount: 'invitedCount',
    getFirstInvitedTime: 'firstInvitedTime',
    getGameParty: 'gameParty',
    getLeftGameParty: 'leftGameParty',
    isAllowUserLookon: 'allowUserLookon',
    getStatus: 'status',
    getLastStatus: 'lastStatus',
    getInviteJoinGamePartyUserMap: 'invitesSent',
    getInvitedJoinGamePartyUserMap: 'invitesReceived',
    getItemMap: 'items',
    getEquipSlots: 'equipSlots',
    getQuestMap: 'quests',
  },
  {
    setNumber: ['number', UpdateDefine.USER_GAME_FIELD_NUMBER],
    setName: ['name', UpdateDefine.USER_GAME_FIELD_NAME],
    setNickName: ['nickName', UpdateDefine.USER_GAME_FIELD_NICKNAME],
    setUserType: ['userType', UpdateDefine.USER_GAME_FIELD_TYPE],
    setGender: ['gender', UpdateDefine.USER_GAME_FIELD_GENDER],
    setFaceId: ['faceId', UpdateDefine.USER_GAME_FIELD_FACE_ID],
    setCustomFace: ['customFace', UpdateDefine.USER_GAME_FIELD_CUSTOMFACE],
    setWealth: ['wealth', UpdateDefine.USER_GAME_FIELD_WEALTH],
    setHpBean: ['happyBean', UpdateDefine.USER_GAME_FIELD_HAPPYBEAN],
    setExperience: ['experience', UpdateDefine.USER_GAME_FIELD_XP],
    setLevel: ['level', UpdateDefine.USER_GAME_FIELD_LEVEL],
    setSignature: ['signature', UpdateDefine.USER_GAME_FIELD_SIGNATURE],
    setBirthday: ['birthday', UpdateDefine.USER_GAME_FIELD_BIRTHDAY],
    setTelephone: ['telephone', UpdateDefine.USER_GAME_FIELD_TELEPHONE],
    setEmail: ['email', UpdateDefine.USER_GAME_FIELD_EMAIL],
    setAddress: ['address', UpdateDefine.USER_GAME_FIELD_ADDRESS],
    setIdCard: ['idCard', UpdateDefine.USER_GAME_FIELD_IDENTITY_NUM],
    setQQ: ['qq', UpdateDefine.USER_GAME_FIELD_TENCENTQQ],
    setAreaId: ['areaId', UpdateDefine.USER_GAME_FIELD_AREA_ID],
    setScore: ['score', UpdateDefine.USER_GAME_FIELD_SCORE],
    setWinRound: ['winRound', UpdateDefine.USER_GAME_FIELD_WIN_ROUND],
    setLostRound: ['lostRound', UpdateDefine.USER_GAME_FIELD_LOST_ROUND],
    setDrawRound: ['drawRound', UpdateDefine.USER_GAME_FIELD_DRAW_ROUND],
    setFleeRound: ['fleeRound', UpdateDefine.USER_GAME_FIELD_FLEE_ROUND],
    setBreakRound: ['breakRound', UpdateDefine.USER_GAME_FIELD_BREAK_ROUND],
    setYestodayScore: ['yestodayScore', UpdateDefine.USER_GAME_FIELD_YESTODAY_SCORE],
    setDailyScoreRank: ['dailyScoreRank', UpdateDefine.USER_GAME_FIELD_SCORE_DAYDIFF_RANK],
    setIdentity: ['identity', UpdateDefine.USER_GAME_FIELD_IDENTITY_TYPE],
    setRoomRight: ['roomRight', UpdateDefine.USER_GAME_FIELD_ROOM_RIGHT],
    setGameRight: ['gameRight', UpdateDefine.USER_GAME_FIELD_GAME_RIGHT],
    setAuditionCityId: ['auditionCityId', UpdateDefine.USER_GAME_FIELD_AUDITION_CITY_ID],
    setAuditionRank: ['auditionRank', UpdateDefine.USER_GAME_FIELD_AUDITION_RANK],
    setAuditionCityRank: ['auditionCityRank', UpdateDefine.USER_GAME_FIELD_AUDITION_CITY_RANK],
    setGameTeamId: ['gameTeamId', UpdateDefine.USER_GAME_FIELD_GAMETEAM_ID],
    setGameTeamJob: ['gameTeamJob', UpdateDefine.USER_GAME_FIELD_GAMETEAM_JOB],
    setGameTeamName: ['gameTeamName', UpdateDefine.USER_GAME_FIELD_GAMETEAM_NAME],
    setMatchFlag: ['matchFlags', UpdateDefine.USER_GAME_FIELD_MATCH_FLAGS],
    setMatchRank: ['matchRank', UpdateDefine.USER_GAME_FIELD_MATCH_RANK],
    setMatchInstIndex: ['matchInstIndex', UpdateDefine.USER_GAME_FIELD_MATCH_INST_INDEX],
    setValidFreeChallengeTimes: ['validFreeChallengeTimes', UpdateDefine.USER_GAME_FIELD_VALID_FREE_CHALLENGE_TIMES],
    setValidPayChallengeTimes: ['validPayChallengeTimes', UpdateDefine.USER_GAME_FIELD_VALID_PAY_CHALLENGE_TIMES],
    setMatchFeeType: ['matchFeeType', UpdateDefine.USER_GAME_FIELD_MATCH_FEE_TYPE],
    setMatchFeeValue: ['matchFeeValue', UpdateDefine.USER_GAME_FIELD_MATCH_FEE_VALUE],
    setMatchFeeCount: ['matchFeeCount', UpdateDefine.USER_GAME_FIELD_MATCH_FEE_COUNT],
    setGold: ['gold', UpdateDefine.USER_GAME_FIELD_GOLD],
    setDiamond: ['diamond', UpdateDefine.USER_GAME_FIELD_DIAMOND],

    setGroupId: 'groupId',
    setCharm: 'charm',
    setAwardTicket: 'awardTicket',
    setTodayWealthDiff: 'todayWealthDiff',
    setContactType: 'contactType',
    setVipGrade: 'vipGrade',
    setBankVerifyType: 'bankVerifyType',
    setSessionKey: 'sessionKey',
    setMatchChallengeEndTime: 'matchChallengeEndTime',
    setMatchGameTeam: 'matchGameTeam',
    setTable: 'table',
    setChairId: 'chairId',
    setInvitedCount: 'invitedCount',
    setFirstInvitedTime: 'firstInvitedTime',
    setAllowUserLookon: 'allowUserLookon',
  },
)
