import type { GameClient } from '../client/game-client'
import { GameShare } from '../client/global-def'

/** The value of `goalScore` that stands for the ace. */
const ACE = 14

/**
 * Says who has drawn the two bright cards, which are dealt face up. These two players become partners. '' if no bright
 * cards were drawn.
 */
export function brightCardTip(client: GameClient): string {
  const chairs = [client.oneBrightCardChairID, client.twoBrightCardChairID]
  if (chairs.includes(GameShare.INVALID_CHAIR_ID)) return ''
  const [one, two] = chairs.map((chair) => client.getPlayerWithPos(client.chairToViewVirtual(chair)))
  if (!one || !two) return ''
  if (one === two) return `${one.strShowName}抓到两张亮牌位置保持不变`
  const wereOpposite = Math.abs(client.oneBrightCardChairID - client.twoBrightCardChairID) === 2
  return `${one.strShowName}和${two.strShowName}${wereOpposite ? '已经是对家位置保持不变' : '抓到亮牌,成为对家'}`
}

/** How long a private room plays: a number of hands, or until a team has passed a level (`goalScore`). */
export const lengthText = ({ goalScore, totalRound }: GameClient): string =>
  goalScore === 0 ? `${totalRound}局` : `过${goalScore === ACE ? 'A' : goalScore}`

/** Which hand the private room is playing, with the total if the room plays a fixed number of hands. */
export function roundText(client: GameClient): string {
  const round = client.getCurrentRound()
  if (client.goalScore === 0) return `${round}/${lengthText(client)}`
  return round > 0 ? `第${round}局` : lengthText(client)
}
