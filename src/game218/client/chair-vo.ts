/** An item that a player carries at the table. */
export interface ToolInfo {
  slotId: number
  toolId: number
  expiredTime: number
  toolCounts: number
}

/** The part of a player's state that is valid for one hand (one deal) only. */
export class HandVo {
  /**
   * The cards that this chair's player holds. The app knows them only for its own player and, after he has finished,
   * for his partner.
   */
  cardList: number[] = []
  dwCardNum = 0
  /** The cards that the player has played in his last turn, also after the end of the trick; empty if he has passed. */
  curOutCardList: number[] = []
  lastOutCardList: number[] = []
  /** Whether the player has already played or passed in this hand. */
  bOutCard = false
  /** The place in which the player has finished the hand, from 1 on; 0 while he still has cards. */
  rank = 0
  bReady = false
  bOffLine = false
  bTuoGuan = false
  dwTuoGuanTimes = 0
  /** The player's choice of doubling: 0 none, 1 double, 2 super double. */
  doubleTimesFlag = 0
  doubleTimesGameTimes = 0
  /** Whether the player has made his choice of doubling. */
  maskDoubleTime = false
  canJinGong = false
  canHuanGong = false
  /** The card that the player gives, either as a tribute or in return for a tribute. */
  gongCard = 0
}

export class ChairVo extends HandVo {
  dwChairId = 0
  toolInfo: ToolInfo[] = []
  /** The player's score so far in a private room. The seats there show this score instead of the coins. */
  totalScore = 0
  lastScore = 0
  winRound = 0
  lostRound = 0
  drawRound = 0
  /** In percent, from 0 to 100. */
  winRate = 0
  /**
   * The player's answer in the vote on closing the private room: 0 none yet, 1 refused, 2 agreed. Whoever asks for the
   * vote has agreed.
   */
  standUpState = 0
  haveRichCard = false
  aristocratLevel = 0
  /**
   * Whether the player's VIP level is frozen. He then keeps his level (`aristocratLevel`), but has no advantage from
   * it.
   */
  isFrozen = false
}
