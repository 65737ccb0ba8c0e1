/*
 * Fills the result's list from one finished hand. Assigning `gameEndData` sorts the players, gives
 * each row its player, multiplier and outcome, and then sets the display for a win or a loss.
 * Outside `box` rooms it also asks the popup service for a popup that fits the outcome. A click on
 * the component hides the first row's tip.
 */
import { CLASSIC_BEGINNERS } from '../../../framework/core/room-mode'
import { getService } from '../../../framework/core/service-center'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { GameShare } from '../../client/global-def'
import type { HandEnd, HandEndPlayer } from '../../client/settlement'
import { totalMultiplier } from '../../table/panels/multiplier'
import { BgComp } from './bg-comp'
import { PlayerInfoItemComp } from './player-info-item-comp'

/**
 * The place of each `type` of player in the list: the player himself comes first, then his partner, then the rivals.
 */
const PRECEDENCE = [2, 0, 1] as const

/**
 * Equal types subtract to 0, so `rank` decides between them, lower first. Types 0, 1, 2 end up in
 * the order 1, 2, 0.
 */
const inOrder = (a: HandEndPlayer, b: HandEndPlayer) => PRECEDENCE[a.type] - PRECEDENCE[b.type] || a.rank - b.rank

/** The part of the result that lists the four players, below the sign for victory or defeat. */
export class ContentComp extends FuiComp {
  private readonly ui = this.parts({
    comp_Bg: BgComp,
    player0: PlayerInfoItemComp,
    player1: PlayerInfoItemComp,
    player2: PlayerInfoItemComp,
    player3: PlayerInfoItemComp,
  })

  protected override registEvents(): void {
    this.onClick(this.rateTipHide, this)
  }

  set gameEndData(end: HandEnd) {
    // `toSorted` returns a copy, so `end.playerData` keeps its order.
    const players = end.playerData.toSorted(inOrder)
    // With an empty list nothing changes, not even the win or lose page.
    if (!players[0]) return
    const { player0, player1, player2, player3 } = this.ui
    for (const [place, row] of [player0, player1, player2, player3].entries()) {
      const player = players[place]!
      row.player = { ...player, rate: totalMultiplier(end, player) }
      // Rivals have type 0 and get the opposite outcome: on a loss, `false === false` marks them
      // as winners.
      row.result = end.isWin === (player.type !== 0)
    }
    player0.setTipRate(end)
    player0.setPage('stake', roomCtrl.box ? 'points' : 'coins')
    this.setWinResult(end.isWin)
    if (roomCtrl.box) return
    getService('PopupService')?.startPopup(end.isWin ? 'playWin' : 'playLose', {
      roomMode: CLASSIC_BEGINNERS,
      minScore: roomCtrl.scoreMin,
      fromScene: '游戏结算',
      roomId: roomCtrl.roomId,
      selfResultScore: players[0].score,
      gameId: GameShare.GAME_ID,
    })
  }

  setWinResult(isWin: boolean): void {
    this.setPage('result', isWin ? 'win' : 'lose')
    this.play('show')
    if (isWin) this.ui.comp_Bg.playWinAnim()
    else this.ui.comp_Bg.playLoseAnim()
  }

  rateTipHide(): void {
    this.ui.player0.rateTipHide()
  }
}
