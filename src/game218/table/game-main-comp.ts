/*
 * Binds the named parts of the table's layout and offers them to `GameRootComp`, which mounts this
 * layer before the panels. The root then fills the slots, refreshes the mode and the round title,
 * and uses the seats as the ends of flying coins and thrown items.
 */
import { FuiComp } from '../../framework/ui/fui-comp'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { MicComp } from '../extras/voice/mic-comp'
import { VoiceComp } from '../extras/voice/voice-comp'
import { showActivityStrip } from './activity-strip'
import { OutCardNodeComp } from './cards/out-card-node-comp'
import { TABLE_PACKS } from './packs'
import { BottomBtnComp } from './panels/bottom-btn-comp'
import { PlayerComp } from './seats/player-comp'
import type { TableMode } from './table-mode'

/** The table's main layer: the four seats, the bottom bar, and the slots into which `GameRootComp` puts the panels. */
export class GameMainComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'GameMainComp'
  /**
   * The spread comes first, so an entry below wins if `BottomBtnComp` links the same address.
   */
  static get COMP_LINKS() {
    return {
      ...BottomBtnComp.COMP_LINKS,
      'ui://gMain/MyPlayerComp': PlayerComp,
      'ui://gMain/PlayerComp': PlayerComp,
      'ui://gMain/TopPlayerComp': PlayerComp,
      'ui://gMain/LeftPlayerComp': PlayerComp,
      'ui://gMain/VoiceComp': VoiceComp,
      'ui://gMain/MicComp': MicComp,
      'ui://gCard/OutCardNodeComp': OutCardNodeComp,
    }
  }

  /**
   * The mode decides which start slot is filled: `match_table_slot`, `box_table_slot`, or
   * `ready_slot` otherwise. `cards_help_slot` stays empty if the table is laid in box mode.
   */
  readonly slots = this.parts({
    score_info_slot: UiComponent,
    sys_info_slot: UiComponent,
    cards_help_slot: UiComponent,
    ready_slot: UiComponent,
    match_table_slot: UiComponent,
    box_table_slot: UiComponent,
    tax_tip_slot: UiComponent,
  })

  private readonly ui = this.parts({
    bottom_btn_comp: BottomBtnComp,
    comp_player0: PlayerComp,
    comp_player1: PlayerComp,
    comp_player2: PlayerComp,
    comp_player3: PlayerComp,
    round_info_comp: UiButton,
    activity_list: UiComponent,
  })

  /** The four seats, in the order of `ViewId`. */
  get compPlayers(): PlayerComp[] {
    // The order matters: `bindUi` turns each index into the seat's `ViewId`, and the root looks up
    // scores and throw targets by it.
    const { comp_player0, comp_player1, comp_player2, comp_player3 } = this.ui
    return [comp_player0, comp_player1, comp_player2, comp_player3]
  }

  get bottomBar(): BottomBtnComp {
    return this.ui.bottom_btn_comp
  }

  get roundInfoComp(): UiButton {
    return this.ui.round_info_comp
  }

  /**
   * Can be called repeatedly, since this layer stays mounted when the player moves to a room with
   * another mode.
   */
  setMode(mode: TableMode): void {
    this.setPage('mode', mode)
  }

  protected override bindUi(): void {
    for (const [view, seat] of this.compPlayers.entries()) seat.setViewId(view)
    showActivityStrip(this.ui.activity_list, 'inGame')
  }
}
