import type { GameClient } from '../client/game-client'
import { GameShare } from '../client/global-def'

/** The level as which a private room counts the ace. */
const ACE = 14

/** Tells how the two bright cards have seated the partners; '' when none were drawn. */
export function brightCardTip(client: GameClient): string {
  const chairs = [client.oneBrightCardChairID, client.twoBrightCardChairID]
  if (chairs.includes(GameShare.INVALID_CHAIR_ID)) return ''
  const [one, two] = chairs.map((chair) => client.getPlayerWithPos(client.chairToViewVirtual(chair)))
  if (!one || !two) return ''
  if (one === two) return `${one.strShowName}抓到两张亮牌位置保持不变`
  const wereOpposite = Math.abs(client.oneBrightCardChairID - client.twoBrightCardChairID) === 2
  return `${one.strShowName}和${two.strShowName}${wereOpposite ? '已经是对家位置保持不变' : '抓到亮牌,成为对家'}`
}

/** A private room plays a number of rounds, or up to a level. */
export const lengthText = ({ goalScore, totalRound }: GameClient): string =>
  goalScore === 0 ? `${totalRound}局` : `过${goalScore === ACE ? 'A' : goalScore}`

/** How far it has come. */
export function roundText(client: GameClient): string {
  const round = client.getCurrentRound()
  if (client.goalScore === 0) return `${round}/${lengthText(client)}`
  return round > 0 ? `第${round}局` : lengthText(client)
}
