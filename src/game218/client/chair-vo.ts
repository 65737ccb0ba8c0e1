/** An item that a player carries at the table. */
export interface ToolInfo {
  slotId: number
  toolId: number
  expiredTime: number
  toolCounts: number
}

/** What a chair's player does and holds in one hand. */
export class HandVo {
  /** The player's own cards, and his partner's once he has finished. */
  cardList: number[] = []
  dwCardNum = 0
  /** His play in this trick, empty after a pass. */
  curOutCardList: number[] = []
  lastOutCardList: number[] = []
  /** He has played or passed. */
  bOutCard = false
  /** The place in which he finished, 0 while he plays. */
  rank = 0
  bReady = false
  bOffLine = false
  bTuoGuan = false
  dwTuoGuanTimes = 0
  /** 0 none, 1 double, 2 super. */
  doubleTimesFlag = 0
  doubleTimesGameTimes = 0
  /** He has made his choice of doubling. */
  maskDoubleTime = false
  canJinGong = false
  canHuanGong = false
  /** The card that he gives, as tribute or in return. */
  gongCard = 0
}

export class ChairVo extends HandVo {
  dwChairId = 0
  toolInfo: ToolInfo[] = []
  /** The running score of a private room, shown there instead of the wealth. */
  totalScore = 0
  lastScore = 0
  winRound = 0
  lostRound = 0
  drawRound = 0
  /** Percent. */
  winRate = 0
  /** On closing the private room: 0 none, 1 refused, 2 asked for it. */
  standUpState = 0
  haveRichCard = false
  aristocratLevel = 0
  /** The level is kept but doesn't count now. */
  isFrozen = false
}
