/*
 * Turns the player's selection of cards into enabled buttons and into messages for the server. A
 * new selection and a change of page both lead to `refresh`, which works out from the stored
 * selection and the page which buttons are enabled. Each click looks up the current client anew,
 * and is dropped if there is none or if `isMoving` is set. Playing and giving check their
 * conditions once more before anything is sent.
 */
import { logger } from '../../../framework/core/logger'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import type { UiComponent } from '../../../platform/ui/component'
import { CardViewManager, type Selection } from '../../client/card-view-manager'
import { currentClient } from '../../client/current-client'
import type { GameClient } from '../../client/game-client'
import { TraceGame } from '../../client/trace-game'
import { getVoFromHand } from '../../rules/card-type-util'
import { OutCardType } from '../../rules/out-card-type'
import { compare } from '../../rules/play-order'
import { isReturn, isTribute, OpPanelState } from './turn'

const cards = () => CardViewManager.inst

/** The buttons above the hand. Enables those that the selection allows, and sends the player's moves. */
export class OpButtons {
  /**
   * Null until the first call of `select`. `canPlay` and `canGive` treat null as nothing selected.
   */
  private selection: Selection | null = null

  constructor(private readonly view: UiComponent) {
    const actions: Record<string, (client: GameClient) => void> = {
      btn_out_card: (client) => this.play(client),
      btn_no_out: this.pass,
      btn_can_not_out: this.pass,
      btn_tip_card: () => this.hint(),
      btn_jingong: (client) => this.give(client, '进贡', (position) => client.sendJinGong(position)),
      btn_huangong: (client) => this.give(client, '还贡', (position) => client.sendHuanGong(position)),
    }
    for (const [name, act] of Object.entries(actions))
      view.getChild(name)!.onClick(() => {
        const client = currentClient()
        if (client && !client.isMoving) act(client)
      })
  }

  get page(): OpPanelState {
    return this.view.getController('btn_state')!.selectedIndex
  }
  /**
   * The buttons are refreshed here too, because `canGive` depends on the page: the same selected
   * card can be right as a tribute and wrong as a return.
   */
  set page(page: OpPanelState) {
    this.view.setPage('btn_state', page)
    this.refresh()
  }

  select(selection: Selection): void {
    this.selection = selection
    if (selection.cards.length > 0 && selection.cardType === OutCardType.Null)
      logger.debug('[HandCardsOpComp] 错误的牌型: ', selection)
    this.refresh()
  }

  /**
   * Fields are initialized before the constructor's body runs, so the table of actions there can
   * already refer to `this.pass`. As an arrow function it keeps its `this` when it is handed on as
   * a callback.
   */
  pass = (): void => {
    currentClient()?.sendPass()
    cards().clearSelection()
  }

  private refresh(): void {
    this.view.getChild('btn_out_card')!.enabled = this.canPlay
    for (const name of ['btn_jingong', 'btn_huangong']) this.view.getChild(name)!.enabled = this.canGive
  }

  private get canPlay(): boolean {
    const { selection } = this
    return (
      !!selection && selection.cardType !== OutCardType.Null && compare(selection.cardGroup, cards().getMaxOutGroup())
    )
  }

  private get canGive(): boolean {
    const client = currentClient()
    const selected = getVoFromHand(this.selection?.cards ?? [])
    if (this.page === OpPanelState.JinGong) return isTribute(selected, cards().getCurrentHandVOs())
    // Chairs with the same parity share an entry of `mainCard`: with the banker on chair 1 or 3,
    // the level comes from `mainCard[1]`.
    return (
      this.page === OpPanelState.HuanGong && !!client && isReturn(selected, client.mainCard[client.bankerChairId % 2])
    )
  }

  /** Sends the selected cards as a play. The cards stay selected until the server has accepted the play. */
  private play(client: GameClient): void {
    if (!this.selection || !this.canPlay) return
    const { cardType, keyCard, bombLine, indexs } = this.selection
    cards().recordSelectedCards()
    client.sendOutCard(cardType, keyCard, bombLine, indexs)
  }

  private hint(): void {
    const hint = cards().getNextTip()
    if (hint) cards().setSelection(hint, true)
  }

  private give(client: GameClient, kind: string, send: (position: number) => void): void {
    const position = this.selection?.indexs[0]
    // The comparison is with undefined, because position 0 is falsy but still a position.
    if (position === undefined || !this.canGive) return
    send(position)
    TraceGame.logClickTributeButton(roomCtrl.roomId, client.getRoomName(), String(position), kind)
  }
}
