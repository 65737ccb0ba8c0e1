import type { GameClient } from '../client/game-client'
import { GameShare } from '../client/global-def'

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
export const roundText = (client: GameClient): string =>
  client.goalScore === 0 ? `${client.getCurrentRound()}/${client.totalRound}局` : `第${client.getCurrentRound()}局`
