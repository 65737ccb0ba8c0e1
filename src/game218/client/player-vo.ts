/** Who a player is, as last copied from the room. */
export class PlayerVo {
  dwID = 0
  strName = ''
  strHead = ''
  faceId = 0
  customFaceId = ''
  /** The voice chat marks speakers by it. */
  openId = ''
  dwGender = 0
  dwWealth = 0
  dwScore = 0
}
