/*
 * Tallies the cards the player can't account for yet. `show` gathers the played cards, adds the
 * current hand view in one special case, and passes the sum to `unseenCards`, whose two result
 * functions fill the counters and light the suit buttons. The explanation of the panel has a life
 * of its own: `showTip` moves it to the UI root and `hideTip` takes it back, so touches are
 * watched on the root and disposal has to deal with both.
 */
import { dataStorage } from '../../../framework/core/service-center'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { CardDef } from '../../../net/defs/card-def'
import { UiComponent } from '../../../platform/ui/component'
import { ensureUiRoot } from '../../../platform/ui/root'
import type { UiTouch } from '../../../platform/ui/touch'
import { CardViewManager } from '../../client/card-view-manager'
import { currentClient } from '../../client/current-client'
import { idToCards } from '../../rules/card-rules'
import { SameColorLinkSignComp } from './same-color-link-sign-comp'
import { unseenCards, WILD } from './unseen-cards'

const VALUE_ORDER = [1, 13, 12, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2]
/**
 * The position in this list is the number in a `txt_` name. The three leading entries shift the
 * ranks, so the ace is `label_0` but `txt_3`, and the two is `label_12` but `txt_15`.
 */
const COLUMNS = [WILD, 15, 14, ...VALUE_ORDER]

const TIP_SHOWN_KEY = 'game218_cards_help_tip_shown'
const TIP_AUTO_HIDE_MS = 5000

/** Shows how many cards of each rank the player hasn't seen, and which suits can still make a straight flush. */
export class CardsHelpOrdinaryComp extends FuiComp {
  private readonly ui = this.parts({ comp_tip: UiComponent, comp_straightFlushTip: SameColorLinkSignComp })
  private wasTipShown = dataStorage()?.exists(TIP_SHOWN_KEY) ?? false
  /**
   * The tip's place in the panel's own coordinates, read before the tip first moves. Later its x
   * and y are those of the root and can't serve as a starting point.
   */
  private tipHome = { x: 0, y: 0 }

  protected override bindUi(): void {
    const { x, y } = this.ui.comp_tip
    this.tipHome = { x, y }
    this.ui.comp_tip.addRelation(ensureUiRoot(), 'right-right')
    this.onClick(this.showTip, this)
    ensureUiRoot().on('touchBegin', this.onTouch, this)
    this.resetData()
  }

  protected override onDispose(): void {
    ensureUiRoot().offAll(this)
    // The tip may be a child of the root at this moment, and then it wouldn't go away together
    // with the panel.
    this.ui.comp_tip.dispose()
  }

  set mainCard(card: number) {
    const level = CardDef.CARD_VALUE(card)
    for (const [column, value] of VALUE_ORDER.entries()) this.setPage(`label_${column}.level`, value === level ? 1 : 0)
  }

  show(): void {
    if (!this.wasTipShown) this.introduce()
    const client = currentClient()
    if (!client) return
    // After his last card the player sees his partner's hand. Those cards aren't played yet, so they count as unseen.
    const hand = client.getSelfPlayer()?.chairData.rank === 0 ? CardViewManager.inst.getCurrentHandVOs() : []
    const seen = [...idToCards(client.userAllOutCards.flat()), ...hand]
    const unseen = unseenCards(seen, client.nowMainCard, client.baHongTaoMode)
    this.showCounts(unseen.count)
    this.ui.comp_straightFlushTip.setTipsBtnStatus(unseen.canStraightFlush)
  }

  resetData(): void {
    this.showCounts(() => 0)
    this.mainCard = 0
    this.hideTip()
  }

  private showCounts(countOf: (value: number) => number): void {
    for (const [column, value] of COLUMNS.entries()) {
      const count = countOf(value)
      this.setText(`txt_${column}`, count)
      this.getChild(`txt_${column}`)!.alpha = count > 0 ? 1 : 0.3
    }
  }

  private introduce(): void {
    this.wasTipShown = true
    dataStorage()?.set(TIP_SHOWN_KEY, true, 'app', 0, true)
    this.showTip()
    // Must come after `showTip`, which cancels all schedules and would also cancel this one.
    this.scheduleOnce(TIP_AUTO_HIDE_MS, this.hideTip)
  }

  /**
   * Shows the explanation of the panel. The explanation is put on the UI root, because the played cards would cover it
   * inside the panel.
   */
  private showTip(): void {
    // Stops a pending automatic hiding, so that a tip opened by a click stays until the player
    // touches something else.
    this.cancelAllSchedules()
    const root = ensureUiRoot()
    const onScreen = this.localToGlobal(this.tipHome.x, this.tipHome.y)
    const { x, y } = root.globalToLocal(onScreen.x, onScreen.y)
    root.addChild(this.ui.comp_tip).setPosition(x, y)
    this.ui.comp_tip.visible = true
  }

  private hideTip(): void {
    this.addChild(this.ui.comp_tip).visible = false
  }

  private onTouch({ path }: UiTouch): void {
    const { comp_tip } = this.ui
    // Touches on the panel are left out because a click there shows the tip.
    if (comp_tip.visible && !path.includes(this) && !path.includes(comp_tip)) this.hideTip()
  }
}
