import { logger } from '../../../framework/core/logger'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { mvc } from '../../../net/core/mvc'
import { randomInt } from '../../../platform/base/random'
import { currentClient } from '../../client/current-client'
import { GameEvents } from '../../client/game-events'
import { isRank, levelLabel } from './level-label'

/**
 * The suits in which the eight cards first appear, two cards in each: 0 diamonds, 1 clubs, 2 hearts, 3 spades. The
 * card's component has a state (a "page") with the same number for each suit.
 */
const SUIT_PAGES = [0, 0, 1, 1, 2, 2, 3, 3]
const HONG_TAO_TYPE_INDEX = 2
const SWITCH_TO_HONG_TAO_DELAY_MS = 600
const FALLBACK_MAIN_CARD = 7

/** Shows the eight cards of the level in their suits, and then turns them all into hearts. */
export class EightWildsAniComp extends FuiComp {
  protected override onUiLoad(): void {
    this.visible = false
  }

  replay(): void {
    const client = currentClient()
    if (client) this.showAnim(client.nowMainCard)
    else this.finish()
  }

  showAnim(told: number): void {
    const level = isRank(told) ? told : FALLBACK_MAIN_CARD
    if (level !== told) logger.warn(`[EightWildsAniComp] nowMainCard 异常值(${told})，使用兜底值 ${level}`)
    this.cancelAllSchedules()
    this.visible = true
    this.setText('label_tip', `本局级牌：${levelLabel(level)}`)
    const left = [...SUIT_PAGES]
    this.showCards(level, () => left.splice(randomInt(left.length), 1)[0]!)
    this.scheduleOnce(SWITCH_TO_HONG_TAO_DELAY_MS, () => this.showCards(level, () => HONG_TAO_TYPE_INDEX))
    this.getTransition('t0')?.rewind()
    this.play('t0', () => this.finish())
  }

  private showCards(level: number, nextSuit: () => number): void {
    for (const card of SUIT_PAGES.keys()) {
      this.setPage(`comp_card_${card}.type`, nextSuit())
      this.setPage(`comp_card_${card}.num`, level - 1)
    }
  }

  private finish(): void {
    this.visible = false
    mvc.send(GameEvents.MainCardTiped)
  }
}
