import { AppConstant } from '../../framework/core/define'
import { substrWith } from '../../framework/core/helpers'
import { pause, poll } from '../../framework/core/in-time'
import { dataStorage } from '../../framework/core/service-center'
import { mySelf } from '../../framework/managers/my-self'
import { MallPriceType } from '../../framework/services/mall-prototype'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { toast } from '../../framework/ui/tell'
import { beginWait } from '../../framework/ui/waits'
import { GameDefine } from '../../net/defs/game-define'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { clock } from '../../platform/base/clock'
import { shortDate } from '../../sdk/http/calendar'
import { UNCERTAIN_TEXT } from '../../sdk/http/failure-text'
import { AppConfigMgr } from '../../shell/common/app-config-mgr'
import { buyMallItem } from '../common/purchase'
import { GameTreeHelper } from './game-tree-helper'
import { getRawRoomInfo } from './node-props'
import { combinedCurrency, currencyOfType, eggsToSpend } from './purse'

/**
 * What happens today when the player has too few coins for a room, but could get enough coins by exchanging his eggs
 * (`wealth`, another currency).
 */
export enum AutoWealthToHpbeanType {
  /** The player is asked whether he wants to exchange eggs (`wealth`) for coins. */
  AskDisturb = 0,
  /** Eggs (`wealth`) are exchanged for coins without a question. */
  AutoTransfer = 1,
  /** The player has refused the exchange, so he is offered other ways to get coins. */
  Supplement = 2,
}

interface Remembered {
  rememberDate: string
  autoWealthToHpbeanType: AutoWealthToHpbeanType
}

type Answer = (goOn: boolean) => void

const CHOICE_KEY = 'AutoWealthToHpbean'
const SCENES = { openScenes: '大厅', rechargeJumpReason: 'Z币不足', buyScenes: '金蛋转银蛋' }
/**
 * Milliseconds between two checks of the balance after an exchange. The lobby may send the new balance some seconds
 * after the mall's answer.
 */
const BALANCE_DELAY = 1000
const MORE_DELAYS = 14

const today = () => shortDate(clock.date())

function choiceOfToday(): AutoWealthToHpbeanType {
  const kept = dataStorage()?.get<Remembered>(CHOICE_KEY)
  return kept?.rememberDate === today() ? kept.autoWealthToHpbeanType : AutoWealthToHpbeanType.AskDisturb
}

function remember(autoWealthToHpbeanType: AutoWealthToHpbeanType): void {
  dataStorage()?.set(CHOICE_KEY, { rememberDate: today(), autoWealthToHpbeanType } satisfies Remembered)
}

/**
 * Exchanges eggs (`wealth`, another currency) for coins. Then calls `answer` with true if the player has at least
 * `minimum` coins. The player is asked before the exchange, unless he has chosen `AutoTransfer` today. If the exchange
 * fails, `answer` isn't called.
 */
function exchange(eggs: number, minimum: number, answer: Answer): void {
  const mallId = AppConfigMgr.instance.getGlobalConfig<{ exchangeToSilverMallId?: number }>()?.exchangeToSilverMallId
  if (!mallId) {
    answer(false)
    return
  }

  const buy = async () => {
    const { UID: buyer, happybean: before } = mySelf
    let isGivenUp = false
    const endWait = beginWait({ onGivenUp: () => (isGivenUp = true) })
    const bought = await buyMallItem({
      mallId,
      unlisted: { name: '金币', price: 1 },
      exchangeCount: eggs,
      priceType: MallPriceType.Wealth,
      syncPkgFlag: true,
      scenes: SCENES,
      texts: { refused: '购买失败', failed: '购买失败' },
    })
    if (bought) await pause(BALANCE_DELAY)
    const hasCome = bought && (await poll(() => mySelf.happybean !== before, MORE_DELAYS, BALANCE_DELAY))
    endWait()
    if (!bought || mySelf.UID !== buyer) return
    if (!hasCome) return toast(UNCERTAIN_TEXT)
    toast(`已为您将${eggs}金蛋购买成金币，祝您牌运旺旺`)
    if (!isGivenUp) answer(mySelf.happybean >= minimum)
  }

  if (choiceOfToday() === AutoWealthToHpbeanType.AutoTransfer) {
    buy()
    return
  }
  const question = `您携带金币不足！是否用【${eggs}】金蛋快捷购买【${eggs * AppConstant.WEALTH_HPBEAN_RATIO}】金币？`
  AppEmbedModule.instance.showAlert(question, { buttonMod: 2, askDisturb: true }, (_alert, agreed, always) => {
    const { AskDisturb, AutoTransfer, Supplement } = AutoWealthToHpbeanType
    remember(agreed ? (always ? AutoTransfer : AskDisturb) : Supplement)
    if (agreed) buy()
    else answer(false)
  })
}

/** The player's balances, and the exchange of eggs (`wealth`) for coins before he enters a room. */
export const GameClientLibUtils = {
  getGameCurrencyWH: (): number => combinedCurrency(mySelf),
  getGameCurrencyByType: (scoreType: number): number => currencyOfType(mySelf, scoreType),

  /**
   * Exchanges eggs (`wealth`) for coins if the player has too few coins for a room but enough eggs. Then calls `answer`
   * with whether he may go on into the room.
   * - If no exchange can help, `answer` gets true too. The caller or the table then checks the balance.
   * - `scoreType` and `minScore` are only used if `node` has no room.
   */
  autoWealthToHpbeanIfNessary(answer: Answer, node?: GameTreeNode | null, scoreType?: number, minScore?: number): void {
    const room = getRawRoomInfo(node)
    const type = room?.getScoreType() ?? scoreType
    const minimum = room?.getMinScore() ?? minScore ?? 0
    if (type !== GameDefine.ST_HAPPYBEAN || choiceOfToday() === AutoWealthToHpbeanType.Supplement) {
      answer(currencyOfType(mySelf, type ?? GameDefine.ST_HAPPYBEAN) >= minimum)
      return
    }
    const target = node && room ? GameTreeHelper.getRoomHpBeanTargetConvertNum(node, room.getGameId()) : minimum
    const eggs = eggsToSpend(mySelf, minimum, target)
    if (eggs > 0) exchange(eggs, minimum, answer)
    else answer(true)
  },

  shortText: (text?: string): string => substrWith(text ?? '', 6),
}
