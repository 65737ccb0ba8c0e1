import { AGameClient } from '../../framework/core/game-client'
import { methodOfMode, typeOfMode } from '../../framework/core/room-mode'
import type { SavedGroups } from '../rules/cards-model-types'
import { OutCardType } from '../rules/out-card-type'
import { BasePlayer } from './base-player'
import type { ChairVo } from './chair-vo'
import { type Chair, GameShare, PlayMode, type View } from './global-def'

const NONE = GameShare.INVALID_CHAIR_ID

/** A pair of players who swapped a card, with the card that each gave. */
export interface TributeSwap {
  chair1: number
  chair2: number
  card1: number
  card2: number
}

/**
 * The state of the table and of the hand, as the server has sent it. Lists by chair have four entries. Lists by team
 * have two: the first for the even chairs, the second for the odd ones. Times are in seconds.
 */
export class TableState extends AGameClient {
  playerList: BasePlayer[] = []
  /**
   * Whether the server has sent the whole state of the table. Screens that open later have missed the event
   * `GameInitFrameComplete`, so they read this field instead.
   */
  isInitComplete = false

  // In all fields that hold a chair, 65535 (`NONE`) means that there is no such player.
  curChairId: Chair = NONE
  /** The player with the highest play of the trick; `NONE` if the next player leads. */
  maxChairId: Chair = NONE
  /** The player who has played or passed last. */
  lastChairId: Chair = NONE
  /** The player who has made the latest play, although the name says "first". */
  firstOutCardChairId: Chair = 0
  maxCardType = OutCardType.Null
  maxKeyCard = 0
  /** Whether the next player leads because his partner has won the trick with his last cards. */
  bJieFeng = false
  /**
   * The chair of the partner, whose hand the player sees after he has played all his own cards. `NONE` until the server
   * sends this hand, or until the player reconnects while cards are being played.
   */
  friendChairId: Chair = NONE
  isGameEnd = false
  /** The cards that each chair has played in this hand, newest first. */
  userAllOutCards: number[][] = []

  /**
   * The level of each team as the server counts it. The numbers go on after 13: 14 stands for rank 1 (the ace), 15 for
   * rank 2.
   */
  mainCardValue: number[] = []
  /** The level of each team as a rank, from 1 to 13. */
  mainCard: number[] = []
  /** The rank of this hand's level. */
  nowMainCard = 0
  bankerChairId = 0
  /** The wild card: the heart of the banker's level. */
  baiDaCard = 0
  isRandomMain = false
  /** Whether all eight cards of the level are wild. */
  baHongTaoMode = false

  // A bright card is a card that is dealt face up. The two players who draw its two copies are partners. If these
  // players sit side by side, they are shown opposite each other, on virtual seats.
  oneBrightCardChairID: number = NONE
  twoBrightCardChairID: number = NONE
  /** The index is a virtual seat, at which a player is shown. The value is the chair on which he really sits. */
  virtualChairID: number[] = []
  /** The index is a chair, the value the virtual seat at which its player is shown. */
  chairIdVirtual: number[] = []

  baseScore = 0
  baseTimes = 0
  _winBombTimes = 1
  loseBombTimes = 1
  playBombType = 0
  selfStartWealth = 0
  /** How many percent of the player's coins are locked during the hand. */
  _hpLockPercent = 0
  _infiniteBeans = 0
  _loserValue = 0

  playWithJinGong = false
  jinGongCards: number[] = []
  swapCardList: [chair: Chair, chair: Chair][] = []
  gongPaiSwapSnapshots: TributeSwap[] = []

  /** The number of the game's variant ("play method") times ten, plus the number of the room type. */
  roomMode = 0
  playMode = PlayMode.JingDian
  gameTypeTTZ = false
  promoteScore = 0
  promoteMode = 0
  promotionLevel = 0
  revenue = 0
  /**
   * When a player has this many cards or fewer, the others see the number of his cards. With 27, a full hand, the
   * number is always visible.
   */
  limitCardsTipCnt = 0

  playWithDoubleMode = false
  superDoubleCard = { minDoubleMoney: 0, minBuyMoney: 0, itemId: 0, doubleTime: 0, mallItemId: 0 }
  /** The item id of the card counter. */
  jipaiqiId = 0
  jipaiqiMallId = 0
  /**
   * Whether an item, such as the card counter, is in use in this hand. The first index is the player's chair, the
   * second the item's id.
   */
  toolStateMap: Record<number, boolean>[] = []

  // Times in seconds.
  readonly doubleTimesTime = GameShare.TIME_WAIT_DOUBLE
  readyTime = 0
  outCardTime = 0
  jinGongTime = 0
  huanGongTime = 0
  firstOutTime = 0
  leftOutCardTime = 0
  /** How many seconds of the hand's current phase were left when the player entered the room or reconnected. */
  leftTime = 0
  /** For each seat (`View`), whether its player has less time for his turns, because he ran out of time before. */
  _timePunishState: boolean[] = []

  isBoxMode = false
  /** The player who has asked for the running vote on closing the private room; 65535 if there is no vote. */
  standUpChair: Chair = GameShare.INVALID_CHAIR_ID
  boxLifeTime = 10
  boxTuoGuanTime = 0
  totalRound = 0
  curRound = 0
  strRoundKey = ''
  /** The private room closes when a team has passed this level. 0 if the room plays a fixed number of hands. */
  goalScore = 0

  // `canXiPai`: whether players can pay coins to shuffle the cards. `canGrapFirstOut`: whether players can compete for
  // the right to play first.
  canXiPai = false
  xipaiCost = 0
  xipaiTime = 10
  canGrapFirstOut = false

  /**
   * The player's arranged groups, which the server sends when he reconnects. Null after the hand has been arranged in
   * these groups.
   */
  _pendingSortedCardTypes: SavedGroups[] | null = null

  set(fields: Partial<TableState>): void {
    Object.assign(this, fields)
  }

  /** Sets a field of all chairs. Calls `next` once for each chair, in the order of the chairs, to get the value. */
  setChairs<K extends keyof ChairVo>(field: K, next: () => ChairVo[K]): void {
    for (const { chairData } of this.playerList) chairData[field] = next()
  }

  setOwnHand(cards: number[]): void {
    const seat = this.playerList[this.getMyselfChairId()]?.chairData
    if (seat) Object.assign(seat, { cardList: cards, dwCardNum: cards.length } satisfies Partial<ChairVo>)
  }

  /**
   * Clears the state of the hand. Called before the state of the table is read anew, when a hand was broken off, and
   * when the player has left the table.
   */
  resetData(): void {
    this.set({
      toolStateMap: [],
      userAllOutCards: [],
      jinGongCards: [],
      swapCardList: [],
      gongPaiSwapSnapshots: [],
      curChairId: NONE,
      maxChairId: NONE,
      friendChairId: NONE,
      baiDaCard: 0,
      maxCardType: OutCardType.Null,
      maxKeyCard: 0,
      leftTime: 0,
      _hpLockPercent: 0,
      _winBombTimes: 1,
      loseBombTimes: 1,
      playBombType: 0,
      xipaiTime: 10,
      strRoundKey: '',
      _timePunishState: [],
    })
    this.returnToChairs()
    for (const player of this.playerList) {
      if (this.isBoxMode) player.resetChair()
      else player.reset()
    }
  }

  /** Shows each player at his real chair again, because the virtual seats are valid for one hand only. */
  returnToChairs(): void {
    this.set({ oneBrightCardChairID: NONE, twoBrightCardChairID: NONE })
  }

  /**
   * Sets the levels of both teams. The wild card follows from the level of `team`, which is usually the banker's team.
   */
  setLevels(values: number[], team = this.bankerChairId % 2): void {
    this.mainCardValue = values
    this.mainCard = values.map((value) => ((value - 1) % 13) + 1)
    this.baiDaCard = this.mainCard[team]! + GameShare.LOGIC_CARD_COLOR_HONG_TAO * 16
  }

  initPlayer(): void {
    for (let chair = 0; chair < GameShare.GAME_PLAYER; chair++) this.playerList[chair] ??= new BasePlayer()
    this.setChairs('totalScore', () => 0)
  }

  get myChairId(): Chair {
    return this.getMyselfChairId()
  }
  get myPos(): View {
    return this.posOf(this.myChairId)
  }
  get curPos(): View {
    return this.posOf(this.curChairId)
  }
  get myFriendPos(): View {
    return this.posOf(this.getFriendChairId(this.myChairId))
  }
  get maxPos(): View {
    return this.posOf(this.maxChairId)
  }
  get lastPos(): View {
    return this.posOf(this.lastChairId)
  }
  get ownerPos(): View {
    return this.posOf(this.getTable()?.getOwnerChairId() ?? NONE)
  }

  getViewFromChair(chair: Chair): View {
    return this.isSeatedAnew ? this.chairToViewVirtual(chair) : this.chairToViewReal(chair)
  }

  getChairFromView(view: View): Chair {
    return this.isSeatedAnew ? this.viewToChairVirtual(view) : this.viewToChairReal(view)
  }

  chairToViewReal(chair: Chair): View {
    return this.getMyself() ? (chair - this.myChairId) & 3 : 0
  }

  viewToChairReal(view: View): Chair {
    return this.getMyself() ? (view + this.myChairId) & 3 : 0
  }

  chairToViewVirtual(chair: Chair): View {
    return this.getMyself() ? (this.virtualSeat(chair) - this.virtualSeat(this.myChairId)) & 3 : 0
  }

  viewToChairVirtual(view: View): Chair {
    return this.getMyself() ? this.chairAt(view + this.virtualSeat(this.myChairId)) : 0
  }

  getFriendChairId(chair: Chair): Chair {
    return chair < GameShare.GAME_PLAYER ? this.chairAt(this.virtualSeat(chair) + 2) : NONE
  }

  /** The partner who leads when the player on `chair` has played all his cards. */
  getFriendChairIdByMyChairId(chair: Chair): Chair {
    return this.gameTypeTTZ ? this.getFriendChairId(chair) : (chair + 2) & 3
  }

  /**
   * Whether the players are shown at other places ("virtual seats") than their chairs. This is so if the two players
   * with the bright cards sit side by side. These two are partners, and partners are always shown opposite each other.
   */
  private get isSeatedAnew(): boolean {
    const distance = Math.abs(this.oneBrightCardChairID - this.twoBrightCardChairID)
    return distance !== 0 && distance !== 2
  }

  private virtualSeat(chair: Chair): number {
    return this.chairIdVirtual[chair] ?? chair
  }

  private chairAt(virtualSeat: number): number {
    return this.virtualChairID[virtualSeat & 3] ?? virtualSeat & 3
  }

  private posOf(chair: Chair): View {
    return chair === NONE ? -1 : this.getViewFromChair(chair)
  }

  get playMethod(): number {
    return methodOfMode(this.roomMode)
  }
  get roomType(): number {
    return typeOfMode(this.roomMode)
  }
  get isBombTypeMCL(): boolean {
    return this.playBombType === GameShare.PLAY_WITH_BOMB_TYPE_MCL
  }
  get buxipai(): boolean {
    return this.playMode === PlayMode.BuXiPai
  }
  get isRealTimeTip(): boolean {
    return this.limitCardsTipCnt === GameShare.HAND_COUNT
  }
  get lockHbNum(): number {
    return (this._hpLockPercent * this.selfStartWealth) / 100
  }
  get boxOpt() {
    const { boxTuoGuanTime: tuoguanTime, playWithJinGong: isPlayWithJinGong, isRealTimeTip, limitCardsTipCnt } = this
    return { tuoguanTime, isPlayWithJinGong, isRealTimeTip, limitCardsTipCnt }
  }

  getWinBombTimes(): number {
    return this._winBombTimes
  }
  getLoseBombTimes(): number {
    return this.loseBombTimes
  }

  getRivalDoubles(): number[] {
    return [1, 3].map((step) => this.doublingOf(this.chairAt(this.virtualSeat(this.myChairId) + step)))
  }

  getRivalAvgDoubleTimes(): number {
    const [right = 1, left = 1] = this.getRivalDoubles()
    return (this.doublingOf(this.myChairId) * (right + left)) / 2
  }

  private doublingOf(chair: Chair): number {
    return this.playerList[chair]?.chairData.doubleTimesGameTimes ?? 1
  }

  /** How many times each team has been through all levels. */
  getNumOfRounds(): number[] {
    return this.mainCardValue.map((value) => Math.floor(Math.max(value - 1, 0) / 13))
  }

  isInTimePunish(view: View): boolean {
    return this._timePunishState[view] ?? false
  }

  isRichCardVaild(view: View): boolean {
    return this.playerList[this.getChairFromView(view)]?.chairData.haveRichCard ?? false
  }

  consumePendingSortedCardTypes(): SavedGroups[] | null {
    const groups = this._pendingSortedCardTypes
    this.clearPendingSortedCardTypes()
    return groups
  }

  clearPendingSortedCardTypes(): void {
    this._pendingSortedCardTypes = null
  }
}
