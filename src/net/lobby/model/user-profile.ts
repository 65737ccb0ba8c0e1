/*
 * Stores the player's account data and takes the lobby's changes to it. Data arrives in two ways:
 * setters are called with values read elsewhere, such as those of a login, and updateField reads a
 * message through the field table. Both ways write the same properties, and the mask inherited
 * from Updatable tells which fields were touched. A narrower set at the end picks the ids that
 * updateField reports to its caller, so the mask can hold more fields than the returned list.
 */
import type { ByteArchive } from '../../core/byte-archive'
import type { ClientPacket } from '../../core/client-packet'
import { readLengthForm } from '../../core/length-update'
import { type Fields, Updatable } from '../../core/update-mask'
import { gDef } from '../../defs/g-def'
import { UpdateDefine } from '../../defs/update-define'
import { UserDefine } from '../../defs/user-def'

/** The player's account, and the data that the lobby sends about the player. Times are in seconds. */
export class UserProfile extends Updatable {
  /**
   * The field table has no entry for the id, so it comes from setId and an update can't change it.
   */
  Id = 0
  number = 0
  account = ''
  /**
   * The session key, the login type, the first-login mark and the last login time are not in the
   * field table either. They describe the login itself and are set through their setters.
   */
  sessionKey = ''
  loginType = gDef.LoginType.LOGIN_T_USER_NAME
  firstLogin = false
  lastLoginTime = 0
  userType = UserDefine.UT_NORMAL
  nickname = ''
  gender = UserDefine.GENDER_UNKNOWN
  faceId = 0
  customFace = ''
  /**
   * There is no setter for this one; the field table fills it. The same goes for the activity
   * score, the VIP values, the bank verify type and the mobile binding.
   */
  rawAvatarUrl = ''
  telephone = ''
  wealth = 0
  happyBean = 0
  gold = 0
  diamond = 0
  awardTicket = 0
  charm = 0
  activescore = 0
  /**
   * Starts at 1, not 0, so a profile that has had no update yet already shows grade 1.
   */
  vipGrade = 1
  vipXp = 0
  vipExpireTime = 0
  vipType = UserDefine.VIP_TYPE_NONE
  guardianType = UserDefine.GUARDIAN_TYPE_NOT_AUTHORIZED
  bankPwdInited = false
  bankVerifyType = UserDefine.BANK_VERIFY_TYPE_PWD
  bindMobile = false

  /**
   * The mask is inherited, so the base class must be given the end of the user field ids before
   * any field can be marked.
   */
  constructor() {
    super(UpdateDefine.USER_END)
  }

  getId(): number {
    return this.Id
  }
  /** The number by which players know each other. If the user has no number, returns his id. */
  getNumber(): number {
    // 0 counts as no number. With number 0 and id 7 this returns 7; with number 88 and id 7 it
    // returns 88.
    return this.number || this.Id
  }
  getAccount(): string {
    return this.account
  }
  getSessionKey(): string {
    return this.sessionKey
  }
  getLoginType(): number {
    return this.loginType
  }
  isFirstLogin(): boolean {
    return this.firstLogin
  }
  getLastLoginTime(): number {
    return this.lastLoginTime
  }
  getUserType(): number {
    return this.userType
  }
  getNickname(): string {
    return this.nickname
  }
  getGender(): number {
    return this.gender
  }
  getFaceId(): number {
    return this.faceId
  }
  getCustomFace(): string {
    return this.customFace
  }
  getRawAvatarUrl(): string {
    return this.rawAvatarUrl
  }
  getTelephone(): string {
    return this.telephone
  }
  getWealth(): number {
    return this.wealth
  }
  getHpBean(): number {
    return this.happyBean
  }
  getGold(): number {
    return this.gold
  }
  getDiamond(): number {
    return this.diamond
  }
  getAwardTicket(): number {
    return this.awardTicket
  }
  getCharm(): number {
    return this.charm
  }
  getActiveScore(): number {
    return this.activescore
  }
  getVipGrade(): number {
    return this.vipGrade
  }
  GetVipXp(): number {
    return this.vipXp
  }
  getVipExpireTime(): number {
    return this.vipExpireTime
  }
  getVipType(): number {
    return this.vipType
  }
  getGuardianType(): number {
    return this.guardianType
  }
  isBankPwdInited(): boolean {
    return this.bankPwdInited
  }
  getBankVerifyType(): number {
    return this.bankVerifyType
  }
  isBindMobile(): boolean {
    return this.bindMobile
  }

  /**
   * The setters from here to setTelephone leave the mask alone, so a listener that checks the mask
   * won't see their changes.
   */
  setId(value: number): void {
    this.Id = value
  }
  setNumber(value: number): void {
    this.number = value
  }
  setAccount(value: string): void {
    this.account = value
  }
  setSessionKey(value: string): void {
    this.sessionKey = value
  }
  setLoginType(value: number): void {
    this.loginType = value
  }
  setFirstLogin(value: boolean): void {
    this.firstLogin = value
  }
  setLastLoginTime(value: number): void {
    this.lastLoginTime = value
  }
  setNickname(value: string): void {
    this.nickname = value
  }
  setTelephone(value: string): void {
    this.telephone = value
  }

  // These setters also mark their field as updated.
  setUserType(value: number): void {
    // The value is stored first and then marked. The mark is set even if the value is the same as
    // before, so a mark means that the field was written, not that it differs.
    this.userType = value
    this.m_updateMask.set(UpdateDefine.USER_FIELD_TYPE)
  }
  setGender(value: number): void {
    this.gender = value
    this.m_updateMask.set(UpdateDefine.USER_FIELD_GENDER)
  }
  setFaceId(value: number): void {
    this.faceId = value
    this.m_updateMask.set(UpdateDefine.USER_FIELD_FACE_ID)
  }
  setCustomFace(value: string): void {
    this.customFace = value
    this.m_updateMask.set(UpdateDefine.USER_FIELD_CUSTOMFACE)
  }
  setWealth(value: number): void {
    this.wealth = value
    this.m_updateMask.set(UpdateDefine.USER_FIELD_WEALTH)
  }
  setHpBean(value: number): void {
    this.happyBean = value
    this.m_updateMask.set(UpdateDefine.USER_FIELD_HAPPYBEAN)
  }
  setGold(value: number): void {
    this.gold = value
    this.m_updateMask.set(UpdateDefine.USER_FIELD_GOLD)
  }
  setDiamond(value: number): void {
    this.diamond = value
    this.m_updateMask.set(UpdateDefine.USER_FIELD_DIAMOND)
  }
  setAwardTicket(value: number): void {
    this.awardTicket = value
    this.m_updateMask.set(UpdateDefine.USER_FIELD_AWARD_TICKET)
  }
  setCharm(value: number): void {
    this.charm = value
    this.m_updateMask.set(UpdateDefine.USER_FIELD_CHARM)
  }
  setGuardianType(value: number): void {
    this.guardianType = value
    this.m_updateMask.set(UpdateDefine.USER_FIELD_GUARDIAN_TYPE)
  }
  setBankPassInit(value: boolean): void {
    this.bankPwdInited = value
    this.m_updateMask.set(UpdateDefine.USER_FIELD_BANK_PWD_INITED)
  }

  /** Reads an update from the lobby. Returns the ids of those updated fields that screens show. */
  updateField(message: ClientPacket | ByteArchive): number[] {
    // The mask gets the ids of the fields that were read, and the filter then shortens only the
    // returned list. An update with wealth and diamonds marks both but returns just the id of the
    // wealth; an update with diamonds alone returns an empty list.
    return readLengthForm(message, this, userFields, this.m_updateMask).filter((id) => shownFields.has(id))
  }
}

/**
 * Gives the wire type and the property for each field id. The entries name properties, not
 * setters, so the marking is left to readLengthForm, which gets the mask from updateField. Charm
 * is signed and can be negative, while the money fields are unsigned. The type must match what the
 * lobby sends.
 */
export const userFields: Fields<UserProfile> = {
  [UpdateDefine.USER_FIELD_NUMBER]: ['uint32', 'number'],
  [UpdateDefine.USER_FIELD_NAME]: ['string', 'account'],
  [UpdateDefine.USER_FIELD_TYPE]: ['int16', 'userType'],
  [UpdateDefine.USER_FIELD_NICKNAME]: ['string', 'nickname'],
  [UpdateDefine.USER_FIELD_GENDER]: ['uint8', 'gender'],
  [UpdateDefine.USER_FIELD_FACE_ID]: ['uint32', 'faceId'],
  [UpdateDefine.USER_FIELD_CUSTOMFACE]: ['string', 'customFace'],
  [UpdateDefine.USER_FIELD_RAW_AVATAR_URL]: ['string', 'rawAvatarUrl'],
  [UpdateDefine.USER_FIELD_TELEPHONE]: ['string', 'telephone'],
  [UpdateDefine.USER_FIELD_WEALTH]: ['uint32', 'wealth'],
  [UpdateDefine.USER_FIELD_HAPPYBEAN]: ['uint32', 'happyBean'],
  [UpdateDefine.USER_FIELD_GOLD]: ['uint32', 'gold'],
  [UpdateDefine.USER_FIELD_DIAMOND]: ['uint32', 'diamond'],
  [UpdateDefine.USER_FIELD_AWARD_TICKET]: ['uint32', 'awardTicket'],
  [UpdateDefine.USER_FIELD_CHARM]: ['int32', 'charm'],
  [UpdateDefine.USER_FIELD_DAILY_ACTIVE_SCORE]: ['uint32', 'activescore'],
  [UpdateDefine.USER_FIELD_VIP_GRADE]: ['uint8', 'vipGrade'],
  [UpdateDefine.USER_FIELD_VIP_XP]: ['uint32', 'vipXp'],
  [UpdateDefine.USER_FIELD_VIP_EXIPRE_TIME]: ['int64', 'vipExpireTime'],
  [UpdateDefine.USER_FIELD_VIP_TYPE]: ['uint8', 'vipType'],
  [UpdateDefine.USER_FIELD_GUARDIAN_TYPE]: ['uint8', 'guardianType'],
  [UpdateDefine.USER_FIELD_BANK_PWD_INITED]: ['bool', 'bankPwdInited'],
  [UpdateDefine.USER_FIELD_BANK_VERIFY_TYPE]: ['uint8', 'bankVerifyType'],
  [UpdateDefine.USER_FIELD_IF_BIND_MOBILE]: ['bool', 'bindMobile'],
}

/**
 * The ids that updateField may return. A field that a screen begins to show must be added here as
 * well as to the table, or its updates will be marked but not reported. The set stands below the
 * class, which works because it is looked up when updateField runs, not when the class is defined.
 */
const shownFields = new Set([
  UpdateDefine.USER_FIELD_NAME,
  UpdateDefine.USER_FIELD_NICKNAME,
  UpdateDefine.USER_FIELD_FACE_ID,
  UpdateDefine.USER_FIELD_CUSTOMFACE,
  UpdateDefine.USER_FIELD_WEALTH,
  UpdateDefine.USER_FIELD_HAPPYBEAN,
  UpdateDefine.USER_FIELD_CHARM,
  UpdateDefine.USER_FIELD_AWARD_TICKET,
  UpdateDefine.USER_FIELD_IF_BIND_MOBILE,
  UpdateDefine.USER_FIELD_VIP_GRADE,
  UpdateDefine.USER_FIELD_VIP_XP,
  UpdateDefine.USER_FIELD_GOLD,
  UpdateDefine.USER_FIELD_DAILY_ACTIVE_SCORE,
])
