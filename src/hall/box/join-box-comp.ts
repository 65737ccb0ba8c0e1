/*
 * Collects the digits of a room's number from a pad of twelve keys and joins the room as soon as
 * the sixth digit is in, without a button to confirm. Each key press goes through `press`, which
 * updates `digits` and redraws the slots and the cursor from it. `join` then reports to the
 * analytics, sends the request and closes the window.
 */
import { define } from '../../framework/core/define'
import { logger } from '../../framework/core/logger'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import { UiButton } from '../../platform/ui/button'
import { UiList } from '../../platform/ui/list'
import { EnterAction, EnterScene, makeEnterType, Trace } from '../../shell/report/trace'
import { GameTreeHelper } from '../rooms/game-tree-helper'

const NUM_SLOTS = 6
/**
 * The order must be that of the items in `list_Num`, because a key is matched to its value by
 * index alone.
 */
const ITEM_VALUES = ['1', '2', '3', '4', '5', '6', '7', '8', '9', 'reset', '0', 'del']

/** The pad on which a player types a private room's number. After the last digit he joins the room. */
export class JoinBoxComp extends FuiWinComp {
  static readonly PACKS = [
    { bundle: 'hall', path: 'fui/common' },
    { bundle: 'hallMini', path: 'fui/hallMini' },
  ]
  static readonly MAIN_PACK = 'hallMini'
  static readonly MAIN_NAME = 'JoinBoxComp'

  private readonly ui = this.parts({ list_Num: UiList, btn_close: UiButton })
  /**
   * Kept as text, so that a leading zero stays visible and counts as a digit.
   */
  private digits = ''

  protected override registEvents(): void {
    this.ui.btn_close.onClick(this.closeWin, this)
    for (const [index, key] of this.ui.list_Num.items.entries()) key.onClick(() => this.press(ITEM_VALUES[index]!))
  }

  private press(key: string): void {
    // Deleting from an empty text leaves it empty, so 'del' needs no check.
    this.digits = key === 'reset' ? '' : key === 'del' ? this.digits.slice(0, -1) : this.digits + key
    // All slots are rewritten each time. `charAt` returns '' past the end, which empties the slots
    // after a deletion or a reset.
    for (let slot = 0; slot < NUM_SLOTS; slot++) this.setText(`text_Num${slot + 1}`, this.digits.charAt(slot))
    this.setPage('cursor', this.digits.length)
    if (this.digits.length === NUM_SLOTS) this.join(Number(this.digits))
  }

  private join(boxId: number): void {
    logger.info('[JoinBoxComp] 加入包厢:', boxId)
    Trace.logEnterBox([], '加入', boxId)
    const gameName = GameTreeHelper.getGameTreeNode()?.getName()
    Trace.logEnterGame(makeEnterType(EnterScene.Box, EnterAction.JoinRoom), define.GameId, gameName)
    plazaCtrl.joinBox(boxId)
    this.closeWin()
  }
}
