import { substrWith } from '../../framework/core/helpers'
import { avatarCacheManager } from '../../framework/managers/avatar-cache-manager'
import type { GameUser } from '../../net/room/model/game-user'
import { ChairVo, HandVo } from './chair-vo'
import { PlayerVo } from './player-vo'
import { Utils } from './utils'

const SHOWN_NAME = 6

/** A player at the table, with his name and balances, and with his state in the current hand (`chairData`). */
export class BasePlayer extends PlayerVo {
  /** The address of a picture that is shown instead of `strHead`; '' if there is none. */
  rawUrl = ''
  readonly chairData = new ChairVo()
  /**
   * The player as the room knows him; null for an empty chair. The room updates the balances in this object while the
   * player sits at the table.
   */
  private user: GameUser | null = null

  constructor(user?: GameUser) {
    super()
    if (user) this.rawdata = user
  }

  set rawdata(user: GameUser) {
    this.user = user
    this.dwID = user.getId()
    this.strName = user.getNickName()
    this.dwWealth = user.getHpBean()
    this.dwGender = user.getGender()
    this.dwScore = user.getScore()
    this.faceId = user.getFaceId()
    this.customFaceId = user.getCustomFace()
    this.openId = user.getOpenId()
    if (this.customFaceId && !avatarCacheManager.cached(this.customFaceId)) avatarCacheManager.cache(this.customFaceId)
    Object.assign(this.chairData, {
      dwChairId: user.getChairId(),
      bOffLine: user.isOffLine(),
      bReady: user.inReady(),
      winRound: user.getWinRound(),
      lostRound: user.getLostRound(),
      drawRound: user.getDrawRound(),
      winRate: user.getWinRate() / 100,
    } satisfies Partial<ChairVo>)
  }

  get headUrl(): string {
    return this.rawUrl || this.strHead
  }

  get strShowName(): string {
    return substrWith(this.strName, SHOWN_NAME)
  }
  set strShowName(name: string) {
    this.strName = name
  }
  get strShowHb(): string {
    return Utils.formatMoneyShort(this.wealth)
  }
  get strShowWealth(): string {
    return this.strShowHb
  }
  get strShowGold(): string {
    return Utils.formatMoneyShort(this.gold)
  }

  get gender(): number {
    return this.user?.getGender() ?? this.dwGender
  }
  get charm(): number {
    return this.user?.getCharm() ?? 0
  }
  get wealth(): number {
    return this.user?.getHpBean() ?? this.dwWealth
  }
  get gold(): number {
    return this.user?.getGold() ?? 0
  }
  get score(): number {
    return this.user?.getScore() ?? this.dwScore
  }

  inPlay(): boolean {
    return this.user?.inPlay() ?? false
  }

  /** Makes this object stand for an empty chair. */
  reset(): void {
    this.user = null
    this.strName = ''
    this.strHead = ''
    this.rawUrl = ''
    this.dwGender = 0
    this.dwWealth = 0
    this.resetChair()
  }

  /** Clears the values that are valid for one hand only. */
  resetChairGameData(): void {
    Object.assign(this.chairData, new HandVo(), { doubleTimesGameTimes: 1 })
  }

  resetChair(): void {
    this.resetChairGameData()
    Object.assign(this.chairData, { dwChairId: 0, drawRound: 0, winRate: 0 })
  }
}
