/** A player's name, picture and balances, copied from the room's record of him. */
export class PlayerVo {
  dwID = 0
  strName = ''
  strHead = ''
  faceId = 0
  customFaceId = ''
  /** The player's id in the voice chat. */
  openId = ''
  dwGender = 0
  dwWealth = 0
  dwScore = 0
}
