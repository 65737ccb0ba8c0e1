/*
 * Shows and hides the words at the seats, each found in the panel by a prefix for its kind
 * followed by the number of the view. All changes of visibility go through `set`, which animates a
 * word only when it appears. The other methods work out from the client's state which words belong
 * on the table.
 */
import type { UiComponent } from '../../../platform/ui/component'
import { killTweens, tween } from '../../../platform/ui/tween'
import { currentClient } from '../../client/current-client'
import type { GameClient } from '../../client/game-client'
import { GameShare, VIEWS, type View } from '../../client/global-def'
import { isHandEnding } from '../start/starting'
import { passersOf } from './turn'

const CHILDREN = { pass: 'img_pass_', ready: 'img_ready_', double: 'loader_double_', shuffle: 'loader_xipai_' }
type Mark = keyof typeof CHILDREN

/** The words that appear at the seats: that a player passes, is ready, doubles or shuffles. */
export class SeatMarks {
  constructor(private readonly panel: UiComponent) {}

  set(mark: Mark, view: View, on: boolean): void {
    const word = this.panel.getChild(`${CHILDREN[mark]}${view}`)
    // A word that is already in the wanted state is left alone, so repeated refreshes don't
    // restart its animation.
    if (!word || word.visible === on) return
    word.visible = on
    // Tweens left from an earlier appearance would go on changing `alpha` and `scale` along with
    // the new ones.
    killTweens(word)
    if (!on) return
    word.alpha = 0
    word.scale = 0.6
    tween(word, 0.08, { alpha: 1 })
    tween(word, 0.2, { scale: 1 }, { ease: 'backOut' })
  }

  hide(...marks: Mark[]): void {
    for (const mark of marks) for (const view of VIEWS) this.set(mark, view, false)
  }

  showDoubling(view: View, choice: number): void {
    this.panel.getChild(`${CHILDREN.double}${view}`)!.icon = `ui://gMain/double_type_${choice}`
    this.set('double', view, true)
  }

  /** Shows which players are ready. From the end of a hand until its result is closed, nobody is shown as ready. */
  refreshReady(): void {
    const client = currentClient()
    if (isHandEnding()) return
    const isFree = client?.getGameScene() === GameShare.GAME_SCENE_FREE
    for (const view of VIEWS) this.set('ready', view, isFree && !!client?.getPlayerWithPos(view)?.chairData.bReady)
  }

  restorePasses(client: GameClient): void {
    if (client.maxPos < 0 || client.curPos < 0) return
    // `passersOf` needs the seats in the order of play, beginning with the one to move. With four
    // players and `curPos` 2, the views are 2, 3, 0, 1.
    const seats = VIEWS.flatMap((step) => {
      const view: View = (client.curPos + step) % GameShare.GAME_PLAYER
      const seat = client.getPlayerWithPos(view)?.chairData
      // A ranked player is left out of the trick, except at `maxPos`: his play may be the lead
      // after which the passes are counted.
      if (!seat || (seat.rank > 0 && view !== client.maxPos)) return []
      return { view, before: seat.lastOutCardList.length > 0, latest: seat.curOutCardList.length > 0 }
    })
    for (const view of passersOf(seats)) this.set('pass', view, true)
  }

  restoreDoublings(client: GameClient): void {
    if (client.getGameScene() !== GameShare.GAME_SCENE_DOUBLE_TIMES) return
    for (const view of VIEWS) {
      const seat = client.getPlayerWithPos(view)?.chairData
      if (seat?.maskDoubleTime) this.showDoubling(view, seat.doubleTimesFlag)
    }
  }
}
