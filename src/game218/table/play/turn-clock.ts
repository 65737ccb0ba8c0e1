import { mvc } from '../../../net/core/mvc'
import type { Point } from '../../../platform/base/geometry'
import type { UiComponent } from '../../../platform/ui/component'
import type { UiObject } from '../../../platform/ui/object'
import type { GameClient } from '../../client/game-client'
import { GameEvents } from '../../client/game-events'
import { GameShare } from '../../client/global-def'
import { OpPanelState, secondsToPass } from './turn'

const SCALE = 0.8

export interface ClockStart {
  /**
   * Whether the player has reconnected in the middle of a turn. The clock then shows the time that is left according to
   * the server.
   */
  isRestore?: boolean
  /** Seconds of the turn that have gone already. */
  spent?: number
}

/**
 * Places and starts the table's clock during a hand. If the player can't beat the last play, `pass` is called when his
 * time is up, unless the server plays for him.
 */
export class TurnClock {
  /**
   * The object beside which the clock stands. Null while the clock is hidden, or used by another panel, such as the one
   * for doubling.
   */
  private anchor: UiObject | null = null

  constructor(
    private readonly panel: UiComponent,
    private readonly pass: () => void,
  ) {}

  start(client: GameClient, page: OpPanelState, { isRestore = false, spent = 0 }: ClockStart = {}): void {
    const isMine = page !== OpPanelState.Other
    if (!isMine && (client.isGameEnd || client.curChairId === GameShare.INVALID_CHAIR_ID)) return
    this.anchor = this.panel.getChild(isMine ? 'cards_op_sub_comp.clock_pos' : `clock_pos${client.curPos}`)
    if (!this.anchor) return
    mvc.send(GameEvents.ResetClock, {
      isHide: false,
      ...this.placeOf(this.anchor),
      scale: SCALE,
      time: secondsOf(client, page, isRestore) - spent,
      callBack: page === OpPanelState.CanNotOut ? () => client.mustMoveHimself && this.pass() : undefined,
    })
  }

  hide(): void {
    if (!this.anchor) return
    this.anchor = null
    mvc.send(GameEvents.ResetClock, { isHide: true })
  }

  /** Moves the clock after the buttons or the seats have moved. */
  follow(): void {
    if (this.anchor) mvc.send(GameEvents.ResetClockPos, this.placeOf(this.anchor))
  }

  private placeOf(anchor: UiObject): Point {
    const { x, y } = anchor.rectIn(this.panel)
    return { x, y }
  }
}

function secondsOf(client: GameClient, page: OpPanelState, isRestore: boolean): number {
  if (page === OpPanelState.JinGong) return isRestore ? client.leftTime : client.jinGongTime
  if (page === OpPanelState.HuanGong) return isRestore ? client.leftTime : client.huanGongTime
  if (page !== OpPanelState.CanNotOut || isRestore) return client.leftOutCardTime
  return secondsToPass(client.getSelfPlayer()?.chairData.dwCardNum ?? 0, client.maxCardType)
}
