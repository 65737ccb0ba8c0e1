import { FuiComp } from '../../../framework/ui/fui-comp'
import { mvc } from '../../../net/core/mvc'
import type { Point } from '../../../platform/base/geometry'
import { chain, isTweening, killTweens } from '../../../platform/ui/tween'
import { currentClient } from '../../client/current-client'
import { GameClientEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { type Chair, VIEWS, type View } from '../../client/global-def'
import { CARD_TAG } from '../cards/card-tag'
import { CROSSING } from '../cards/hand-cards-comp'
import type { OutCardNodeComp } from '../cards/out-card-node-comp'

const SCALE = 0.75
const HOME_SCALE = 0.35

/** Seconds in which a card moves from its player to the table. */
const PUT_UP = 0.22
/** Seconds in which the card crosses the table to the other player. */
const CROSS = 0.8
/** Seconds in which the card goes from the table into the other player's hand. */
const HOME = 0.7 * CROSS

/**
 * Shows the cards that players give as tribute and in return, and how these cards are exchanged. The hands are updated
 * elsewhere, in `client/hand-sync.ts`.
 */
export class GongPaiComp extends FuiComp {
  protected override registEvents(): void {
    this.listen(GameClientEvent.GameJinGong, this.putUp)
    this.listen(GameClientEvent.GameHuanGong, this.putUp)
    this.listen(GameClientEvent.GameJHGongEnd, this.swapAll)
    this.listen(GameClientEvent.GameCanPlay, this.hideResting)
    this.on('resized', () => VIEWS.some((view) => this.isResting(view)) && this.restoreAllGongCards())
  }

  restoreAllGongCards(): void {
    for (const view of VIEWS) if (givenAt(view) && !this.isMoving(view)) this.setOutCard(view, givenAt(view))
  }

  clear(): void {
    for (const view of VIEWS) {
      killTweens(this.cardAt(view))
      this.cardAt(view).visible = false
    }
  }

  private setOutCard(view: View, byte: number, at = this.pointOf('card_pos_', view)): void {
    const card = this.cardAt(view)
    killTweens(card)
    card.showByte(byte, currentClient()?.nowMainCard ?? 0)
    card.setCardTag(CARD_TAG.TRIBUTE)
    card.setPosition(at.x, at.y)
    card.scale = SCALE
    card.visible = true
  }

  private putUp(view: View): void {
    this.setOutCard(view, givenAt(view), this.pointOf('card_play_', view))
    chain(this.cardAt(view)).to(PUT_UP, this.pointOf('card_pos_', view), { ease: 'quartOut' })
  }

  private swapAll(pairs: [Chair, Chair][]): void {
    const client = currentClient()
    if (!client) return
    for (const pair of pairs) {
      const viewId1 = client.getViewFromChair(pair[0])
      const viewId2 = client.getViewFromChair(pair[1])
      this.handOver(viewId1, viewId2)
      this.handOver(viewId2, viewId1).call(() => mvc.send(GameEvents.JHGongPlaySwapAnimationEnd, { viewId1, viewId2 }))
    }
  }

  private handOver(from: View, to: View) {
    const card = this.cardAt(from)
    // The card may still be moving to its place on the table. That movement is stopped, and the card goes on to the
    // other player from where it is.
    killTweens(card)
    return chain(card)
      .to(CROSS, this.pointOf('card_pos_', to))
      .wait(CROSSING - CROSS - HOME)
      .to(HOME, { ...this.pointOf('card_play_', to), scale: SCALE * HOME_SCALE })
      .call(() => {
        card.visible = false
      })
  }

  /**
   * Hides the tribute cards that still lie on the table when play begins. Cards can be left there if the player was
   * away during the exchange. Cards that are moving hide by themselves.
   */
  private hideResting(): void {
    for (const view of VIEWS) if (this.isResting(view)) this.cardAt(view).visible = false
  }

  private isMoving = (view: View) => isTweening(this.cardAt(view))
  private isResting = (view: View) => this.cardAt(view).visible && !this.isMoving(view)

  private cardAt(view: View): OutCardNodeComp {
    return this.getChild<OutCardNodeComp>(`card_${view}`)!
  }

  private pointOf(name: 'card_pos_' | 'card_play_', view: View): Point {
    const { x, y } = this.getChild(`${name}${view}`)!
    return { x, y }
  }
}

const givenAt = (view: View): number => currentClient()?.getPlayerWithPos(view)?.chairData.gongCard ?? 0
