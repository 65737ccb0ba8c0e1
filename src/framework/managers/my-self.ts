import { mvc } from '../../net/core/mvc'
import { UpdateDefine } from '../../net/defs/update-define'
import type { AristocratInfo } from '../../net/defs/user-def'
import { theMyself } from '../../net/lobby/model/plaza-user'
import type { Team } from '../../net/lobby/model/team'
import type { UserGameInfo } from '../../net/lobby/model/user-game-info'
import type { UserItem } from '../../net/lobby/model/user-item'
import { BRIDGE_EVENT_GET_USER_INFO_SUCCESS, BRIDGE_EVENT_SYNC_USER_INFO_SUCCESS } from '../../sdk/core/bridge-events'
import { TOVI } from '../../sdk/core/service'
import { STGKEY } from '../core/define'
import { EVT } from '../core/evt'
import { substrWith } from '../core/helpers'
import { laterSingletons } from '../core/later-singletons'
import { logger } from '../core/logger'
import { serverNow } from '../core/server-time'
import { storage } from '../core/storage'
import { avatarCacheManager, customFaceAddress } from './avatar-cache-manager'
import { configMgr } from './config-mgr'

const NAME_FIELDS: number[] = [UpdateDefine.USER_FIELD_NAME, UpdateDefine.USER_FIELD_NICKNAME]
const BALANCE_FIELDS: number[] = [
  UpdateDefine.USER_FIELD_HAPPYBEAN,
  UpdateDefine.USER_FIELD_GOLD,
  UpdateDefine.USER_FIELD_WEALTH,
  UpdateDefine.USER_FIELD_AWARD_TICKET,
]

/** The player who is logged in. Screens read his data here. */
export class MySelf {
  name = ''
  /**
   * The labels that the operator has given the player, such as the province in which he registered. The keys are the
   * names of the labels.
   */
  tag: Record<string, unknown> = {}
  wealthInBank = 0
  private picture = ''

  constructor() {
    mvc.on(BRIDGE_EVENT_GET_USER_INFO_SUCCESS, this.onSyncUserInfo, this)
    mvc.on(BRIDGE_EVENT_SYNC_USER_INFO_SUCCESS, this.onSyncUserInfo, this)
    mvc.on(EVT.LoginOut, this.forget, this)
  }

  get UID(): number {
    return theMyself.getId()
  }
  get account(): string {
    return theMyself.getAccount()
  }
  /** The address of the player's picture, or the number of a built-in one. */
  get head(): string {
    return configMgr.appSwitch.webglCORS ? this.picture : String(this.faceId)
  }
  set head(address: string) {
    this.picture = address
  }
  /** The id of the picture that the player has uploaded; '' if there is none. */
  get customFaceId(): string {
    return theMyself.getCustomFace()
  }
  get faceId(): number {
    return theMyself.getFaceId()
  }
  get gender(): number {
    return theMyself.getGender()
  }
  get firstLogin(): boolean {
    return theMyself.isFirstLogin()
  }
  get loginType(): number {
    return theMyself.getLoginType()
  }

  // The room learns of changed eggs and coins before the lobby does, so both are read from the room while the player is
  // in one. All other balances come from the lobby.
  get wealth(): number {
    return laterSingletons.roomCtrl?.self?.getWealth() ?? theMyself.getWealth()
  }
  get happybean(): number {
    return laterSingletons.roomCtrl?.self?.getHpBean() ?? theMyself.getHpBean()
  }
  get zb(): number {
    return theMyself.getGold()
  }
  get ticket(): number {
    return theMyself.getAwardTicket()
  }
  /** The player's score in the game that is open. */
  get score(): number {
    return theMyself.getScore(laterSingletons.logic?.GameId ?? 0)
  }

  get team(): Team | null {
    return theMyself.getTeam()
  }
  get inTeam(): boolean {
    return this.team !== null
  }
  get isCaptain(): boolean {
    return this.team?.getCaptainId() === this.UID
  }

  /** The room type that the player chose last; 0 if none is stored. */
  get roomType(): number {
    return storage.getItem<number>(STGKEY.LastRoomType) || 0
  }
  set roomType(type: number) {
    storage.setItem(STGKEY.LastRoomType, type)
  }

  /**
   * Called when the lobby has sent the player's data. Sets the player's name and picture from the lobby's data. If the
   * app runs inside a host app for mini-games, the name comes from the player's account there, and so does the picture
   * unless the lobby has the address of one.
   */
  async init(): Promise<void> {
    const face = this.customFaceId
    this.name = theMyself.getNickname()
    this.head = face && customFaceAddress(face)
    if (face) avatarCacheManager.cache(face)

    const account = await platformAccount()
    if (account) {
      this.name = account.nickName || this.name
      this.head = theMyself.getRawAvatarUrl() || account.avatarUrl || this.picture
    }
    mvc.send(EVT.PlazaUserCreate)
    // Make open screens read the balances again. While the connection was lost, balances may have changed without an
    // event.
    mvc.send(EVT.UpdatePlazaUser, BALANCE_FIELDS)
  }

  async onSyncUserInfo(): Promise<void> {
    const account = await platformAccount()
    this.name = account?.nickName || this.name
    this.head = account?.avatarUrl || this.picture
    mvc.send(EVT.UpdateUserInfo)
  }

  updateUser(fields: number[]): void {
    if (fields.some((field) => NAME_FIELDS.includes(field))) this.name = theMyself.getNickname() || this.name
    mvc.send(EVT.UpdatePlazaUser, fields)
  }

  getDisplayName(length: number): string {
    return substrWith(this.name, length)
  }

  /** `caller` names the calling code in the error report that is sent if no player has logged in yet. */
  getItem(id: number, caller = ''): UserItem | null {
    if (this.UID) return theMyself.getItemByID(id)
    TOVI.Service.instance().dataEvent('c_appear_exception', {
      error_name: '大厅用户异常',
      error_description: `大厅用户未初始化: ${caller}`,
    })
    return null
  }
  getItemNum(id: number): number {
    return theMyself.getItemByID(id)?.count ?? 0
  }
  itemEquiped(id: number, slot: number): boolean {
    return theMyself.isItemEquiped(id, slot)
  }
  /** The id of the item that the player wears in this slot; null if there is none or it has expired. */
  getItemIdBySlot(slot: number): number | null {
    const item = theMyself.getItemByID(theMyself.findEquipSlot(slot)?.itemId ?? 0)
    if (!item) return null
    return item.timeExpired === 0 || item.timeExpired > serverNow() / 1000 ? item.itemId : null
  }

  findUserGameInfo(gameId: number): UserGameInfo | null {
    return theMyself.findUserGameInfo(gameId)
  }
  /** Null for a player who has never been a VIP. */
  getAristocratInfoById(schemeId: number): AristocratInfo | null {
    return theMyself.hasAristocratInfo(schemeId) ? theMyself.getAristocratInfoById(schemeId) : null
  }

  /** Clears all data after a logout, so that the next player doesn't see it. */
  private forget(): void {
    this.name = ''
    this.head = ''
    this.tag = {}
    this.wealthInBank = 0
  }
}

/**
 * The player's account in the host app (for example a messenger), if this app runs as a mini-game inside a host app.
 * Undefined if there is no host app, or if the request for the account fails. The login goes on without the account.
 */
const platformAccount = () =>
  TOVI.Service.instance()
    .getSystemUserInfo()
    .catch((error) => logger.warn('[MySelf] 获取平台用户信息失败: ', error))

export const mySelf = new MySelf()
