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
 * What the server has told about the table and the hand that is played. A list by chair has four entries; teams are
 * the even and the odd chairs. Times are seconds.
 */
export class TableState extends AGameClient {
  playerList: BasePlayer[] = []
  /** The server has told all about the table. A screen that opens later has missed the event and starts from here. */
  isInitComplete = false

  // The trick. A chair is 65535 where there is none.
  curChairId: Chair = NONE
  /** Holds the highest play; none while the next player may lead. */
  maxChairId: Chair = NONE
  /** Played or passed last. */
  lastChairId: Chair = NONE
  /** Made the latest play. */
  firstOutCardChairId: Chair = 0
  maxCardType = OutCardType.Null
  maxKeyCard = 0
  /** The lead goes to the partner of who went out. */
  bJieFeng = false
  /** Whose hand the player sees besides his own. */
  friendChairId: Chair = NONE
  isGameEnd = false
  /** By chair, newest first. */
  userAllOutCards: number[][] = []

  // The level
  /** By team, as the server counts: past the ace it goes on with 14. */
  mainCardValue: number[] = []
  /** By team, as a rank. */
  mainCard: number[] = []
  /** The rank that is played. */
  nowMainCard = 0
  bankerChairId = 0
  /** The wild card: the heart of the banker's level. */
  baiDaCard = 0
  isRandomMain = false
  /** All eight cards of the level are wild. */
  baHongTaoMode = false

  // The seats. Two bright cards name partners; when they sit side by side, the screen seats them opposite.
  oneBrightCardChairID: number = NONE
  twoBrightCardChairID: number = NONE
  /** By seat of the screen's table, the chair. */
  virtualChairID: number[] = []
  /** By chair, the seat of the screen's table. */
  chairIdVirtual: number[] = []

  // The score
  baseScore = 0
  baseTimes = 0
  _winBombTimes = 1
  loseBombTimes = 1
  playBombType = 0
  selfStartWealth = 0
  /** How much of the wealth is locked during the hand. */
  _hpLockPercent = 0
  _infiniteBeans = 0
  _loserValue = 0

  // The tribute
  playWithJinGong = false
  jinGongCards: number[] = []
  swapCardList: [chair: Chair, chair: Chair][] = []
  gongPaiSwapSnapshots: TributeSwap[] = []

  // The room
  /** Ten times the play method, plus the grade of the room. */
  roomMode = 0
  playMode = PlayMode.JingDian
  gameTypeTTZ = false
  promoteScore = 0
  promoteMode = 0
  promotionLevel = 0
  revenue = 0
  /** The others' cards are counted from here on down; always with 27. */
  limitCardsTipCnt = 0

  // Tools
  playWithDoubleMode = false
  superDoubleCard = { minDoubleMoney: 0, minBuyMoney: 0, itemId: 0, doubleTime: 0, mallItemId: 0 }
  /** The card counter. */
  jipaiqiId = 0
  jipaiqiMallId = 0
  /** By chair, from the tool to whether it is in use. */
  toolStateMap: Record<number, boolean>[] = []

  // Times
  readonly doubleTimesTime = GameShare.TIME_WAIT_DOUBLE
  readyTime = 0
  outCardTime = 0
  jinGongTime = 0
  huanGongTime = 0
  firstOutTime = 0
  leftOutCardTime = 0
  /** What is left of the phase that the player came back to. */
  leftTime = 0
  /** By view: the player has less time, since he let it run out before. */
  _timePunishState: boolean[] = []

  // The private room
  isBoxMode = false
  /** Who has asked last to dissolve the private room. */
  standUpChair: Chair = GameShare.INVALID_CHAIR_ID
  boxLifeTime = 10
  boxTuoGuanTime = 0
  totalRound = 0
  curRound = 0
  strRoundKey = ''
  /** The level that the room plays up to; 0 when it plays a number of rounds. */
  goalScore = 0

  // Grabbing the shuffle and the first lead
  canXiPai = false
  xipaiCost = 0
  xipaiTime = 10
  canGrapFirstOut = false

  /** Groups that wait until the hand is restored. */
  _pendingSortedCardTypes: SavedGroups[] | null = null

  /** Takes over what a message has told. */
  set(fields: Partial<TableState>): void {
    Object.assign(this, fields)
  }

  /** Gives each chair a value of its own, in their order. */
  setChairs<K extends keyof ChairVo>(field: K, next: () => ChairVo[K]): void {
    for (const { chairData } of this.playerList) chairData[field] = next()
  }

  setOwnHand(cards: number[]): void {
    const seat = this.playerList[this.getMyselfChairId()]?.chairData
    if (seat) Object.assign(seat, { cardList: cards, dwCardNum: cards.length } satisfies Partial<ChairVo>)
  }

  /** Before the next hand, or when this one was broken off. */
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

  /** The bright cards seat the players for one hand. Who comes back between two hands isn't told of them. */
  returnToChairs(): void {
    this.set({ oneBrightCardChairID: NONE, twoBrightCardChairID: NONE })
  }

  /** Both teams' levels, and from them the banker's wild card. */
  setLevels(values: number[], team = this.bankerChairId % 2): void {
    this.mainCardValue = values
    this.mainCard = values.map((value) => ((value - 1) % 13) + 1)
    this.baiDaCard = this.mainCard[team]! + GameShare.LOGIC_CARD_COLOR_HONG_TAO * 16
  }

  initPlayer(): void {
    for (let chair = 0; chair < GameShare.GAME_PLAYER; chair++) this.playerList[chair] ??= new BasePlayer()
    this.setChairs('totalScore', () => 0)
  }

  // Seats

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

  /** The partner who takes the lead over. */
  getFriendChairIdByMyChairId(chair: Chair): Chair {
    return this.gameTypeTTZ ? this.getFriendChairId(chair) : (chair + 2) & 3
  }

  /** The two who drew the bright cards are partners, but sit side by side. */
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

  // What follows from it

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

  /** By team, how often it has been through all levels. */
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
